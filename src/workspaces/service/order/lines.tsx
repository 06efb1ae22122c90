import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { decimal, fmtDate, joined, money } from '@/ui/format';
import { useElapsed } from '@/ui/runningTime';
import { timeKindText } from '../texts';
import {
  approveExpense,
  approvePurchase,
  approveTime,
  isEditable,
  materialAction,
  removeExpense,
  removeMaterial,
  removePurchase,
  removeTime,
  startTimer,
  stopTimer,
  type WoMaterial,
} from '../workOrders';
import type { BlockProps } from './block';
import { goodsOf, type Right, useRights } from './rules';
import { Line, Section } from './section';

/** Whether lines of a kind can change, and where one is added. */
function useLines({ order }: BlockProps, type: Right & string) {
  const changes = useRights()[type] && isEditable(order);
  const to: Href = { pathname: '/service/work-orders/line', params: { id: order.id, type } };
  return { changes, add: changes && { to } };
}

const figure = (qty: WoMaterial['planned_qty']) => decimal(Number(qty));

/** What is taken from stock for the job. */
export function Materials(block: BlockProps) {
  const { t } = useTranslation();
  const { order, busy, act } = block;
  const { changes, add } = useLines(block, 'material');
  const { id, materials } = order;
  /** All that is left of the plan, or all that lies with the customer. */
  const move = (line: WoMaterial, action: 'issue' | 'return') => {
    const { there, toIssue } = goodsOf(line);
    const qty = String(action === 'issue' ? toIssue : there);
    return act(`${action} ${line.id}`, () => materialAction(id, line.id, action, qty));
  };
  return (
    <Section title={t('mobile.svc2.mat.title')} add={add} empty={materials.length === 0 && t('mobile.svc2.mat.empty')}>
      {materials.map((line, i) => {
        const { there, toIssue } = goodsOf(line);
        const back = Number(line.returned_qty) > 0 ? ` (−${figure(line.returned_qty)})` : '';
        return (
          <Line
            key={line.id}
            first={i === 0}
            title={line.product_name || '—'}
            sub={joined(
              `${t('mobile.svc2.mat.planned')} ${figure(line.planned_qty)}`,
              `${t('mobile.svc2.mat.issued')} ${figure(line.issued_qty)}${back}`,
              line.billable && t('mobile.svc2.mat.billable'),
            )}
            value={money(line.line_cost)}
            onRemove={
              changes && Number(line.issued_qty) === 0
                ? () => act(`remove ${line.id}`, () => removeMaterial(id, line.id))
                : undefined
            }
          >
            {changes && toIssue > 0 && (
              <Button
                size="s"
                look="soft"
                icon="tray-arrow-up"
                label={`${t('mobile.svc2.mat.issue')}: ${figure(toIssue)}`}
                busy={busy === `issue ${line.id}`}
                onPress={() => move(line, 'issue')}
              />
            )}
            {changes && there > 0 && (
              <Button
                size="s"
                look="soft"
                tone="grey"
                icon="tray-arrow-down"
                label={`${t('mobile.svc2.mat.return')}: ${figure(there)}`}
                busy={busy === `return ${line.id}`}
                onPress={() => move(line, 'return')}
              />
            )}
          </Line>
        );
      })}
    </Section>
  );
}

type ApprovalProps = { line: { id: string; approved: boolean }; busy: string | null; onPress: () => Promise<unknown> };

function Approval({ line, busy, onPress }: ApprovalProps) {
  const { t } = useTranslation();
  if (line.approved) return null;
  return (
    <Button
      size="s"
      look="soft"
      tone="green"
      icon="check"
      label={t('mobile.svc2.approve')}
      busy={busy === `approve ${line.id}`}
      onPress={onPress}
    />
  );
}

/** What was bought outside for the job. */
export function Purchases(block: BlockProps) {
  const { t } = useTranslation();
  const { order, busy, act } = block;
  const { changes, add } = useLines(block, 'purchase');
  const { id, purchases } = order;
  return (
    <Section title={t('mobile.svc2.pur.title')} add={add} empty={purchases.length === 0 && t('mobile.svc2.pur.empty')}>
      {purchases.map((line, i) => (
        <Line
          key={line.id}
          first={i === 0}
          title={line.product_name || line.description || '—'}
          sub={joined(
            line.supplier,
            `${figure(line.qty)} × ${money(line.unit_cost)}`,
            line.received_to_stock && t('mobile.svc2.pur.to_stock'),
            line.billable && t('mobile.svc2.pur.billable'),
            line.approved && t('mobile.svc2.approved'),
          )}
          value={money(line.line_cost)}
          onRemove={changes ? () => act(`remove ${line.id}`, () => removePurchase(id, line.id)) : undefined}
        >
          {changes && (
            <Approval
              line={line}
              busy={busy}
              onPress={() => act(`approve ${line.id}`, () => approvePurchase(id, line.id))}
            />
          )}
        </Line>
      ))}
    </Section>
  );
}

/** What was spent on the way. */
export function Expenses(block: BlockProps) {
  const { t } = useTranslation();
  const { order, busy, act } = block;
  const { changes, add } = useLines(block, 'expense');
  const { id, expenses } = order;
  return (
    <Section title={t('mobile.svc2.exp.title')} add={add} empty={expenses.length === 0 && t('mobile.svc2.exp.empty')}>
      {expenses.map((line, i) => (
        <Line
          key={line.id}
          first={i === 0}
          title={line.category || '—'}
          sub={joined(
            line.supplier,
            line.billable && t('mobile.svc2.exp.billable'),
            line.approved && t('mobile.svc2.approved'),
          )}
          value={money(line.amount)}
          onRemove={changes ? () => act(`remove ${line.id}`, () => removeExpense(id, line.id)) : undefined}
        >
          {changes && (
            <Approval
              line={line}
              busy={busy}
              onPress={() => act(`approve ${line.id}`, () => approveExpense(id, line.id))}
            />
          )}
        </Line>
      ))}
    </Section>
  );
}

/** Who has worked how long, and the timer. */
export function Times(block: BlockProps) {
  const { t } = useTranslation();
  const { order, busy, act } = block;
  const { changes, add } = useLines(block, 'time');
  const { id, times, timer_started_at: since } = order;
  return (
    <Section title={t('mobile.svc2.time.title')} add={add} empty={times.length === 0 && t('mobile.svc2.time.empty')}>
      {changes && since && (
        <StopButton since={since} busy={busy === 'timer'} onPress={() => act('timer', (now) => stopTimer(now))} />
      )}
      {changes && !since && (
        <Button
          tone="green"
          look="soft"
          icon="play-circle-outline"
          label={t('mobile.svc2.time.start_timer')}
          busy={busy === 'timer'}
          onPress={() => act('timer', () => startTimer(id))}
        />
      )}
      {times.map((line, i) => (
        <Line
          key={line.id}
          first={i === 0}
          title={line.employee_name || '—'}
          sub={joined(
            timeKindText(line.kind),
            t('mobile.svc2.sched.hours_n', { n: figure(line.hours) }),
            line.work_date && fmtDate(line.work_date),
            line.approved && t('mobile.svc2.approved'),
          )}
          value={money(line.cost)}
          onRemove={changes ? () => act(`remove ${line.id}`, () => removeTime(id, line.id)) : undefined}
        >
          {changes && (
            <Approval
              line={line}
              busy={busy}
              onPress={() => act(`approve ${line.id}`, () => approveTime(id, line.id))}
            />
          )}
        </Line>
      ))}
    </Section>
  );
}

/** Shows the time that runs, and redraws itself alone. */
function StopButton({ since, ...button }: { since: string; busy: boolean; onPress: () => Promise<unknown> }) {
  const { t } = useTranslation();
  const time = useElapsed(since);
  return (
    <Button
      {...button}
      tone="red"
      look="soft"
      icon="stop-circle-outline"
      label={joined(t('mobile.svc2.time.stop_timer'), time)}
    />
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChoiceChips } from '@/ui/form';
import { fmtDate, fmtDateTime, NONE, writeNumber } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { TypedDateField } from '@/ui/typedDateField';
import { ChoiceField } from '../choiceField';
import { patchOrder, planOrder } from '../productionOrders';
import type { BlockProps } from './actions';
import { changedDates, endsLate, movable } from './planningRules';
import { isOpen, PRIORITIES } from './rules';

/** What is typed in place of a stored date, until another one is stored. Null while it is none. */
function useTyped(stored: string | null) {
  const [typed, setTyped] = useState<{ stored: string | null; value: string | null }>({ stored, value: stored ?? '' });
  const value = typed.stored === stored ? typed.value : (stored ?? '');
  return [value, (next: string | null) => setTyped({ stored, value: next })] as const;
}

/** When and where an order is made, and how urgent it is. */
export function Planning({ order, busy, act, actInTurn, refuse, tell }: BlockProps) {
  const { t } = useTranslation();
  const claims = useAuthStore((session) => session.claims);
  const [start, setStart] = useTyped(order.planned_start);
  const [due, setDue] = useTyped(order.due_date);
  const open = isOpen(order);
  const edits = open && hasPerm(claims, 'production_order.create', 'manufacturing.plan');
  const plans = open && hasPerm(claims, 'manufacturing.plan', 'production_order.release');
  const can = movable(order);
  const late = endsLate(order);
  const priority = String(order.priority ?? 3);
  const [planned, worked] = [order.planned_hours, order.routing_hours].map((hours) => Number(hours ?? 0));
  const hours = (h: number) => writeNumber(h, { most: 2 });

  const change = (name: string, changes: Parameters<typeof patchOrder>[1]) =>
    act(name, ({ id }) => patchOrder(id, changes));
  const saveDates = async () => {
    if (start === null || due === null) return refuse(t('mobile.mfg2.w3.bad_datetime'));
    const changes = changedDates(order, start, due);
    if (Object.keys(changes).length > 0) await change('dates', changes);
  };
  const plan = async () => {
    if (start === null) return refuse(t('mobile.mfg2.w3.bad_datetime'));
    await act(
      'plan',
      ({ id }) => planOrder(id, start || null),
      ({ planned_start, planned_end }) =>
        tell(
          t('mobile.mfg2.ord.plan.planned_ok', { start: fmtDateTime(planned_start), end: fmtDateTime(planned_end) }),
        ),
    );
  };
  return (
    <Panel title={t('mobile.mfg2.po.planning')}>
      {edits ? (
        <>
          <ChoiceChips
            label={t('mobile.mfg2.po.priority')}
            options={PRIORITIES}
            selected={priority as (typeof PRIORITIES)[number]}
            onSelect={(n) => actInTurn('priority', ({ id }) => patchOrder(id, { priority: Number(n) }))}
            labelOf={(n) => codeText('mobile.mfg2.prio.', n)}
          />
          <TypedDateField
            withTime
            label={t('mobile.mfg2.ord.plan.planned_start')}
            value={start}
            onChange={setStart}
            invalidText={t('mobile.mfg2.w3.bad_datetime')}
          />
          <TypedDateField
            label={t('mobile.mfg2.po.due_date')}
            value={due}
            onChange={setDue}
            invalidText={t('mobile.mfg2.bad_date')}
          />
          <Button
            look="soft"
            tone="grey"
            label={t('mobile.mfg2.w3.save_dates')}
            busy={busy === 'dates'}
            onPress={saveDates}
          />
        </>
      ) : (
        <>
          <Pair label={t('mobile.mfg2.po.priority')} value={codeText('mobile.mfg2.prio.', priority)} />
          <Pair label={t('mobile.mfg2.ord.plan.planned_start')} value={fmtDateTime(order.planned_start)} />
          <Pair label={t('mobile.mfg2.po.due_date')} value={fmtDate(order.due_date)} />
        </>
      )}
      <Pair
        label={t('mobile.mfg2.ord.plan.planned_end')}
        value={fmtDateTime(order.planned_end)}
        color={late ? colors.danger : undefined}
      />
      {planned > 0 && (
        <Pair
          label={t('mobile.mfg2.ord.plan.hours')}
          value={
            t('mobile.mfg2.ord.plan.hours_val', { h: hours(planned) }) +
            (worked > 0 ? ` (${t('mobile.mfg2.ord.plan.hours_actual', { h: hours(worked) })})` : '')
          }
        />
      )}
      <ChoiceField
        from="places"
        title={t('mobile.mfg2.ord.plan.src_wh')}
        none={NONE}
        value={order.source_location_id}
        onChange={(source_location_id) => change('source', { source_location_id })}
        disabled={!edits || !can.source || busy !== null}
      />
      <ChoiceField
        from="places"
        title={t('mobile.mfg2.ord.plan.fg_wh')}
        none={NONE}
        value={order.fg_location_id}
        onChange={(fg_location_id) => change('goods', { fg_location_id })}
        disabled={!edits || !can.goods || busy !== null}
      />
      {late && <Notice tone="red" text={t('mobile.mfg2.ord.plan.late_hint')} />}
      {plans && Number(order.work_order_count) > 0 && (
        <>
          <Button
            icon="calendar-clock"
            label={t('mobile.mfg2.ord.plan.plan_btn')}
            busy={busy === 'plan'}
            onPress={plan}
          />
          <Text style={kit.muted}>{t('mobile.mfg2.ord.plan.plan_hint')}</Text>
        </>
      )}
      {open && !Number(order.work_order_count) && (
        <Text style={kit.muted}>{t('mobile.mfg2.ord.plan.no_ops_hint')}</Text>
      )}
    </Panel>
  );
}

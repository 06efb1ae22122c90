import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { CardTitle } from '@/ui/cards';
import { decimal, fmtDate, fmtDateTime, joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, toneOf } from '@/ui/theme';
import { useServiceEmployees } from '../lists';
import { assignmentText, PRIORITY_TONE, pricingText, priorityText, WO_TONE, woStatusText } from '../texts';
import { assignWorkOrder, isEditable, type ServiceWorkOrder } from '../workOrders';
import type { BlockProps } from './block';
import { PickButton } from './pickButton';
import { useRights } from './rules';

/** Whom and what the order is for, and who does it. */
export function OrderHead({ order, busy, act }: BlockProps) {
  const { t } = useTranslation();
  const may = useRights();
  const { status, priority, planned_start, planned_date } = order;
  return (
    <Panel>
      <CardTitle>{order.customer_name || '—'}</CardTitle>
      <View style={kit.wrap}>
        <Pill label={woStatusText(status)} tone={toneOf(WO_TONE, status)} />
        <Pill label={priorityText(priority)} tone={toneOf(PRIORITY_TONE, priority)} />
      </View>
      <View>
        <Pair none="—" label={t('mobile.svc2.wo.technician')} value={order.technician_name} />
        <Pair none="—" label={t('mobile.svc2.wo.service_type')} value={order.service_type} />
        <Pair label={t('mobile.svc2.wo.pricing_method')} value={pricingText(order.pricing_method)} />
        <Pair
          label={t('mobile.svc2.wo.planned_date')}
          value={planned_start ? fmtDateTime(planned_start) : fmtDate(planned_date)}
        />
        <Pair label={t('mobile.svc2.wo.address')} value={order.address} none="hide" />
      </View>
      {!!order.description && <Text style={kit.text}>{order.description}</Text>}
      {may.assign && isEditable(order) && (
        <Technician
          chosen={order.technician_id}
          busy={busy === 'technician'}
          onPick={(id) => act('technician', () => assignWorkOrder(order.id, id))}
        />
      )}
    </Panel>
  );
}

type TechnicianProps = { chosen: string | null; busy: boolean; onPick: (id: string) => unknown };

function Technician({ chosen, busy, onPick }: TechnicianProps) {
  const { t } = useTranslation();
  const list = useServiceEmployees();
  return (
    <PickButton
      list={list}
      options={list.data ?? []}
      selectedId={chosen ?? undefined}
      title={t('mobile.svc2.wo.technician')}
      label={t(chosen ? 'mobile.svc2.wo.reassign' : 'mobile.svc2.wo.assign')}
      icon="account-hard-hat-outline"
      busy={busy}
      onPick={onPick}
    />
  );
}

/** What the job costs the company, and what the customer pays. */
export function Costs({ order }: { order: ServiceWorkOrder }) {
  const { t } = useTranslation();
  const accent = { bold: 'both', color: colors.primary } as const;
  return (
    <Panel gap={0}>
      <Pair label={t('mobile.svc2.cost.material')} value={money(order.material_cost)} />
      <Pair label={t('mobile.svc2.cost.labor')} value={money(order.labor_cost)} />
      <Pair label={t('mobile.svc2.cost.expense')} value={money(order.expense_cost)} />
      {Number(order.purchase_cost) !== 0 && (
        <Pair label={t('mobile.svc2.pur.title')} value={money(order.purchase_cost)} />
      )}
      <Pair bold="both" label={t('mobile.svc2.cost.total')} value={money(order.total_cost)} />
      <Pair label={t('mobile.svc2.wo.service_fee')} value={money(order.service_fee)} />
      <Pair label={t('mobile.svc2.cost.billable')} value={money(order.billable_amount)} />
      <Pair {...accent} label={t('mobile.svc2.cost.profit')} value={money(order.gross_profit)} />
      <Pair {...accent} label={t('mobile.svc2.cost.margin')} value={`${decimal(order.gross_margin_pct, 1)} %`} />
      {Number(order.invoiced_amount) > 0 && (
        <Pair label={t('mobile.svc2.wo.invoiced')} value={money(order.invoiced_amount)} />
      )}
    </Panel>
  );
}

const ANSWER_TONE = { accepted: 'green', rejected: 'red', pending: 'blue', none: 'blue' } as const;

/** What should be known before anything else is done. */
export function Banners({ order }: { order: ServiceWorkOrder }) {
  const { t } = useTranslation();
  const { quoted_amount, billable_amount, assignment_status: answer } = order;
  const isOver = Number(billable_amount) > Number(quoted_amount);
  const quote = joined(
    `${t('mobile.svc2.wo.quoted')}: ${money(quoted_amount)}`,
    `${t('mobile.svc2.cost.billable')}: ${money(billable_amount)}`,
    isOver && t('mobile.svc2.wo.over_quote'),
  );
  const rejected = [t('mobile.svc2.wo.rejected'), order.rejection_reason].filter(Boolean).join(': ');
  const assigned = [`${t('mobile.svc2.wo.assignment')}: ${assignmentText(answer)}`, order.assignment_note];
  return (
    <>
      {Number(quoted_amount) > 0 && <Notice tone={isOver ? 'orange' : 'grey'} text={quote} />}
      {order.customer_rejected && <Notice tone="red" text={rejected} />}
      {answer !== 'none' && <Notice tone={ANSWER_TONE[answer] ?? 'blue'} text={assigned.filter(Boolean).join(' — ')} />}
    </>
  );
}

import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtDate, fmtDateTime, joined, money, serverQty, unbroken } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Line } from '@/ui/reportCards';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useLink } from '@/ui/useLink';
import type { BilledRow, ContractLine, SubsContract, SubsEvent, SubsInvoice } from '../contracts';
import { eventText } from '../texts';
import { isEnding, overdueText } from './facts';
import { BilledDays } from './linesEditor';
import { SubsStatusPill } from './statusPill';

type LinkProps = { text: string; to: Href };
export function Link({ text, to }: LinkProps) {
  const open = useLink()(to);
  return (
    <Tap role="link" onPress={open}>
      <Text style={open ? kit.link : kit.title}>{open ? `${text} ›` : text}</Text>
    </Tap>
  );
}

export const dealHref = (id: string): Href => ({ pathname: '/crm/deal/[id]', params: { id } });

/** Whose contract it is, and where it stands. */
export function Head({ of }: { of: SubsContract }) {
  const { t } = useTranslation();
  const { customer_id: id, deal_id, owner_name, cancel_effective, cancel_reason } = of;
  const owner = owner_name && `${t('mobile.subs4.owner')}: ${owner_name}`;
  return (
    <>
      <Panel gap={6}>
        <Link text={of.customer_name ?? '—'} to={{ pathname: '/manage/customers/[id]', params: { id } }} />
        <Text style={kit.muted}>{joined(of.doc_no, of.customer_phone, owner)}</Text>
        <View style={s.status}>
          <SubsStatusPill s={of.status} />
          <Text style={kit.strong}>{unbroken(`${t('mobile.subs4.mrr')}: ${money(of.mrr)}`)}</Text>
        </View>
        {numberOf(of.overdue_amount) > 0 && <Text style={kit.error}>{unbroken(overdueText(of))}</Text>}
        {deal_id && <Link text={t('mobile.subs4.from_deal')} to={dealHref(deal_id)} />}
      </Panel>
      {cancel_effective && (
        <Notice
          tone="red"
          text={
            t('mobile.subs4.cancel_from', { date: fmtDate(cancel_effective) }) +
            (cancel_reason ? `: ${cancel_reason}` : '')
          }
        />
      )}
    </>
  );
}

export function Terms({ of }: { of: SubsContract }) {
  const { t } = useTranslation();
  const { status, end_date, renewal_in_days: days } = of;
  const counts = typeof days === 'number' && ['trial', 'active', 'suspended'].includes(status);
  const end = joined(end_date ? fmtDate(end_date) : '—', counts && t('mobile.subs4.renew_in', { n: days }));
  return (
    <Panel gap={2}>
      <Line label={t('mobile.subs4.start')} value={fmtDate(of.start_date)} />
      {of.trial_until && <Line label={t('mobile.subs4.trial_until')} value={fmtDate(of.trial_until)} />}
      <Line label={t('mobile.subs4.term')} value={String(of.term_months ?? '—')} />
      <Line label={t('mobile.subs4.end')} value={end} amber={isEnding(of)} />
      <Line label={t('mobile.subs4.auto_renew')} value={t(of.auto_renew ? 'common.yes' : 'common.no')} />
      <Line
        label={t('mobile.subs4.billing_mode')}
        value={t(of.bill_in_advance ? 'mobile.subs4.in_advance_short' : 'mobile.subs4.after_short')}
      />
      <Line label={t('mobile.subs4.due_days')} value={String(of.due_days ?? t('mobile.subs4.due_days_ph'))} />
      <Line label={t('mobile.subs4.discount')} value={`${numberOf(of.discount_pct)}%`} />
      {!!of.note && <Text style={kit.text}>{of.note}</Text>}
    </Panel>
  );
}

/** "2.5 × shop"; the unit alone for one. */
const quantityOf = ({ qty, unit }: ContractLine) =>
  [numberOf(qty) !== 1 && `${serverQty(qty)} ×`, unit].filter(Boolean).join(' ');

export function LineRow({ line, first }: { line: ContractLine; first: boolean }) {
  const { t } = useTranslation();
  return (
    <View style={!line.active && s.off}>
      <InnerRow
        first={first}
        title={line.name}
        sub={joined(
          codeText('mobile.subs4.kind.', line.kind),
          quantityOf(line),
          codeText('mobile.subs4.cycle.', line.cycle),
          !line.active && t('mobile.subs4.line_stopped'),
        )}
        subLines={3}
        value={money(line.amount ?? 0)}
      >
        <BilledDays of={line} />
      </InnerRow>
    </View>
  );
}

/** What a line has added to an invoice. */
export const billedText = ({ name, from, to, total }: BilledRow) =>
  unbroken(joined(`${name}: ${fmtDate(from)} – ${fmtDate(to)}`, money(total)));

export function InvoiceRow({ invoice, first }: { invoice: SubsInvoice; first: boolean }) {
  const { t } = useTranslation();
  const link = useLink();
  const { sales_order_id: id, status, overdue, due_date, deferred } = invoice;
  const tone = status === 'paid' ? 'green' : overdue ? 'red' : 'grey';
  const paid = joined(
    `${t('mobile.subs4.inv_paid')}: ${money(invoice.paid)}`,
    due_date && `${t('mobile.subs4.inv_due')}: ${fmtDate(due_date)}`,
    numberOf(deferred) !== 0 && `${t('mobile.subs4.inv_deferred')}: ${money(deferred)}`,
  );
  return (
    <Tap
      onPress={id ? link({ pathname: '/manage/sales/orders/[id]', params: { id } }) : undefined}
      style={[s.invoice, !first && kit.divided]}
    >
      <View style={s.head}>
        <Text style={[kit.title, kit.fill]}>{joined(invoice.doc_no ?? '—', fmtDate(invoice.bill_date))}</Text>
        <View style={s.sum}>
          <Text style={kit.amount}>{unbroken(money(invoice.total))}</Text>
          <Text style={kit.muted}>{unbroken(`${t('mobile.subs4.vat')} ${money(invoice.vat)}`)}</Text>
        </View>
      </View>
      <Text style={kit.muted}>
        {`${t('mobile.subs4.inv_period')}: ${fmtDate(invoice.period_from)} – ${fmtDate(invoice.period_to)}`}
      </Text>
      {invoice.lines.map((line, i) => (
        <Text key={i} style={kit.muted}>
          {billedText(line)}
        </Text>
      ))}
      <Text style={overdue ? kit.error : kit.muted}>{unbroken(paid)}</Text>
      <Pill label={codeText('mobile.subs4.paid_st.', status)} tone={tone} />
    </Tap>
  );
}

export const EventRow = ({ event, first }: { event: SubsEvent; first: boolean }) => (
  <View style={[s.event, !first && kit.divided]}>
    <Text style={kit.text}>{eventText(event)}</Text>
    <Text style={kit.muted}>{joined(fmtDateTime(event.at), event.actor_name)}</Text>
  </View>
);

const s = StyleSheet.create({
  status: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 12, rowGap: 4 },
  off: { opacity: 0.55 },
  sum: { alignItems: 'flex-end', maxWidth: '42%' },
  invoice: { gap: 2, paddingVertical: 9 },
  head: { flexDirection: 'row', gap: 12 },
  event: { paddingVertical: 8 },
});

import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Note, Rule } from '@/ui/cards';
import { fmtDate, fmtDateTime, isForeign, joined, money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import type { SalesOrder } from '../orderRecord';
import { isField, isPortal } from './rules';

/** What the office has decided on the order. */
export function Decision({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const rejected = order.status === 'rejected';
  if (!rejected && !order.decided_at) return null;
  return (
    <Panel fill={rejected ? 'red' : undefined}>
      {rejected && (
        <Text style={[kit.strong, { color: TINT.red.fg }]}>
          {`${t('mobile.sales2.reject_reason')}: ${order.reject_reason || '—'}`}
        </Text>
      )}
      <Note tint={rejected ? 'red' : 'grey'}>
        {t('mobile.sales2.decided', {
          name: order.decided_by_name || '—',
          at: order.decided_at ? fmtDateTime(order.decided_at) : '',
        })}
      </Note>
    </Panel>
  );
}

export function OrderDetails({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const { payment_terms: terms, order_channel, channel_name, due_date, notes } = order;
  const channel = isPortal(order)
    ? t('mobile.sales2.src_portal')
    : isField(order)
      ? t('mobile.sales2.mobile_app')
      : joined(order_channel && codeText('mobile.sales2.ch_', order_channel), channel_name);
  const couriered = order.delivery_method === 'courier' && !isField(order);
  const made = order.created_by_name || (isPortal(order) && order.customer_name) || '—';
  const rows: [label: string, value: string | null | undefined | false][] = [
    [t('mobile.sales2.customer'), order.customer_name || '—'],
    [t('mobile.sales2.warehouse'), order.location_name || '—'],
    [t('mobile.sales2.payment_terms'), terms ? codeText('mobile.sales2.terms_', terms) : '—'],
    [t('mobile.sales2.created_by'), made],
    [t('mobile.sales2.channel'), channel || '—'],
    [t('mobile.sales2.salesperson'), order.salesperson_name || '—'],
    [t('mobile.sales2.currency'), order.currency_code || '—'],
    [t('mobile.sales2.amount_azn'), isForeign(order.currency_code) && money(order.total_azn)],
    [t('mobile.sales2.delivery_date'), couriered && fmtDate(order.delivery_date || order.entry_date)],
    [t('mobile.sales2.deliverer'), couriered && (order.deliverer_name || '—')],
    [t('mobile.sales2.due_date'), due_date && fmtDate(due_date)],
    [t('mobile.sales2.contact_person'), order.contact_person],
    [t('mobile.sales2.customer_po_no'), order.customer_po_no],
  ];
  return (
    <Panel>
      {rows.map(([label, value]) => value && <Pair key={label} label={label} value={value} none="hide" />)}
      {notes && !isPortal(order) && (
        <>
          <Rule />
          <Text style={kit.muted}>{t('mobile.sales2.notes')}</Text>
          <Text style={kit.text}>{notes}</Text>
        </>
      )}
    </Panel>
  );
}

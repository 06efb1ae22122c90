import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { Button } from '@/ui/button';
import { fmtDate, fmtDateTime, joined, money, useStatusLabel } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import type { CustomerCardSummary } from '@/workspaces/customers/summary';
import type { Open } from '@/workspaces/customers/useOpen';
import { OrderRow } from '@/workspaces/field/orderRow';
import { cardRows, type Piece, piece } from './pieces';
import { n } from './rules';
import type { CardDetails } from './useCard';

/** Gives the label of a document's status, by the customer card's own words where it has them. */
export function useDocStatus() {
  const statusLabel = useStatusLabel();
  return (status: string) => codeText('custpage.status.', status, codeText('so.status_', status, statusLabel(status)));
}

type SalesProps = {
  id: string;
  name: string;
  summary: CustomerCardSummary;
  details: CardDetails;
  mayReturn: boolean;
  open: Open;
};

/** The newest orders, and the sales; pressing a sale takes goods of it back. */
export function salesTab({ id, name, summary, details, mayReturn, open }: SalesProps): Piece[] {
  const { t } = i18n;
  const { orders, moreOrders } = details;
  const { sales } = summary;
  return [
    piece('orders', <Text style={kit.heading}>{t('mobile.field.orders')}</Text>),
    ...(orders === null ? [piece('loading', <PageState inline />)] : []),
    ...(orders?.length === 0 ? [piece('none', <Text style={kit.muted}>{t('mobile.field.no_orders')}</Text>)] : []),
    ...(orders ?? []).map((order) => piece(`order ${order.id}`, <OrderRow o={order} />)),
    ...(moreOrders
      ? [
          piece(
            'more',
            <Button
              look="soft"
              label={`${t('mobile.field.orders_all')} ›`}
              onPress={() => open('/field/orders', { customer: id, name })}
            />,
          ),
        ]
      : []),
    piece(
      'sales',
      <View style={s.section}>
        <Text style={kit.heading}>{t('mobile.field.sales')}</Text>
        {(mayReturn || sales.length === 0) && (
          <Text style={kit.muted}>
            {t(sales.length === 0 ? 'mobile.field.no_sales' : 'mobile.field.tap_to_return')}
          </Text>
        )}
      </View>,
    ),
    ...cardRows(
      sales,
      (sale) => `sale ${sale.id}`,
      (sale, first) => (
        <SaleRow
          sale={sale}
          first={first}
          onPress={mayReturn ? () => open('/field/return', { customer: id, sale: sale.id }) : undefined}
        />
      ),
    ),
  ];
}

type SaleRowProps = { sale: CustomerCardSummary['sales'][number]; first: boolean; onPress?: () => void };

function SaleRow({ sale, first, onPress }: SaleRowProps) {
  const docStatus = useDocStatus();
  return (
    <InnerRow
      first={first}
      title={sale.doc_no || '—'}
      sub={joined(fmtDate(sale.date), docStatus(sale.status))}
      value={money(n(sale.total))}
      onPress={onPress}
    />
  );
}

/** What the customer has paid. */
export function paymentsTab(summary: CustomerCardSummary, open: Open): Piece[] {
  const { t } = i18n;
  const { collections, totals } = summary;
  const unconfirmed = n(totals.payments_pending_confirm);
  return [
    ...(unconfirmed > 0
      ? [
          piece(
            'unconfirmed',
            <Notice tone="orange" icon="clock-outline" text={t('mobile.field.pay_waiting', { count: unconfirmed })} />,
          ),
        ]
      : []),
    ...(collections.length === 0
      ? [piece('none', <Text style={kit.muted}>{t('mobile.field.no_payments')}</Text>)]
      : cardRows(
          collections,
          (one) => one.id,
          (one, first) => (
            <PaymentRow
              payment={one}
              first={first}
              onPress={() => open('/field/payment', { id: one.id, kind: 'payment' })}
            />
          ),
        )),
  ];
}

type PaymentRowProps = { payment: CustomerCardSummary['collections'][number]; first: boolean; onPress: () => void };

function PaymentRow({ payment, first, onPress }: PaymentRowProps) {
  const { t } = useTranslation();
  const statusLabel = useStatusLabel();
  const { signed, doc_no, method, created_at, ref_doc_no, confirm_status, customer_confirmed_at, amount } = payment;
  return (
    <InnerRow
      first={first}
      title={(signed ? '✍ ' : '') + joined(doc_no, codeText('dist.method.', method, statusLabel(method)))}
      sub={joined(fmtDateTime(created_at), ref_doc_no)}
      value={money(n(amount))}
      onPress={onPress}
    >
      {confirm_status === 'confirmed' && (
        <Text style={[kit.muted, { color: TINT.green.fg }]}>
          {`✓ ${joined(t('payconfirm.status.confirmed'), customer_confirmed_at && fmtDateTime(customer_confirmed_at))}`}
        </Text>
      )}
      {confirm_status === 'pending' && <Pill tone="orange" label={t('payconfirm.status.pending')} />}
    </InnerRow>
  );
}

const s = StyleSheet.create({ section: { gap: 4, paddingTop: 8 } });

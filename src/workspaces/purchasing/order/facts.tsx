import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { fmtDate, fmtDateTime, inCurrency, joined, money, qty, uom, useStatusLabel } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { IconTile, Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, statusTone } from '@/ui/theme';
import type { PODebt, POPayment, PurchaseOrder } from '../orders';

export function OrderHead({ order }: { order: PurchaseOrder }) {
  const { t } = useTranslation();
  const router = useRouter();
  const statusLabel = useStatusLabel();
  const seesVendors = useAuthStore(({ claims }) => hasPerm(claims, 'vendors.read', 'vendors.write'));
  const terms = order.payment_terms;
  return (
    <>
      <Panel>
        <View style={kit.row}>
          <IconTile icon="clipboard-list-outline" tint="purple" />
          <View style={kit.fill}>
            <Text style={kit.title} numberOfLines={1} ellipsizeMode="middle">
              {order.doc_no ?? t('mobile.purchasing.po_detail')}
            </Text>
            <Text style={s.big}>{inCurrency(order.total, order.currency_code)}</Text>
          </View>
        </View>
        <View style={kit.wrap}>
          <Pill label={statusLabel(order.status)} tone={statusTone(order.status)} />
          {order.kind === 'service' && <Pill label={t('mobile.pur2.po.kind_service')} tone="grey" />}
        </View>
      </Panel>
      <Panel gap={2}>
        <Pair
          icon="truck-outline"
          label={t('mobile.purchasing.po_supplier')}
          value={order.supplier_name ?? '—'}
          color={seesVendors ? colors.primary : undefined}
          onPress={seesVendors ? () => router.navigate(`/manage/purchasing/vendors/${order.supplier_id}`) : undefined}
        />
        <Pair icon="storefront-outline" label={t('mobile.purchasing.po_location')} value={order.location_name ?? '—'} />
        <Pair
          icon="calendar-blank-outline"
          label={t('mobile.pur2.po.order_date')}
          value={fmtDateTime(order.created_at)}
        />
        {order.expected_delivery_date && (
          <Pair
            icon="calendar-outline"
            label={t('mobile.purchasing.po_expected')}
            value={fmtDate(order.expected_delivery_date)}
          />
        )}
        <Pair
          icon="credit-card-outline"
          label={t('mobile.pur2.po.terms')}
          value={terms ? codeText('mobile.mgmt.terms_', terms) : '—'}
        />
        {order.grn_no && (
          <Pair icon="file-document-outline" label={t('mobile.purchasing.po_grn_no')} value={order.grn_no} />
        )}
        {order.received_at && (
          <Pair
            icon="package-variant-closed"
            label={t('mobile.purchasing.po_received_at')}
            value={fmtDate(order.received_at)}
          />
        )}
        {order.completed_at && (
          <Pair
            icon="check-decagram-outline"
            label={t('mobile.pur2.po.completed_at')}
            value={fmtDateTime(order.completed_at)}
          />
        )}
        {order.notes ? <Text style={kit.text}>{order.notes}</Text> : null}
      </Panel>
    </>
  );
}

/** When a debt is due, in days. */
function useDueText() {
  const { t } = useTranslation();
  return ({ overdue, days_left: days }: PODebt) => {
    if (overdue) return t('landed.overdue_days', { count: Math.abs(days ?? 0) });
    return days ? t('landed.days_left', { count: days }) : t('landed.due_today');
  };
}

type DebtProps = { debt: PODebt; onPay?: () => void };

export function DebtCard({ debt, onPay }: DebtProps) {
  const { t } = useTranslation();
  const statusLabel = useStatusLabel();
  const dueText = useDueText();
  const amount = (value: PODebt['amount']) => inCurrency(value, debt.currency_code);
  return (
    <Panel>
      <View style={kit.row}>
        <Text style={[kit.title, kit.fill]}>{debt.doc_no ?? 'AP'}</Text>
        <Pill label={statusLabel(debt.status)} tone={statusTone(debt.status)} />
      </View>
      <Text style={kit.muted}>
        {joined(debt.payee_name, debt.grn_no && `${t('landed.col_receipt')} ${debt.grn_no}`)}
      </Text>
      {debt.due_date && (
        <Text style={debt.overdue ? kit.error : kit.muted}>
          {`${t('landed.col_due')}: ${joined(fmtDate(debt.due_date), dueText(debt))}`}
        </Text>
      )}
      <View style={kit.row}>
        <Text style={[kit.muted, kit.fill]}>
          {joined(`${t('landed.col_amount')} ${amount(debt.amount)}`, `${t('landed.col_paid')} ${amount(debt.paid)}`)}
        </Text>
        <Text style={[kit.amount, { color: colors.danger }]}>{amount(debt.left)}</Text>
      </View>
      {onPay && numberOf(debt.left) > 0 && (
        <Tap onPress={onPay}>
          <Text style={kit.link}>{t('mobile.pur2.po.pay_this')}</Text>
        </Tap>
      )}
    </Panel>
  );
}

export function PaymentCard({ payment }: { payment: POPayment }) {
  return (
    <Panel>
      <View style={kit.row}>
        <Text style={[kit.title, kit.fill]}>{payment.payee_name ?? '—'}</Text>
        <Text style={kit.amount}>{money(payment.amount)}</Text>
      </View>
      <Text style={kit.muted}>
        {joined(
          fmtDateTime(payment.date),
          codeText('mobile.pur2.method.', payment.method),
          payment.cash_location_name,
          payment.payable_doc_no,
          payment.reference,
        )}
      </Text>
    </Panel>
  );
}

export function OrderLines({ order }: { order: PurchaseOrder }) {
  const { t } = useTranslation();
  const amount = (value: PurchaseOrder['total']) => inCurrency(value, order.currency_code);
  return (
    <>
      <SectionLabel>{t('mobile.purchasing.po_lines')}</SectionLabel>
      {order.lines.length === 0 && <Text style={kit.muted}>{t('mobile.purchasing.po_no_lines')}</Text>}
      {order.lines.length > 0 && (
        <Panel gap={0}>
          {order.lines.map((line, i) => {
            const [came, ordered] = [numberOf(line.received_qty), numberOf(line.qty)];
            const all = ordered > 0 && came >= ordered;
            const got = t('mobile.purchasing.po_qty_received', { qty: qty(came), ordered: qty(ordered) });
            return (
              <View key={line.id} style={[s.line, i > 0 && kit.divided]}>
                <Icon
                  name={all ? 'check-circle' : 'circle-outline'}
                  size={20}
                  color={all ? colors.greenDeep : colors.border}
                />
                <View style={kit.fill}>
                  <Text style={kit.title} numberOfLines={2}>
                    {line.product_name ?? '—'}
                  </Text>
                  <Text style={kit.muted}>
                    {joined(
                      line.unit ? `${got} ${uom(line.unit)}` : got,
                      amount(line.unit_cost),
                      line.is_gift && t('mobile.pur2.po.gift'),
                    )}
                  </Text>
                  {numberOf(line.discount_amount) > 0 && (
                    <Text style={kit.muted}>
                      {t('mobile.pur2.po.discount', { amount: amount(line.discount_amount ?? 0) })}
                    </Text>
                  )}
                  {line.description ? <Text style={kit.muted}>{line.description}</Text> : null}
                </View>
                <Text style={kit.amount}>{amount(line.line_total)}</Text>
              </View>
            );
          })}
        </Panel>
      )}
      <Panel>
        <Pair label={t('mobile.purchasing.po_subtotal')} value={amount(order.subtotal)} none="hide" />
        <Pair label={t('mobile.purchasing.po_vat')} value={amount(order.vat_total)} none="hide" />
        <Pair line="above" bold="both" label={t('mobile.purchasing.po_total')} value={amount(order.total)} />
        {numberOf(order.paid_amount) > 0 && (
          <Pair label={t('mobile.purchasing.po_paid')} value={amount(order.paid_amount)} none="hide" />
        )}
        {numberOf(order.balance_amount) > 0 && (
          <Pair
            bold="value"
            color={colors.danger}
            label={t('mobile.purchasing.po_balance')}
            value={amount(order.balance_amount)}
          />
        )}
      </Panel>
    </>
  );
}

const s = StyleSheet.create({
  big: { ...fonts.display, fontSize: 26, color: colors.text },
  line: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 10 },
});

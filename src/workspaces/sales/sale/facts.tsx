import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Rule } from '@/ui/cards';
import { fmtDate, fmtDateTime, joined, minus, money, NONE, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { ListRow, Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import type { Sale, SaleReturn } from '@/workspaces/pos/till';
import { payTone, saleTone } from '../orderFlow';
import type { figuresOf } from './figures';
import { isCompleted } from './figures';
import { profitColor } from './lines';

type Figures = ReturnType<typeof figuresOf>;

export function SaleHead({ sale }: { sale: Sale }) {
  const { t } = useTranslation();
  const { status, payment_method: method } = sale;
  return (
    <Panel>
      <Text style={kit.heading} selectable>
        {sale.doc_no || t('mobile.sales2.sale')}
      </Text>
      <Text style={kit.muted}>{fmtDateTime(sale.server_ts)}</Text>
      <View style={kit.wrap}>
        <Pill label={codeText('mobile.sales2.sst_', status)} tone={saleTone(status)} />
        {method && <Pill label={codeText('mobile.sales2.pm_', method)} tone={payTone(method)} />}
      </View>
      <Text style={s.total}>{money(sale.grand_total)}</Text>
    </Panel>
  );
}

export function SaleFacts({ sale, tendered }: { sale: Sale; tendered: number }) {
  const { t } = useTranslation();
  const { customer_name: name, customer_phone: phone, change_given: change } = sale;
  return (
    <Panel>
      <Pair
        label={t('mobile.sales2.customer')}
        value={name ? joined(name, phone) : t('mobile.sales2.walk_in')}
        none="hide"
      />
      <Pair label={t('mobile.sales2.location')} value={sale.location_name || NONE} />
      <Pair label={t('mobile.sales2.tendered')} value={money(tendered)} />
      {numberOf(change) > 0 && <Pair label={t('mobile.sales2.change_given')} value={money(change)} />}
      <Pair label={t('mobile.sales2.fiscal_id')} value={sale.fiscal_id} none="hide" />
      <Pair label={t('mobile.sales2.fiscal_device')} value={sale.fiscal_device_sn} none="hide" />
    </Panel>
  );
}

export function SalePayments({ tenders }: Pick<Sale, 'tenders'>) {
  const { t } = useTranslation();
  return (
    <>
      <SectionLabel>{t('mobile.sales2.payments')}</SectionLabel>
      <Panel>
        {tenders.map(({ type, amount }, i) => (
          <Pair key={`${i} ${type}`} label={codeText('mobile.sales2.pm_', type)} value={money(amount)} />
        ))}
      </Panel>
    </>
  );
}

export function SaleTotals({ sale, profit }: { sale: Sale /** For people who may see it. */; profit: number | null }) {
  const { t } = useTranslation();
  const { subtotal, discount_total: discount, vat_total: vat, grand_total } = sale;
  return (
    <Panel>
      <Pair label={t('mobile.sales2.subtotal')} value={money(subtotal ?? 0)} />
      {numberOf(discount) > 0 && <Pair label={t('mobile.sales2.discount_total')} value={minus(discount)} />}
      {numberOf(vat) > 0 && <Pair label={t('mobile.sales2.vat_total')} value={money(vat)} />}
      <Rule />
      <Pair label={t('mobile.sales2.grand_total')} value={money(grand_total)} bold="both" />
      {profit !== null && (
        <>
          <Rule />
          <Pair label={t('mobile.sales2.gross_profit')} value={money(profit)} color={profitColor(profit)} />
        </>
      )}
    </Panel>
  );
}

type ReturnsProps = { sale: Sale; returns: readonly SaleReturn[]; figures: Figures; costs: boolean };

/** What has come back of a sale, and what is left of it. */
export function SaleReturns({ sale, returns, figures, costs }: ReturnsProps) {
  const { t } = useTranslation();
  const completed = returns.filter(isCompleted);
  if (completed.length === 0) return null;
  const nameOf = (lineId: string) => sale.lines.find(({ id }) => id === lineId)?.product_name || NONE;
  return (
    <>
      <SectionLabel>{t('mobile.sales2.returns')}</SectionLabel>
      {completed.map(({ id, doc_no, server_ts, lines, reason, refund_amount }) => (
        <ListRow
          key={id}
          icon="keyboard-return"
          tint="orange"
          title={doc_no || NONE}
          subtitle={joined(
            server_ts && fmtDate(server_ts),
            lines.map(({ sale_line_id, qty }) => joined(nameOf(sale_line_id), serverQty(qty))).join(', '),
            reason && codeText('mobile.pos2.returns.reason_', reason),
          )}
          subLines={6}
          value={money(refund_amount)}
        />
      ))}
      <Panel>
        <Pair label={t('mobile.sales2.net_amount')} value={money(figures.net)} bold="both" />
        {costs && (
          <Pair
            label={t('mobile.sales2.net_profit')}
            value={money(figures.netProfit)}
            color={profitColor(figures.netProfit)}
          />
        )}
      </Panel>
    </>
  );
}

const s = StyleSheet.create({
  total: { ...fonts.displayMedium, fontSize: 26, color: colors.text, fontVariant: ['tabular-nums'] },
});

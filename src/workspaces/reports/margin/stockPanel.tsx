import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { Button } from '@/ui/button';
import { NONE } from '@/ui/format';
import type { Chosen } from '@/ui/listField';
import { DecimalField } from '@/ui/numberField';
import { isBadNumber, numberOf, oneMark } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { SupplierField } from '@/workspaces/finance/supplierField';
import type { PmDetail } from '../productMargin';
import { daysText, qty } from '../report/format';
import { inkOf } from '../report/rows';
import { forecastMonth, forecastText } from './rules';

export type Order = {
  /** What is to be ordered. */
  text: string;
  /** The product has no vendor of its own, so that one has to be chosen. */
  asks: boolean;
  supplier: Chosen | null;
  /** Ordered already, and what is advised since has not come yet. */
  taken: boolean;
  busy: boolean;
};

type Props = {
  of: PmDetail;
  /** For those who may order goods. */
  order?: Order & { onChange: (text: string) => void; onSupplier: (supplier: Chosen | null) => void; onOrder: Press };
};

/** How long a product lasts, what the next month may bring, and how much of it to order. */
export function StockPanel({ of: { stock, forecast, with_cost }, order }: Props) {
  const { t, i18n } = useTranslation();
  const pcs = (n: Amount) => t('mobile.rep3.pm.pcs', { qty: qty(n) });
  const { suggested, safety_days: safety, formula: f } = stock;
  return (
    <Panel title={t('mobile.rep3.pm.stock_forecast')} gap={4}>
      <Pair label={t('mobile.rep3.pm.on_hand')} value={pcs(stock.on_hand)} bold="value" />
      <Pair label={t('mobile.rep3.pm.daily')} value={pcs(stock.daily)} bold="value" />
      <Pair
        label={t('mobile.rep3.pm.days_left', { lead: t('mobile.rep3.pm.lead', { count: stock.lead_days }) })}
        value={daysText(t, stock.days_left)}
        color={stock.low ? inkOf('out') : undefined}
        bold="value"
      />
      <Pair
        label={t('mobile.rep3.pm.forecast_of', { month: forecastMonth(forecast.month, i18n.language) })}
        value={
          forecast.qty === null ? t('mobile.rep3.pm.few_data') : forecastText(t, pcs(forecast.qty), forecast, with_cost)
        }
        bold="value"
      />
      <Pair label={t('mobile.rep3.pm.open_po')} value={qty(stock.open_po)} bold="value" />
      <Pair label={t('mobile.rep3.pm.suggest')} value={pcs(suggested)} bold="both" line="above" />
      {order && numberOf(suggested) > 0 && <OrderForm {...order} />}
      <Text style={kit.muted}>
        {stock.basis === 'daily'
          ? t('mobile.rep3.pm.formula_daily', { f, safety })
          : t('mobile.rep3.pm.formula', { f, safety })}
      </Text>
    </Panel>
  );
}

function OrderForm({ text, asks, supplier, taken, busy, onChange, onSupplier, onOrder }: NonNullable<Props['order']>) {
  const { t } = useTranslation();
  const ready = !taken && !isBadNumber(text) && numberOf(text) > 0 && (!asks || supplier !== null);
  return (
    <>
      <DecimalField label={t('mobile.rep3.qty')} value={text} onChange={(typed) => onChange(oneMark(typed))} />
      {asks && (
        <>
          <Text style={kit.muted}>{t('mobile.rep3.pm.need_supplier')}</Text>
          <SupplierField title={t('mobile.rep3.supplier')} value={supplier} onChange={onSupplier} placeholder={NONE} />
        </>
      )}
      <Button look="soft" label={t('mobile.rep3.pm.po_create')} disabled={!ready} busy={busy} onPress={onOrder} />
    </>
  );
}

import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { dmy } from '@/ui/days';
import { decimal, money, qty as qtyText, uom } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import type { CustomerPrice } from '@/workspaces/customers/customerPrices';
import { amountsOf } from '@/workspaces/sales/orderAmounts';

/** What the customer paid last; nothing while that is not known. */
export function LastPrice({ of }: { of: CustomerPrice | undefined }) {
  const { t } = useTranslation();
  if (!of) return null;
  return (
    <Text style={kit.muted}>
      {of.last_price === null
        ? t('mobile.prices.first')
        : t('mobile.prices.last', { price: money(of.last_price), date: dmy(of.last_date) })}
    </Text>
  );
}

/** What the office has taken off a line. */
export function LineDiscount({ sum, currency }: { sum: number | undefined; currency?: string }) {
  const { t } = useTranslation();
  if (!sum) return null;
  return (
    <Text style={kit.muted}>{`${t('mobile.sales2.discount')}: ${amountsOf({ currency_code: currency })(sum)}`}</Text>
  );
}

const TOLERANCE = 0.004;

type Props = {
  id: string;
  name: string;
  unit?: string | null;
  qty: number;
  /** Before the agent types one over it. */
  basePrice: number;
  /** What counts now. */
  price: number;
  /** Taken off the line as a whole. */
  discount?: number;
  /** The typed price, if there is one. */
  typed?: string;
  customerPrice?: CustomerPrice;
  /** Of the prices, and what one of it costs in manats; without them manats. */
  currency?: string;
  rate?: number;
  /** Without it the price is only shown. */
  onPrice?: (id: string, text: string) => void;
};

/** One line before it is sold: its price can be typed over by those who may. */
export const PricedLine = memo(function PricedLine(p: Props) {
  const { t } = useTranslation();
  const { id, name, unit, qty, price, discount, typed, customerPrice, currency, rate = 1 } = p;
  const write = amountsOf({ currency_code: currency });
  const count = `${qtyText(qty)}${unit ? ` ${uom(unit)}` : ''} ×`;
  const text = typed ?? decimal(p.basePrice, 2);
  const listed = p.onPrice && customerPrice?.source === 'list' ? numberOf(customerPrice.price) / rate : 0;
  const below = listed - (typed === undefined ? price : numberOf(typed)) > TOLERANCE;
  return (
    <View style={[kit.row, s.line]}>
      <View style={s.text}>
        <Text style={kit.title} numberOfLines={2}>
          {name}
        </Text>
        {p.onPrice ? (
          <View style={s.price}>
            <Text style={kit.text}>{count}</Text>
            <MoneyField
              accessibilityLabel={t('so.unit_price')}
              style={s.input}
              terse
              value={text}
              onChange={(next) => p.onPrice?.(id, next)}
            />
          </View>
        ) : (
          <Text style={kit.text}>{`${count} ${write(price)}`}</Text>
        )}
        <LineDiscount sum={discount} currency={currency} />
        <LastPrice of={customerPrice} />
        {below && (
          <Text style={[kit.muted, { color: colors.warning }]}>
            {t('mobile.field.order_price_below', { price: write(listed) })}
          </Text>
        )}
      </View>
      <Text style={kit.amount}>{write(qty * price - (discount ?? 0))}</Text>
    </View>
  );
});

const s = StyleSheet.create({
  line: { ...kit.card, borderRadius: 14, paddingHorizontal: 12, paddingVertical: 8 },
  text: { flex: 1, gap: 2 },
  price: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  input: { ...fonts.bodyBold, width: 96 },
});

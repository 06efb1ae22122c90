import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { dmy } from '@/ui/days';
import { ErrorLine } from '@/ui/errorLine';
import { decimal, joined, money, unbroken, uom } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { numberOf, roundMoney, roundQty } from '@/ui/numbers';
import { Stepper } from '@/ui/stepper';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { CustomerPrice } from '@/workspaces/customers/customerPrices';
import type { CarStockItem } from '../stock';
import { basePrice, heldQty, isBelowList, isChosen, linePrice } from './rules';

type Props = {
  item: CarStockItem;
  own?: CustomerPrice;
  qty: string;
  /** What was typed over the price. */
  typedPrice?: string;
  mayOverride: boolean;
  onQty: (id: string, text: string) => void;
  onPrice: (id: string, text: string) => void;
};

/** Goods in the car; chosen ones show their price. A keystroke in another row leaves this one as it is. */
export const VanRow = memo(function VanRow(props: Props) {
  const { item, own, qty, typedPrice, mayOverride, onQty, onPrice } = props;
  const { t } = useTranslation();
  const { product_id: id, name, code, unit } = item;
  const most = numberOf(item.qty);
  const chosen = isChosen(qty);
  const [typing, setTyping] = useState(false);
  const base = basePrice(item, own);
  const price = linePrice(base, typedPrice);
  const over = numberOf(qty) > most;
  return (
    <View style={[kit.card, s.row, chosen && s.chosen]}>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.strong}>{unbroken(name)}</Text>
          <Text style={kit.muted}>
            {unbroken(joined(code, t('mobile.field.van_in_car', { n: `${decimal(most)} ${uom(unit)}`.trim() })))}
          </Text>
        </View>
        {chosen || typing ? (
          <Stepper
            name={name}
            value={qty}
            onChange={(text) => onQty(id, text)}
            most={most}
            wrong={over || (chosen && roundQty(numberOf(qty)) === 0)}
            onStart={() => setTyping(true)}
            onEnd={() => {
              setTyping(false);
              onQty(id, heldQty(qty, most));
            }}
          />
        ) : (
          <Button
            label={t('mobile.prices.add')}
            icon="plus"
            look="soft"
            size="s"
            disabled={most <= 0}
            onPress={() => onQty(id, String(Math.min(1, most)))}
          />
        )}
      </View>
      {chosen && (
        <>
          {over && <ErrorLine text={t('mobile.field.van_max', { n: decimal(most) })} />}
          <View style={kit.row}>
            <Text style={[kit.muted, kit.fill]}>{t('so.unit_price')}</Text>
            {mayOverride ? (
              <View style={s.price}>
                <MoneyField
                  accessibilityLabel={`${name}: ${t('so.unit_price')}`}
                  value={typedPrice ?? decimal(base, 2)}
                  onChange={(text) => onPrice(id, text)}
                />
              </View>
            ) : (
              <Text style={kit.text}>{money(base)}</Text>
            )}
            <Text style={[kit.amount, s.total]}>{money(roundMoney(roundQty(numberOf(qty)) * price))}</Text>
          </View>
          {own && (
            <Text style={kit.muted}>
              {own.last_price === null
                ? t('mobile.prices.first')
                : t('mobile.prices.last', { price: money(own.last_price), date: dmy(own.last_date ?? '') })}
            </Text>
          )}
          {mayOverride && isBelowList(price, own) && (
            <Text style={[kit.muted, s.warning]}>{t('mobile.prices.below', { price: money(own?.price) })}</Text>
          )}
        </>
      )}
    </View>
  );
});

const s = StyleSheet.create({
  row: { gap: 8, paddingHorizontal: 14, paddingVertical: 10 },
  chosen: { borderColor: colors.primary },
  price: { width: 110 },
  total: { minWidth: 84, textAlign: 'right' },
  warning: { color: colors.warning },
});

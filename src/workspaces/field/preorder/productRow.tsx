import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { LocalProduct } from '@/core/catalog';
import { qty as qtyText, uom } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { Stepper } from '@/ui/stepper';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import type { CustomerPrice } from '@/workspaces/customers/customerPrices';
import { amountsOf } from '@/workspaces/sales/orderAmounts';
import { LastPrice } from '../pricedLine';

type Props = {
  product: LocalProduct;
  /** Undefined until the agent has taken the product up. */
  value: string | undefined;
  price: number;
  currency: string;
  left: number | null;
  customerPrice: CustomerPrice | undefined;
  onQty: (product: LocalProduct, text: string) => void;
};

/** A product that can be ordered; a keystroke in another row leaves this one as it is. */
export const ProductRow = memo(function ProductRow({
  product,
  value,
  price,
  currency,
  left,
  customerPrice,
  onQty,
}: Props) {
  const { t } = useTranslation();
  const { name_az: name, unit } = product;
  const none = left === 0;
  return (
    <View style={[kit.row, s.row, numberOf(value) > 0 && s.chosen]}>
      <View style={s.text}>
        <Text style={kit.title} numberOfLines={2}>
          {name}
        </Text>
        <Text style={kit.muted}>
          {`${amountsOf({ currency_code: currency })(price)}${unit ? ` / ${uom(unit)}` : ''}`}
          {left !== null && ' · '}
          {left !== null && (
            <Text style={{ color: left <= 0 ? colors.danger : TINT.green.fg }}>
              {t('mobile.field.in_stock', { n: qtyText(left) })}
            </Text>
          )}
        </Text>
        <LastPrice of={customerPrice} />
      </View>
      {value === undefined ? (
        <Tap
          name={`${name}: ${t('mobile.ui.more')}`}
          disabled={none}
          onPress={() => onQty(product, left !== null && left < 1 ? (left > 0 ? String(left) : '') : '1')}
          style={[s.add, none && s.off]}
        >
          <Icon name="plus" size={22} color={colors.primary} />
        </Tap>
      ) : (
        <View style={s.stepper}>
          <Stepper name={name} value={value} onChange={(text) => onQty(product, text)} most={left} placeholder="0" />
        </View>
      )}
    </View>
  );
});

const s = StyleSheet.create({
  row: {
    ...kit.card,
    flexWrap: 'wrap',
    rowGap: 0,
    borderRadius: 14,
    paddingLeft: 12,
    paddingRight: 6,
    paddingVertical: 8,
  },
  chosen: { borderColor: colors.primary, backgroundColor: TINT.purple.bg },
  text: { flexGrow: 1, flexShrink: 1, flexBasis: 120, gap: 2 }, // on a narrow phone the quantity goes below it
  stepper: { marginLeft: 'auto' },
  add: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: TINT.purple.bg,
  },
  off: { opacity: 0.4 },
});

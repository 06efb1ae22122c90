import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { LocalProduct } from '@/core/catalog';
import { qty as qtyText, uom } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { OrderableRow } from '@/ui/orderableRow';
import { Stepper } from '@/ui/stepper';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { CustomerPrice } from '@/workspaces/customers/customerPrices';
import { amountsOf } from '@/workspaces/sales/orderAmounts';
import { LastPrice, LineDiscount } from '../pricedLine';

type Props = {
  product: LocalProduct;
  /** Undefined until the agent has taken the product up. */
  value: string | undefined;
  price: number;
  discount: number | undefined;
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
  discount,
  currency,
  left,
  customerPrice,
  onQty,
}: Props) {
  const { t } = useTranslation();
  const { name_az: name, unit } = product;
  const chosen = numberOf(value) > 0;
  return (
    <OrderableRow
      name={name}
      chosen={chosen}
      add={{
        label: t('mobile.ui.more'),
        disabled: left === 0,
        onPress: () => onQty(product, left !== null && left < 1 ? (left > 0 ? String(left) : '') : '1'),
      }}
      quantity={
        value !== undefined && (
          <Stepper name={name} value={value} onChange={(text) => onQty(product, text)} most={left} placeholder="0" />
        )
      }
    >
      <Text style={kit.muted}>
        {`${amountsOf({ currency_code: currency })(price)}${unit ? ` / ${uom(unit)}` : ''}`}
        {left !== null && ' · '}
        {left !== null && (
          <Text style={{ color: left <= 0 ? colors.danger : TINT.green.fg }}>
            {t('mobile.field.in_stock', { n: qtyText(left) })}
          </Text>
        )}
      </Text>
      {chosen && <LineDiscount sum={discount} currency={currency} />}
      <LastPrice of={customerPrice} />
    </OrderableRow>
  );
});

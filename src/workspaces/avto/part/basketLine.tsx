import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { joined, money, serverQty } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { type PartsBasketLine, usePartsBasket } from '../partsBasket';

/** A part in the basket, with its quantity. */
export function BasketLine({ line: { part, qty }, first }: { line: PartsBasketLine; first: boolean }) {
  const { t } = useTranslation();
  const { setQty, remove } = usePartsBasket.getState();
  const { id, name, main_number, prices, available } = part;
  const isAll = qty >= numberOf(available);
  return (
    <View style={[kit.row, s.line, !first && kit.divided]}>
      <View style={kit.fill}>
        <Text style={kit.title} numberOfLines={2}>
          {name}
        </Text>
        <Text style={kit.muted}>
          {joined(main_number, money(prices.retail), `${t('partsA.stock')}: ${serverQty(available)}`)}
        </Text>
      </View>
      <View style={kit.row}>
        <Tap
          name={`${name}: ${qty > 1 ? t('mobile.ui.less') : t('common.delete')}`}
          onPress={() => (qty > 1 ? setQty(id, qty - 1) : remove(id))}
          style={s.button}
        >
          <Icon
            name={qty > 1 ? 'minus' : 'trash-can-outline'}
            size={22}
            color={qty > 1 ? colors.primary : colors.danger}
          />
        </Tap>
        <Text style={[kit.amount, s.qty]}>{qty}</Text>
        <Tap
          name={`${name}: ${t('mobile.ui.more')}`}
          disabled={isAll}
          onPress={() => setQty(id, qty + 1)}
          style={s.button}
        >
          <Icon name="plus" size={22} color={isAll ? colors.border : colors.primary} />
        </Tap>
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  line: { gap: 6, paddingVertical: 6 },
  button: { width: 44, height: 44, marginHorizontal: -6, alignItems: 'center', justifyContent: 'center' },
  qty: { minWidth: 22, textAlign: 'center' },
});

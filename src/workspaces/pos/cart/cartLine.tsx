import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { OneChip } from '@/ui/chipSet';
import { FitText } from '@/ui/fitText';
import { money } from '@/ui/format';
import { Icon, type IconName } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useCartStore } from '../cart';
import type { DiscountSpec, TotalsLine } from '../pricing';
import { discountLabel } from './discountSheet';

type Props = {
  line: TotalsLine;
  index: number;
  discount: DiscountSpec | null;
  /** Without them the user may not do this. */
  onDiscount?: Press;
  onGift?: Press;
};

const MOMENT = 400; // ms in which nobody sees that the rows have moved

/** Whether the row has just moved up, because one above it has gone: it is now under a thumb that means the next one. */
function useMovedUp(index: number): boolean {
  const [seen, setSeen] = useState(index);
  useEffect(() => {
    const timer = setTimeout(() => setSeen(index), MOMENT);
    return () => clearTimeout(timer);
  }, [index]);
  return index < seen;
}

export function CartLineRow({ line, index, discount, onDiscount, onGift }: Props) {
  const { t } = useTranslation();
  const addQty = useCartStore((s) => s.addQty);
  const { product, qty, gross, ownDiscount } = line;
  const movedUp = useMovedUp(index);
  return (
    <View style={s.line} pointerEvents={movedUp ? 'none' : 'auto'}>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.title} numberOfLines={2}>
            {product.name_az}
          </Text>
          <Text style={kit.muted}>{t('mobile.pos.each', { price: money(line.unitPrice) })}</Text>
        </View>
        <View style={s.amounts}>
          <FitText style={kit.amount}>{money(gross - ownDiscount)}</FitText>
          {ownDiscount > 0 && <Text style={s.struck}>{money(gross)}</Text>}
        </View>
      </View>
      <View style={[kit.row, s.tight]}>
        <View style={[kit.row, kit.fill, s.tags]}>
          {line.giftReasonId ? (
            <OneChip look="pill" on icon="gift-outline" label={t('mobile.pos2.gift.badge')} onPress={onGift ?? none} />
          ) : (
            <>
              {onDiscount && (
                <OneChip
                  look="pill"
                  on={discount !== null}
                  label={discount ? discountLabel(discount) : t('mobile.pos2.discount')}
                  onPress={onDiscount}
                />
              )}
              {onGift && <OneChip look="pill" label={t('mobile.pos2.gift.add')} onPress={onGift} />}
            </>
          )}
        </View>
        <Step icon="minus" name={`− ${product.name_az}`} onPress={() => addQty(product.id, -1)} />
        <Text style={s.qty}>{qty}</Text>
        <Step icon="plus" name={`+ ${product.name_az}`} onPress={() => addQty(product.id, 1)} />
      </View>
    </View>
  );
}

const none = () => {};

const Step = ({ icon, name, onPress }: { icon: IconName; name: string; onPress: Press }) => (
  <Tap name={name} onPress={onPress} style={s.step}>
    <Icon name={icon} size={22} color={colors.primary} />
  </Tap>
);

const s = StyleSheet.create({
  line: { ...kit.card, gap: 10, padding: 12 },
  amounts: { alignItems: 'flex-end', maxWidth: '42%' },
  struck: { ...kit.muted, textDecorationLine: 'line-through' },
  tight: { gap: 4 },
  tags: { flexWrap: 'wrap', gap: 6 },
  step: {
    width: 44,
    height: 44,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.headerPill,
  },
  qty: { ...fonts.bodyBold, fontSize: 18, minWidth: 26, textAlign: 'center', color: colors.text },
});

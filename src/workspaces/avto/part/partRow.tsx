import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { joined, money, serverQty } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT, type Tone } from '@/ui/theme';
import type { AvtoPartRow } from '../parts';
import { usePartsBasket } from '../partsBasket';

const KIND_TONE: Record<string, Tone> = { oem: 'blue', aftermarket: 'teal', used: 'orange' };
export const kindTone = (kind: string | null | undefined): Tone => KIND_TONE[kind ?? ''] ?? 'grey';

type Props = {
  part: AvtoPartRow;
  /** It can replace the one above it. */
  isAnalogue?: boolean;
  /** With a button that puts it into the basket, and how many lie there. */
  sells?: boolean;
};

/** A part in every list of parts; a press opens its card. */
export function PartRow({ part, isAnalogue, sells }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { name, part_brand, main_number, bin, part_kind, relation, prices } = part;
  const [free, all] = [numberOf(part.available), numberOf(part.on_hand_total)];
  const stock = `${t('partsA.stock')}: ${serverQty(free)}${all === free ? '' : ` / ${serverQty(all)}`}`;
  return (
    <View style={[kit.card, s.row, isAnalogue && s.analogue]}>
      <Tap onPress={() => router.navigate(`/avto/parts/${encodeURIComponent(part.id)}`)} style={s.texts}>
        <Text style={kit.title} numberOfLines={2}>
          {isAnalogue ? `↳ ${name}` : name}
        </Text>
        <Text style={kit.muted}>{joined(part_brand, main_number, bin && `${t('partsA.bin')} ${bin}`)}</Text>
        <View style={s.pills}>
          {part_kind && <Pill label={codeText('partsA.k_', part_kind)} tone={kindTone(part_kind)} />}
          {relation && <Pill label={codeText('partsA.rel_', relation)} tone="purple" />}
          <Text style={[kit.muted, { color: free > 0 ? TINT.green.fg : colors.danger }]}>{stock}</Text>
        </View>
      </Tap>
      <View style={s.right}>
        <Text style={kit.amount}>{money(prices.retail)}</Text>
        {sells && <AddButton part={part} disabled={free <= 0} />}
      </View>
    </View>
  );
}

function AddButton({ part, disabled }: { part: AvtoPartRow; disabled: boolean }) {
  const { t } = useTranslation();
  const qty = useInBasket(part.id);
  return (
    <Tap
      name={`${t('partsA.to_basket')}: ${part.name}`}
      disabled={disabled}
      onPress={() => usePartsBasket.getState().add(part)}
      style={[s.add, disabled && s.off]}
    >
      <Icon name="cart-plus" size={22} color={colors.primary} />
      {qty > 0 && <Text style={kit.link}>{qty}</Text>}
    </Tap>
  );
}

/** How many of a part lie in the basket. */
export const useInBasket = (id: string) =>
  usePartsBasket(({ lines }) => lines.find((line) => line.part.id === id)?.qty ?? 0);

const s = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 12 },
  analogue: { marginLeft: 18, backgroundColor: colors.well },
  texts: { flex: 1, gap: 2 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8, rowGap: 2 },
  right: { alignItems: 'flex-end', gap: 6 },
  add: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    minWidth: 48,
    minHeight: 44,
    paddingHorizontal: 8,
    borderRadius: 12,
    backgroundColor: colors.headerPill,
  },
  off: { opacity: 0.4 },
});

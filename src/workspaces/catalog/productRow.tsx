import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Product } from '@/core/catalog';
import { money, unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { categoryVisual } from './categoryVisual';
import type { StockStatus } from './stock';

const STOCK: Record<StockStatus, { fg: string; bg: string }> = {
  in: { fg: '#1F9D55', bg: '#E6F5EB' },
  low: { fg: '#E07B00', bg: '#FFF1DE' },
  out: { fg: '#DC2626', bg: '#FDECEC' },
};

function StockChip({ status }: { status: StockStatus }) {
  const { t } = useTranslation();
  const { fg, bg } = STOCK[status];
  return (
    <View style={[s.chip, { backgroundColor: bg }]}>
      {status === 'low' ? (
        <Icon name="alert-outline" size={13} color={fg} />
      ) : (
        <View style={[s.dot, { backgroundColor: fg }]} />
      )}
      <Text style={[s.chipText, { color: fg }]}>{t(`mobile.mgmt.stock_${status}`)}</Text>
    </View>
  );
}

type Props = {
  product: Product;
  category?: string;
  status?: StockStatus;
  /** Undefined outside picking. */
  picked?: boolean;
  onPress: () => void;
};

export function ProductRow({ product, category, status, picked, onPress }: Props) {
  return (
    <Tap onPress={onPress} role={picked === undefined ? 'button' : 'checkbox'} on={picked} style={s.row}>
      {picked !== undefined && (
        <Icon
          name={picked ? 'checkbox-marked' : 'checkbox-blank-outline'}
          size={24}
          color={picked ? colors.primary : colors.textMuted}
        />
      )}
      <View style={s.middle}>
        <Text style={kit.strong} numberOfLines={2}>
          {unbroken(product.name_az)}
        </Text>
        {!!product.barcode && (
          <Text style={kit.muted} numberOfLines={1}>
            {product.barcode}
          </Text>
        )}
        {(category || status) && (
          <View style={s.chips}>
            {category && (
              <View style={[s.chip, s.category]}>
                <Icon name={categoryVisual(category).icon} size={14} color={colors.primary} />
                <Text style={[s.chipText, s.shrink]} numberOfLines={1}>
                  {category}
                </Text>
              </View>
            )}
            {status && <StockChip status={status} />}
          </View>
        )}
      </View>
      <Text style={kit.amount}>{money(product.sale_price)}</Text>
      {picked === undefined && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { ...kit.card, ...kit.row, padding: 12 },
  middle: { flex: 1, gap: 3 },
  chips: { ...kit.wrap, gap: 6, marginTop: 3 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 8,
  },
  category: { maxWidth: 180, backgroundColor: colors.chip },
  chipText: { ...fonts.bodyMedium, fontSize: 12.5, color: colors.text },
  shrink: { flexShrink: 1 },
  dot: { width: 7, height: 7, borderRadius: 4 },
});

import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import type { LocalProduct } from '@/core/catalog';
import { money } from '@/ui/format';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { useCartStore } from '@/workspaces/pos/cart';
import { effectivePrice } from '@/workspaces/pos/pricing';
import { initialOf, useFavorites } from '@/workspaces/pos/quickItems';

export default function QuickItemsScreen() {
  const { t } = useTranslation();
  const products = useFavorites(500);
  return (
    <FlatList
      style={kit.page}
      contentContainerStyle={s.grid}
      columnWrapperStyle={s.row}
      numColumns={3}
      data={products ?? []}
      keyExtractor={(product) => product.id}
      renderItem={({ item }) => <Item product={item} />}
      ListEmptyComponent={products ? <Text style={[kit.muted, s.none]}>{t('mobile.pos.no_quick_items')}</Text> : null}
    />
  );
}

function Item({ product }: { product: LocalProduct }) {
  const qty = useCartStore((s) => s.lines.find((line) => line.product.id === product.id)?.qty ?? 0);
  const add = useCartStore((s) => s.addProduct);
  return (
    <Tap onPress={() => add(product)} style={s.card}>
      <View style={s.letter}>
        <Text style={s.initial}>{initialOf(product.name_az)}</Text>
      </View>
      {qty > 0 && (
        <View style={s.badge}>
          <Text style={s.count}>{qty}</Text>
        </View>
      )}
      <Text style={s.name} numberOfLines={2}>
        {product.name_az}
      </Text>
      <Text style={kit.amount}>{money(effectivePrice(product))}</Text>
    </Tap>
  );
}

const s = StyleSheet.create({
  grid: { padding: 16, gap: 10 },
  row: { gap: 10 },
  none: { textAlign: 'center', paddingTop: 40 },
  card: {
    ...kit.card,
    flex: 1,
    maxWidth: '31.8%',
    alignItems: 'center',
    gap: 6,
    paddingVertical: 12,
    paddingHorizontal: 6,
  },
  letter: {
    width: 46,
    height: 46,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: TINT.purple.bg,
  },
  initial: { ...fonts.bodyBold, fontSize: 21, color: colors.primary },
  badge: {
    position: 'absolute',
    top: 6,
    right: 6,
    minWidth: 26,
    height: 26,
    borderRadius: 13,
    paddingHorizontal: 6,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primary,
  },
  count: { ...fonts.bodyBold, fontSize: 14, color: colors.primaryText },
  name: { ...fonts.bodyMedium, fontSize: 13, lineHeight: 17, minHeight: 34, textAlign: 'center', color: colors.text },
});

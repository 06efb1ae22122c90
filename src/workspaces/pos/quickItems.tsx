import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { type LocalProduct, listFavorites } from '@/core/catalog';
import { useSyncStore } from '@/core/syncStore';
import { useUiHidden } from '@/core/uiLayout';
import { money, upper } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT, type Tone } from '@/ui/theme';
import { effectivePrice } from './pricing';

const TONES: Tone[] = ['blue', 'green', 'orange', 'pink', 'purple', 'teal'];

/** The same product always has the same colour. */
export function tintFor(id: string): Tone {
  let hash = 0;
  for (let i = 0; i < id.length; i++) hash = (Math.imul(hash, 31) + id.charCodeAt(i)) >>> 0;
  return TONES[hash % TONES.length];
}

export const initialOf = (name: string) => upper([...name.trim()].slice(0, 1).join(''));

/** The phone's favourite products by name; null until they are read. */
export function useFavorites(limit: number) {
  const [products, setProducts] = useState<LocalProduct[] | null>(null);
  const filled = useSyncStore((s) => s.productCount > 0); // on a new phone the catalogue arrives a moment later
  // biome-ignore lint/correctness/useExhaustiveDependencies: read again once there is a catalogue
  useEffect(() => {
    let over = false;
    listFavorites(limit).then(
      (found) => !over && setProducts(found),
      () => {},
    );
    return () => {
      over = true;
    };
  }, [limit, filled]);
  return products;
}

type Props = { onPick: (product: LocalProduct) => void; limit?: number };

/** What is sold all the time, one tap away. */
export function QuickItems({ onPick, limit = 12 }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const isHidden = useUiHidden('pos');
  const products = useFavorites(limit);
  if (isHidden('section.favorites') || !products?.length) return null;
  return (
    <View style={s.section}>
      <View style={s.head}>
        <Text style={[kit.heading, kit.fill]} accessibilityRole="header">
          {t('mobile.pos.quick_items')}
        </Text>
        <Tap onPress={() => router.navigate('/pos/quick-items')} style={kit.row}>
          <Text style={kit.link}>{t('mobile.pos.view_all')}</Text>
          <Icon name="chevron-right" size={20} color={colors.primary} />
        </Tap>
      </View>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={s.line}
      >
        {products.map((product) => {
          const { fg, bg } = TINT[tintFor(product.id)];
          return (
            <Tap key={product.id} onPress={() => onPick(product)} style={s.card}>
              <View style={[s.letter, { backgroundColor: bg }]}>
                <Text style={[fonts.bodyBold, { fontSize: 20, color: fg }]}>{initialOf(product.name_az)}</Text>
              </View>
              <Text style={s.name} numberOfLines={2}>
                {product.name_az}
              </Text>
              <Text style={s.price}>{money(effectivePrice(product))}</Text>
            </Tap>
          );
        })}
      </ScrollView>
    </View>
  );
}

const s = StyleSheet.create({
  section: { gap: 8 },
  head: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  line: { gap: 10, paddingHorizontal: 16 },
  card: { ...kit.card, width: 116, padding: 10, gap: 6 },
  letter: { width: 42, height: 42, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  name: { ...fonts.bodyMedium, fontSize: 13.5, lineHeight: 17, minHeight: 34, color: colors.text },
  price: { ...kit.amount, fontSize: 15 },
});

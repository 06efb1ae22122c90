import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useCartStore } from '../cart';
import { useHeldSales } from '../heldSales';
import { QuickItems } from '../quickItems';

export function EmptyCart() {
  const { t } = useTranslation();
  const router = useRouter();
  const count = useHeldSales((s) => s.list.length);
  const addProduct = useCartStore((s) => s.addProduct);
  const home = () => (router.canGoBack() ? router.back() : router.replace('/pos'));
  return (
    <ScrollView style={kit.page} contentContainerStyle={s.page}>
      <View style={s.body}>
        <View style={s.picture}>
          <Icon name="cart-outline" size={54} color={colors.primary} />
        </View>
        <Text style={kit.heading} accessibilityRole="header">
          {t('mobile.pos.cart_empty_title')}
        </Text>
        <Text style={[kit.muted, s.centred]}>{t('mobile.pos.cart_empty_body')}</Text>
        <Button size="l" icon="barcode-scan" style={s.wide} label={t('mobile.pos.scan_barcode')} onPress={home} />
        <Button
          size="l"
          look="soft"
          icon="magnify"
          style={s.wide}
          label={t('mobile.pos.search_products')}
          onPress={() => router.dismissTo({ pathname: '/pos', params: { search: '1' } })}
        />
        {count > 0 && (
          <Button
            size="l"
            look="soft"
            icon="pause-circle-outline"
            style={s.wide}
            label={t('mobile.pos2.held.recall_n', { count })}
            onPress={() => router.navigate('/pos/held')}
          />
        )}
      </View>
      <QuickItems onPick={addProduct} />
    </ScrollView>
  );
}

const s = StyleSheet.create({
  page: { gap: 28, paddingVertical: 24 },
  body: { alignItems: 'center', gap: 10, paddingHorizontal: 24 },
  picture: {
    width: 104,
    height: 104,
    borderRadius: 52,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.headerPill,
  },
  centred: { textAlign: 'center', marginBottom: 6 },
  wide: { alignSelf: 'stretch' },
});

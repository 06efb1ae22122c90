import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

const OWN_HEADER = ['vendors', 'orders', 'returns', 'payables', 'supplier-payments'];

export default function PurchasingLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.purchasing_group') }} />
      <Stack.Screen name="quick-buy" options={{ title: t('mobile.misc4.qb.title') }} />
      <Stack.Screen name="new-order" options={{ title: t('mobile.purchasing.new_title') }} />
      <Stack.Screen name="goods-received" options={{ title: t('mobile.pur2.hub.goods_received') }} />
      {OWN_HEADER.map((name) => (
        <Stack.Screen key={name} name={name} options={{ headerShown: false }} />
      ))}
    </Stack>
  );
}

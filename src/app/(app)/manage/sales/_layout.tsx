import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function SalesLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.sales_group') }} />
      <Stack.Screen name="history" options={{ title: t('nav.sales_history') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.sales2.sale') }} />
      <Stack.Screen name="orders/index" options={{ title: t('nav.sales_orders') }} />
      <Stack.Screen name="orders/new" options={{ title: t('mobile.sales2.new_order') }} />
      <Stack.Screen name="orders/[id]" options={{ title: t('mobile.sales2.order') }} />
      <Stack.Screen name="returns/new" options={{ title: t('retl.nav') }} />
      <Stack.Screen name="credit-notes/index" options={{ title: t('mobile.sales2.credit_notes') }} />
      <Stack.Screen name="credit-notes/[id]" options={{ title: t('mobile.sales2.credit_note') }} />
      <Stack.Screen name="promotions" options={{ headerShown: false }} />
      <Stack.Screen name="channels" options={{ headerShown: false }} />
      <Stack.Screen name="eqf-export" options={{ title: t('mobile.sales2.eqfb.hub_title') }} />
    </Stack>
  );
}

import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function PurchaseOrdersLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.purchase_orders') }} />
      <Stack.Screen name="[id]/index" options={{ title: t('mobile.purchasing.po_detail') }} />
      <Stack.Screen name="[id]/edit" options={{ title: t('mobile.pur2.po.edit_title') }} />
      <Stack.Screen name="[id]/pay" options={{ title: t('mobile.pur2.pay.title') }} />
      <Stack.Screen name="[id]/events" options={{ title: t('mobile.pur2.po.history') }} />
      <Stack.Screen name="[id]/receive" options={{ title: t('mobile.pur2.rcv.title') }} />
      <Stack.Screen name="[id]/extra-costs" options={{ title: t('mobile.pur2.po.extra_costs') }} />
    </Stack>
  );
}

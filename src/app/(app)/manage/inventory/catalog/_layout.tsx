import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function CatalogLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.catalog') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.products.new_title') }} />
      <Stack.Screen name="scan" options={{ title: t('mobile.inventory.scan') }} />
      <Stack.Screen name="quick-entry" options={{ title: t('mobile.inv2.qe.title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.products.edit_title') }} />
      <Stack.Screen name="cost/[id]" options={{ title: t('landed.tab_cost') }} />
      <Stack.Screen name="movements/[id]" options={{ title: t('mobile.arch3.tl.title') }} />
      <Stack.Screen name="archive/[id]" options={{ title: t('mobile.arch3.product_title') }} />
    </Stack>
  );
}

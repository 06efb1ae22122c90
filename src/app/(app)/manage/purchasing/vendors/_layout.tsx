import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function VendorsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.vendors') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.vendors_form.new_title') }} />
      <Stack.Screen name="[id]/index" options={{ title: t('mobile.pur2.vendor.title') }} />
      <Stack.Screen name="[id]/edit" options={{ title: t('mobile.vendors_form.edit_title') }} />
    </Stack>
  );
}

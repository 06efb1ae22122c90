import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function SupplierPaymentsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.pur2.sp.title') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.pur2.sp.new_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.pur2.sp.title') }} />
      <Stack.Screen name="cancel/[id]" options={{ title: t('apc.cancel_title_short') }} />
      <Stack.Screen name="edit/[id]" options={{ title: t('apc.edit_title_short') }} />
    </Stack>
  );
}

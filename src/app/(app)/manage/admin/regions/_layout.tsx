import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function RegionsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.admin_lists.regions') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.admin_lists.new_region') }} />
      <Stack.Screen name="[name]" options={{ title: t('mobile.admin_lists.regions') }} />
    </Stack>
  );
}

import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function CountLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.inventory.count') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.inventory.count_new') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.inventory.counting') }} />
    </Stack>
  );
}

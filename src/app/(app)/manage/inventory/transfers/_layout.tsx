import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function TransfersLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.inventory.transfers') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.inv2.tr.new') }} />
      <Stack.Screen name="edit" options={{ title: t('mobile.inv2.tr.edit') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.inventory.transfers') }} />
    </Stack>
  );
}

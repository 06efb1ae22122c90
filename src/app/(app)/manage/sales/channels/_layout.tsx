import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function ChannelsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.sales_channels') }} />
      <Stack.Screen name="new" options={{ title: t('sales_channels.add') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.sales2.channels.edit_title') }} />
    </Stack>
  );
}

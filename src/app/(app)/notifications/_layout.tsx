import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function NotificationsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.oc.notif_title') }} />
      <Stack.Screen name="settings" options={{ title: t('mobile.oc.n_settings') }} />
    </Stack>
  );
}

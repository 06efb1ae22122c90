import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function ManagerLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mgrdash.title') }} />
      <Stack.Screen name="[kind]" options={{ title: '' }} />
      <Stack.Screen name="approvals" options={{ title: t('mobile.mgr.tab_approvals') }} />
      <Stack.Screen name="map" options={{ title: t('custmap.title') }} />
      <Stack.Screen name="approval/[type]/[id]" options={{ title: '' }} />
      <Stack.Screen name="approval/settlements" options={{ title: t('cons.sa.title') }} />
    </Stack>
  );
}

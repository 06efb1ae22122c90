import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function OrderControlLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.oc.title') }} />
      <Stack.Screen name="[id]/index" options={{ title: '' }} />
      <Stack.Screen name="[id]/snooze" options={{ title: t('mobile.oc.snooze') }} />
      <Stack.Screen name="[id]/assign" options={{ title: t('mobile.oc.assign') }} />
      <Stack.Screen name="[id]/more" options={{ title: t('mobile.oc.more') }} />
      <Stack.Screen name="[id]/interval" options={{ title: t('custreorder.dlg_title') }} />
    </Stack>
  );
}

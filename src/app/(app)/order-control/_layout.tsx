import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function OrderControlLayout() {
  const { t } = useTranslation();
  const headerBackTitle = t('mobile.common.back'); // the customer's name would leave the title no room
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.oc.title') }} />
      <Stack.Screen name="[id]/index" options={{ title: '' }} />
      <Stack.Screen name="[id]/snooze" options={{ title: t('mobile.oc.snooze'), headerBackTitle }} />
      <Stack.Screen name="[id]/assign" options={{ title: t('mobile.oc.assign'), headerBackTitle }} />
      <Stack.Screen name="[id]/more" options={{ title: t('mobile.oc.more'), headerBackTitle }} />
      <Stack.Screen name="[id]/interval" options={{ title: t('custreorder.dlg_title') }} />
    </Stack>
  );
}

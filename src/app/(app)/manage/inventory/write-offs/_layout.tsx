import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function WriteoffsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.inv2.wo.title') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.inv2.wo.new') }} />
      <Stack.Screen name="report" options={{ title: t('mobile.inv2.wor.title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.inv2.wo.doc_title') }} />
    </Stack>
  );
}

import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function ReturnsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.pur2.ret.title') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.pur2.ret.new_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.pur2.ret.detail_title') }} />
    </Stack>
  );
}

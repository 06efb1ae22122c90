import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function PayablesLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.purchasing.payables_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.pur2.payable.title') }} />
    </Stack>
  );
}

import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function RegistersLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.admin_lists.registers') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.admin_lists.new_register') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.admin_lists.registers') }} />
    </Stack>
  );
}

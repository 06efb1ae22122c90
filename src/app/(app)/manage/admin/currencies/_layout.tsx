import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function CurrenciesLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.currencies') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.currencies_form.new_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.currencies_form.edit_title') }} />
    </Stack>
  );
}

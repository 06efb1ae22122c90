import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function UnitsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.uoms') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.units_form.new_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.units_form.edit_title') }} />
    </Stack>
  );
}

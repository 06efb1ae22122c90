import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function BrandsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.inv2.brands.title') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.inv2.brands.new_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.inv2.brands.edit_title') }} />
    </Stack>
  );
}

import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { stackScreenOptions } from '@/ui/header';

export default function FieldLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={stackScreenOptions}>
      <Stack.Screen name="[id]" options={{ title: t('mobile.field.customer') }} />
      <Stack.Screen name="prices" options={{ title: t('mobile.prices.title') }} />
    </Stack>
  );
}

import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { stackScreenOptions } from '@/ui/header';

export default function CourierLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={stackScreenOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.courier.title') }} />
      <Stack.Screen name="order/[id]" options={{ title: '' }} />
      <Stack.Screen name="on-hand" options={{ title: t('mobile.courier.on_hand') }} />
      <Stack.Screen name="summary" options={{ title: t('mobile.courier.summary') }} />
    </Stack>
  );
}

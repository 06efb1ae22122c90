import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function DistributionLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="deliver" options={{ title: t('mobile.field.confirm_delivery') }} />
      <Stack.Screen name="settle" options={{ title: t('mobile.dist.settlement') }} />
      <Stack.Screen name="sign" options={{ title: t('mobile.dist.sign_title') }} />
    </Stack>
  );
}

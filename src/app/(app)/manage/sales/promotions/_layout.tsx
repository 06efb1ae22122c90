import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function PromotionsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.promotions') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.sales2.promo.new_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.sales2.promo.edit_title') }} />
      <Stack.Screen name="report" options={{ title: t('nav.promo_report') }} />
    </Stack>
  );
}

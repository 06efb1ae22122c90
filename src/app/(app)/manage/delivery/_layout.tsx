import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { courierKey, useFeaturesStore } from '@/core/features';
import { textOf } from '@/i18n/i18n';
import { manageStackOptions } from '@/ui/header';

export default function DeliveryLayout() {
  const { t } = useTranslation();
  const label = useFeaturesStore((s) => s.courierLabel);
  const headerBackTitle = t('mobile.common.back'); // the name of the page below would leave the courier's no room
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.deliv2.title') }} />
      <Stack.Screen name="dispatch" options={{ title: t('delivery.dispatcher_title') }} />
      <Stack.Screen name="order/new" options={{ title: t('delivery.new_order') }} />
      <Stack.Screen name="order/edit/[id]" options={{ title: t('delivery.edit_order') }} />
      <Stack.Screen name="order/[id]" options={{ title: t('delivery.order') }} />
      <Stack.Screen name="plan/index" options={{ title: t('mobile.deliv2.route.title') }} />
      <Stack.Screen name="plan/report" options={{ title: t('mobile.deliv2.route.report_title') }} />
      <Stack.Screen name="plan/settings" options={{ title: t('mobile.deliv2.route.settings_title') }} />
      <Stack.Screen name="wholesale" options={{ title: t('delivery.wholesale_title') }} />
      <Stack.Screen name="settings" options={{ title: t('delivery.markup_title') }} />
      <Stack.Screen name="live" options={{ title: textOf(courierKey('mobile.delivery.live', label)) }} />
      <Stack.Screen name="courier/[id]" options={{ title: '', headerBackTitle }} />
      <Stack.Screen name="cash/[id]" options={{ title: t('mobile.deliv2.cash_title'), headerBackTitle }} />
      <Stack.Screen name="courier-report" options={{ title: t('delivery.courier_report_title') }} />
      <Stack.Screen name="dashboard" options={{ title: t('delivery.dashboard_title') }} />
    </Stack>
  );
}

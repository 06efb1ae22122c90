import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function DistributionLayout() {
  const { t } = useTranslation();
  const headerBackTitle = t('mobile.common.back'); // the name of the page below would leave the title no room
  const pay = { title: t('mobile.exppay2.title'), headerBackTitle };
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.dist.title') }} />
      <Stack.Screen name="stores" options={{ title: t('mobile.dist.stores') }} />
      <Stack.Screen name="new-store" options={{ title: t('cons.stores.new') }} />
      <Stack.Screen name="store/[id]" options={{ title: t('cons.store.title') }} />
      <Stack.Screen name="place" options={{ title: t('mobile.dist4.form.title') }} />
      <Stack.Screen name="move" options={{ title: t('mobile.dist.move_title') }} />
      <Stack.Screen name="settlements" options={{ title: t('cons.settle.title') }} />
      <Stack.Screen name="settle" options={{ title: t('mobile.dist.settlement') }} />
      <Stack.Screen name="sign" options={{ title: t('mobile.dist.sign_title') }} />
      <Stack.Screen name="deliver" options={{ title: t('mobile.field.confirm_delivery') }} />
      <Stack.Screen name="report" options={{ title: t('cons.report.title') }} />
      <Stack.Screen name="settings" options={{ title: t('mobile.dist2.title') }} />
      <Stack.Screen name="exp-pay/index" options={{ title: pay.title }} />
      <Stack.Screen name="exp-pay/plan" options={pay} />
      <Stack.Screen name="exp-pay/[userId]" options={pay} />
      <Stack.Screen name="exp-pay/line" options={pay} />
      <Stack.Screen name="panel" options={{ title: t('mobile.dist4.panel.title') }} />
      <Stack.Screen name="return-requests" options={{ title: t('cons.rr.title') }} />
      <Stack.Screen name="opening" options={{ title: t('mobile.dist4.open.title_short') }} />
      <Stack.Screen name="opening-corrections/index" options={{ title: t('mobile.dist4.dad.title') }} />
      <Stack.Screen
        name="opening-corrections/[id]"
        options={{ title: t('mobile.dist4.dad.doc_title'), headerBackTitle }}
      />
    </Stack>
  );
}

import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { stackScreenOptions } from '@/ui/header';

/** The till's home lies below every other screen, also below one that another workspace opens. */
export const unstable_settings = { initialRouteName: 'index' };

export default function PosLayout() {
  const { t } = useTranslation();
  const titles = {
    index: t('mobile.pos.title'),
    cart: t('mobile.pos.cart_title'),
    checkout: t('mobile.pos.checkout_title'),
    customer: t('mobile.pos2.customer_title'),
    'quick-items': t('mobile.pos.quick_items'),
    cash: t('mobile.pos2.cash.title'),
    held: t('mobile.pos2.held.title'),
    returns: t('mobile.pos2.returns.title'),
    'return/[id]': t('mobile.pos2.returns.form_title'),
    'shifts/index': t('mobile.pos2.shifts.title'),
    'shifts/[id]': t('mobile.pos2.shifts.detail_title'),
  };
  return (
    <Stack screenOptions={stackScreenOptions}>
      {Object.entries(titles).map(([name, title]) => (
        <Stack.Screen key={name} name={name} options={{ title }} />
      ))}
      <Stack.Screen
        name="done"
        options={{ title: t('mobile.pos2.done_title'), gestureEnabled: false, headerBackVisible: false }}
      />
      <Stack.Screen name="close-shift" options={{ title: t('mobile.pos.close_shift'), headerRight: () => null }} />
    </Stack>
  );
}

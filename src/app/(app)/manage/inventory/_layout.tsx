import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

const OWN_HEADER = [
  'catalog',
  'count',
  'transfers',
  'write-offs',
  'categories',
  'brands',
  'locations',
  'scales',
  'costing',
  'labels',
];

export default function InventoryLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.inventory.title') }} />
      <Stack.Screen name="stock" options={{ title: t('mobile.inventory.stock') }} />
      <Stack.Screen name="movements" options={{ title: t('mobile.inventory.movements') }} />
      <Stack.Screen name="reorder" options={{ title: t('mobile.inventory.reorder') }} />
      <Stack.Screen name="adjust" options={{ title: t('mobile.inv2.adjust.title') }} />
      <Stack.Screen name="expiry" options={{ title: t('mobile.inv2.exp.title') }} />
      <Stack.Screen name="product/[id]" options={{ title: t('mobile.inv2.sd.title') }} />
      {OWN_HEADER.map((name) => (
        <Stack.Screen key={name} name={name} options={{ headerShown: false }} />
      ))}
    </Stack>
  );
}

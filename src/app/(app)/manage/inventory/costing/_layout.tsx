import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function CostingLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.inv2.cost.title') }} />
      <Stack.Screen name="settings" options={{ title: t('mobile.inv2.cost.settings.title') }} />
      <Stack.Screen name="changes/index" options={{ title: t('mobile.inv2.cost.md.list_title') }} />
      <Stack.Screen name="changes/new" options={{ title: t('mobile.inv2.cost.md.new_title') }} />
      <Stack.Screen name="changes/[id]" options={{ title: t('mobile.inv2.cost.md.title') }} />
      <Stack.Screen name="standard/index" options={{ title: t('mobile.inv2.cost.sq.list_title') }} />
      <Stack.Screen name="standard/new" options={{ title: t('mobile.inv2.cost.sq.new_title') }} />
      <Stack.Screen name="standard/[id]" options={{ title: t('mobile.inv2.cost.sq.title') }} />
      <Stack.Screen name="valuation" options={{ title: t('mobile.inv2.cost.rep.valuation') }} />
    </Stack>
  );
}

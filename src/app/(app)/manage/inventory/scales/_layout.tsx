import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function ScalesLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.inv2.sc.hub_title') }} />
      <Stack.Screen name="list" options={{ title: t('mobile.inv2.sc.scales') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.inv2.sc.new_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.inv2.sc.scale') }} />
      <Stack.Screen name="groups/index" options={{ title: t('mobile.inv2.sc.groups') }} />
      <Stack.Screen name="groups/new" options={{ title: t('mobile.inv2.sc.group_new_title') }} />
      <Stack.Screen name="groups/[id]" options={{ title: t('mobile.inv2.sc.group_edit_title') }} />
      <Stack.Screen name="sync-history" options={{ title: t('mobile.inv2.sc.history') }} />
      <Stack.Screen name="plu" options={{ title: t('mobile.inv2.sc.plu') }} />
      <Stack.Screen name="plu-edit" options={{ title: t('mobile.inv2.sc.plu_edit_title') }} />
    </Stack>
  );
}

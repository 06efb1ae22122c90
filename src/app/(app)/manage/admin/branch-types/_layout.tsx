import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function BranchTypesLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.admin_lists.branch_types') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.admin_lists.new_branch_type') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.admin_lists.branch_types') }} />
    </Stack>
  );
}

import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function UsersLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.users') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.users_form.new_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.users_form.edit_title') }} />
      <Stack.Screen name="overrides/[id]" options={{ title: t('mobile.admin_extra.ov_title') }} />
    </Stack>
  );
}

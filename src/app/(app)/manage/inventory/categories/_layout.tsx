import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function CategoriesLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('nav.categories') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.categories_form.new_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.categories_form.edit_title') }} />
    </Stack>
  );
}

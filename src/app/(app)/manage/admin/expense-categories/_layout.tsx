import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function ExpenseCategoriesLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.expense_cat.title') }} />
      <Stack.Screen name="new" options={{ title: t('mobile.expense_cat.new_title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.expense_cat.edit_title') }} />
    </Stack>
  );
}

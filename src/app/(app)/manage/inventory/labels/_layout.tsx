import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function LabelsLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('mobile.inv2.lbl.title') }} />
      <Stack.Screen name="[id]" options={{ title: t('mobile.inv2.lbl.edit_title') }} />
    </Stack>
  );
}

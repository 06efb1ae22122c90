import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

export default function ArchiveLayout() {
  const { t } = useTranslation();
  return (
    <Stack screenOptions={manageStackOptions}>
      <Stack.Screen name="index" options={{ title: t('archive.title') }} />
      <Stack.Screen name="[id]" options={{ title: t('archive.doc_title') }} />
      <Stack.Screen name="import" options={{ title: t('mobile.arch3.import_title') }} />
      <Stack.Screen name="report" options={{ title: t('mobile.arch3.report_screen') }} />
      <Stack.Screen name="supplier/[id]" options={{ title: t('mobile.arch3.supplier_title') }} />
      <Stack.Screen name="deposit/[id]" options={{ title: t('mobile.arch3.tl.deposit_title') }} />
    </Stack>
  );
}

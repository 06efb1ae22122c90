import { useTranslation } from 'react-i18next';
import { useShared } from '@/ui/sharedAnswer';
import { FileButton } from './fileButton';
import { officialFormPath, officialForms } from './forms';

/** Shares the state's declaration form with the figures of a period; nothing where the server has no such form. */
export function OfficialFormButton({ form, period }: { form: string; period: string }) {
  const { t } = useTranslation();
  const { data } = useShared(officialForms);
  if (!data?.some((one) => one.form === form)) return null;
  return (
    <FileButton
      path={officialFormPath(form, period)}
      name={`${form}_${period}.xlsx`}
      tone="blue"
      icon="file-document-outline"
      label={`${t('mobile.acc3.taxforms.button')} · ${form}`}
    />
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { shareDownload } from '@/core/files';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { useShared } from '@/ui/sharedAnswer';
import { taxErr } from './errors';
import { officialFormPath, officialForms } from './forms';

/** Shares the state's declaration form with the figures of a period; nothing where the server has no such form. */
export function OfficialFormButton({ form, period }: { form: string; period: string }) {
  const { t } = useTranslation();
  const { data } = useShared(officialForms);
  const [busy, setBusy] = useState(false);
  if (!data?.some((one) => one.form === form)) return null;
  const share = async () => {
    setBusy(true);
    await shareDownload(officialFormPath(form, period), `${form}_${period}.xlsx`).catch((e) =>
      tell(t('mobile.acc3.ui.error'), taxErr(e)),
    );
    setBusy(false);
  };
  return (
    <Button
      size="s"
      look="soft"
      tone="blue"
      icon="file-document-outline"
      label={`${t('mobile.acc3.taxforms.button')} · ${form}`}
      busy={busy}
      onPress={share}
    />
  );
}

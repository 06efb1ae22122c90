import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { shareExcel } from '@/core/files';
import { tell } from '@/ui/dialog';
import { HeaderSquare } from '@/ui/header';
import { creditLoadErr } from './kit';

/** Shares the list on the screen as a workbook. */
export function ExcelSquare({ path, name }: { path: string; name: string }) {
  const { t } = useTranslation();
  const [busy, setBusy] = useState(false);
  const share = async () => {
    setBusy(true);
    await shareExcel(path, name).catch((e) => tell(t('mobile.kredit4.export_failed'), creditLoadErr(e)));
    setBusy(false);
  };
  return (
    <HeaderSquare
      icon={busy ? 'progress-download' : 'microsoft-excel'}
      label={t('mobile.kredit4.excel')}
      onPress={share}
    />
  );
}

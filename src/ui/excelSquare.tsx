import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { shareExcel } from '@/core/files';
import { tell } from './dialog';
import { errorText as anyErrorText } from './errors';
import { HeaderSquare } from './header';

type Props = {
  path: string;
  /** Of the file, without its ending. */
  name: string;
  errorText?: (e: unknown) => string;
};

/** Shares the list on the screen as a workbook. */
export function ExcelSquare({ path, name, errorText = anyErrorText }: Props) {
  const { t } = useTranslation();
  const [busy, setBusy] = useState(false);
  const share = async () => {
    setBusy(true);
    await shareExcel(path, name).catch((e) => tell(t('mobile.kredit4.export_failed'), errorText(e)));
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

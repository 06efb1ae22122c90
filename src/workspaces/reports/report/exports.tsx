import { useTranslation } from 'react-i18next';
import { tell } from '@/ui/dialog';
import { anyError } from '@/ui/errors';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { useAction } from '@/ui/useAction';

const FORMATS = {
  excel: { icon: 'microsoft-excel', label: 'Excel' },
  pdf: { icon: 'file-pdf-box', label: 'PDF' },
} as const;

type Props = Partial<Record<keyof typeof FORMATS, () => Promise<unknown>>>;

/** For the header of a report: hands over its files, one at a time. */
export function Exports(files: Props) {
  const { t } = useTranslation();
  const { busy, run } = useAction();
  const share = (format: keyof Props) =>
    run(format, async () => files[format]?.().catch((e) => tell(t('mobile.rep3.export_failed'), anyError(e))));
  return (
    <HeaderActions>
      {(['excel', 'pdf'] as const).map((format) => {
        const { icon, label } = FORMATS[format];
        return (
          files[format] && (
            <HeaderSquare
              key={format}
              icon={busy === format ? 'progress-download' : icon}
              label={label}
              disabled={busy !== null && busy !== format}
              onPress={() => share(format)}
            />
          )
        );
      })}
    </HeaderActions>
  );
}

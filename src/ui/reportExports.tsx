import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { PDF, shareDownload, XLSX } from '@/core/files';
import { Button } from './button';
import { tell } from './dialog';
import { errorIn } from './errors';
import { kit } from './styles';

const FORMATS = {
  xlsx: { label: 'Excel', icon: 'microsoft-excel', tone: 'green', mimeType: XLSX },
  pdf: { label: 'PDF', icon: 'file-pdf-box', tone: 'red', mimeType: PDF },
} as const;
type Format = keyof typeof FORMATS;
const whyNot = errorIn('mobile.fin2.err');

export const withFormat = (path: string, format: Format) => `${path}${path.includes('?') ? '&' : '?'}format=${format}`;

/** Shares a report as a workbook or on paper. `name`: of the file, without its ending. */
export function ReportExports({ path, name }: { path: string; name: string }) {
  const { t } = useTranslation();
  const [busy, setBusy] = useState<Format | null>(null);
  const share = async (format: Format) => {
    setBusy(format);
    await shareDownload(withFormat(path, format), `${name}.${format}`, FORMATS[format].mimeType).catch((e) =>
      tell(t('mobile.acc3.ui.error'), whyNot(e)),
    );
    setBusy(null);
  };
  return (
    <View style={kit.wrap}>
      {(['xlsx', 'pdf'] as const).map((format) => {
        const { label, icon, tone } = FORMATS[format];
        return (
          <Button
            key={format}
            size="s"
            look="soft"
            label={label}
            icon={icon}
            tone={tone}
            busy={busy === format}
            disabled={busy !== null}
            onPress={() => share(format)}
          />
        );
      })}
    </View>
  );
}

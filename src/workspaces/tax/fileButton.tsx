import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { shareDownload } from '@/core/files';
import { ShareButton } from '@/ui/serverFiles';
import { taxErr } from './errors';

type Props = Omit<ComponentProps<typeof ShareButton>, 'share' | 'failed' | 'errorText'> & {
  path: string;
  /** Of the file, with its ending. */
  name: string;
  mimeType?: string;
};

/** Shares a file of the tax office's. */
export function FileButton({ path, name, mimeType, ...button }: Props) {
  const { t } = useTranslation();
  return (
    <ShareButton
      size="s"
      look="soft"
      {...button}
      share={() => shareDownload(path, name, mimeType)}
      failed={t('mobile.acc3.ui.error')}
      errorText={taxErr}
    />
  );
}

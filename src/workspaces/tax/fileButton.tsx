import { type ComponentProps, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { shareDownload } from '@/core/files';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { taxErr } from './errors';

type Props = Omit<ComponentProps<typeof Button>, 'onPress' | 'busy'> & {
  path: string;
  /** Of the file, with its ending. */
  name: string;
  mimeType?: string;
};

/** Shares a file of the server. */
export function FileButton({ path, name, mimeType, ...button }: Props) {
  const { t } = useTranslation();
  const [busy, setBusy] = useState(false);
  const share = async () => {
    setBusy(true);
    await shareDownload(path, name, mimeType).catch((e) => tell(t('mobile.acc3.ui.error'), taxErr(e)));
    setBusy(false);
  };
  return <Button size="s" look="soft" {...button} busy={busy} onPress={share} />;
}

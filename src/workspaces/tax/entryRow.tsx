import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { useRowAction } from '@/ui/useRecord';
import { taxErr } from './errors';

type Props = {
  /** The list's own object. */
  row: object;
  title: string;
  subtitle?: string | null;
  value?: string;
  edits: boolean;
  remove: () => Promise<unknown>;
  reload: () => unknown;
};

/** Something written down by hand, which can be deleted again. */
export function EntryRow({ row, title, subtitle, value, edits, remove, reload }: Props) {
  const { t } = useTranslation();
  const { busy, act } = useRowAction(reload, { title: t('mobile.acc3.ui.error'), errorText: taxErr, row });
  const press = async () => {
    const message = joined(title, value);
    if (await ask({ title: t('common.delete'), message, yes: t('common.delete'), danger: true }))
      await act('delete', remove);
  };
  return (
    <ListRow title={title} subtitle={subtitle} value={value}>
      {edits && (
        <Button
          size="s"
          look="soft"
          tone="red"
          label={t('common.delete')}
          busy={busy !== null}
          onPress={press}
          style={{ alignSelf: 'flex-start', marginTop: 6 }}
        />
      )}
    </ListRow>
  );
}

import { useTranslation } from 'react-i18next';
import { type PickerOption, PickerSheet } from '@/ui/picker';

export type MoreEntry = PickerOption & { run: () => unknown; hidden?: boolean };
type Props = { visible: boolean; entries: readonly MoreEntry[]; onClose: () => void };

/** What else can be done with a whole list. */
export function MoreSheet({ visible, entries, onClose }: Props) {
  const { t } = useTranslation();
  return (
    <PickerSheet
      visible={visible}
      title={t('mobile.inv2.cat.more')}
      options={entries.filter((entry) => !entry.hidden)}
      onClose={onClose}
      onSelect={(id) => {
        onClose();
        entries.find((entry) => entry.id === id)?.run();
      }}
    />
  );
}

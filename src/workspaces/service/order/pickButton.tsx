import { useState } from 'react';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import type { IconName } from '@/ui/icon';
import { type PickerOption, PickerSheet } from '@/ui/picker';

type Props = {
  /** What the options come from. */
  list: { data: unknown; error: string | null; reload: () => Promise<unknown> };
  options: readonly PickerOption[];
  selectedId?: string | null;
  title: string;
  label: string;
  icon: IconName;
  busy?: boolean;
  onPick: (id: string) => unknown;
};

/** Opens a list to pick from, as soon as it has come. When it has failed, a press asks for it again. */
export function PickButton({ list, options, selectedId, title, label, icon, busy, onPick }: Props) {
  const [open, setOpen] = useState(false);
  const failed = !list.data && list.error;
  const press = () => {
    setOpen(true);
    if (failed) return list.reload();
  };
  return (
    <>
      {failed && <ErrorLine text={failed} />}
      <Button
        look="soft"
        icon={failed ? 'refresh' : icon}
        label={label}
        busy={busy || (open && !list.data && !failed)}
        onPress={press}
      />
      <PickerSheet
        visible={open && !!list.data}
        title={title}
        options={options}
        selectedId={selectedId}
        onSelect={(id) => {
          setOpen(false);
          if (id) onPick(id);
        }}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

import type { IconName } from '@/ui/icon';
import { ListField } from '@/ui/listField';
import { withOwn } from '@/ui/picker';
import { type ListName, useOptions } from './lists';

const ICONS: Record<ListName, IconName> = {
  places: 'warehouse',
  suppliers: 'truck-outline',
  work_centers: 'factory',
};

type Props = {
  from: ListName;
  title: string;
  value: string | null;
  onChange: (id: string | null) => void;
  /** What "nothing" is called, where it can be chosen. */
  none?: string;
  /** What the chosen one is called, should the list lack it: an inactive one. */
  own?: string | null;
  required?: boolean;
  disabled?: boolean;
};

/** Chooses a place, a supplier or a work centre. */
export function ChoiceField({ from, value, onChange, none, own, ...field }: Props) {
  const list = useOptions(from);
  const offered = (list.data ?? []).filter(({ id, past }) => !past || id === value);
  return (
    <ListField
      {...field}
      list={list}
      captioned
      icon={ICONS[from]}
      options={[...(none === undefined ? [] : [{ id: null, label: none }]), ...withOwn(offered, value, own)]}
      selectedId={value ?? (none === undefined ? undefined : null)}
      onSelect={onChange}
      placeholder="—"
    />
  );
}

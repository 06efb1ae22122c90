import { type ComponentProps, useState } from 'react';
import { isRefusal } from '@/core/api';
import { FieldBox } from '@/ui/fieldBox';
import { joined } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { SelectField } from '@/ui/picker';
import { SearchSheet } from '@/ui/searchSheet';
import { useFresh } from '@/ui/useFresh';
import { fetchSuppliers, MOST_SUPPLIERS } from './parties';

/** A list that the user may not see offers nothing; one that fails otherwise is asked for again. */
export const orNone =
  <T,>(load: () => Promise<T[]>) =>
  (): Promise<T[]> =>
    load().catch((e) => {
      if (isRefusal(e)) return [];
      throw e;
    });

/** What `useFresh` tells of a list. */
type List = { data: unknown; error: string | null; reload: () => Promise<unknown> };

/** A choice from a list of the server's. One that did not come is not an empty one: the field says so, and a tap asks again. */
export function ListField({ list, ...field }: ComponentProps<typeof SelectField> & { list: List }) {
  if (list.data || !list.error) return <SelectField {...field} />;
  const { title, captioned, required, icon, disabled, selectedId } = field;
  const held = selectedId && field.options.find(({ id }) => id === selectedId)?.label;
  return (
    <FieldBox
      name={title}
      label={captioned ? title : undefined}
      required={required}
      icon={icon}
      placeholder={joined(held, list.error)}
      end="refresh"
      disabled={disabled}
      onPress={() => list.reload()}
    />
  );
}

/** A supplier that a form holds, with the name to show. */
export type Chosen = { id: string; name: string | null };
type Props = {
  title: string;
  value: Chosen | null;
  onChange: (supplier: Chosen | null) => void;
  required?: boolean;
  /** What "no supplier" is called, where that can be chosen. */
  none?: string;
  placeholder?: string;
  disabled?: boolean;
};

/** Chooses a supplier: from the list, or by a search where there are more than it holds. */
export function SupplierField({ title, value, onChange, none, placeholder, ...p }: Props) {
  const [open, setOpen] = useState(false);
  const list = useFresh(() => fetchSuppliers(), { focus: false });
  const labelOf = ({ name, voen }: { name: string | null; voen?: string | null }) =>
    [name || '—', voen].filter(Boolean).join(' · ');
  const known = list.data ?? [];
  const choose = (supplier: Chosen | null) => {
    setOpen(false);
    onChange(supplier);
  };

  if (known.length < MOST_SUPPLIERS) {
    const options = known.map((one) => ({ id: one.id, label: labelOf(one) }));
    if (value && !known.some(({ id }) => id === value.id)) options.unshift({ id: value.id, label: labelOf(value) });
    return (
      <ListField
        {...p}
        list={list}
        title={title}
        captioned
        options={none === undefined ? options : [{ id: null, label: none }, ...options]}
        selectedId={value?.id ?? (none === undefined ? undefined : null)}
        onSelect={(id) => choose(id ? (known.find((one) => one.id === id) ?? value) : null)}
        placeholder={placeholder}
      />
    );
  }
  return (
    <>
      <FieldBox
        {...p}
        name={title}
        label={title}
        text={value ? labelOf(value) : none}
        placeholder={placeholder}
        onPress={() => setOpen(true)}
      />
      <SearchSheet
        visible={open}
        title={title}
        search={fetchSuppliers}
        top={none !== undefined && <InnerRow first title={none} onPress={() => choose(null)} />}
        keyOf={(one) => one.id}
        row={(one) => <InnerRow title={one.name} sub={one.voen ?? undefined} onPress={() => choose(one)} />}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

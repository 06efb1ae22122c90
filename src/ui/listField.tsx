import { type ComponentProps, useState } from 'react';
import { isRefusal } from '@/core/api';
import { FieldBox } from './fieldBox';
import { joined } from './format';
import { InnerRow } from './innerRow';
import { type Opening, SelectField } from './picker';
import { SearchSheet } from './searchSheet';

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

/** What a form holds of a choice: the id, and the name to show. */
export type Chosen = { id: string; name: string | null };
type Found = Chosen & { sub?: string | null };
/** Of a field that holds one choice. */
export type ChoiceProps = {
  title: string;
  value: Chosen | null;
  onChange: (chosen: Chosen | null) => void;
  required?: boolean;
  /** What "none" is called, where that can be chosen. */
  none?: string;
  placeholder?: string;
  disabled?: boolean;
};

type SearchFieldProps<T extends Found> = Omit<ChoiceProps, 'value' | 'onChange'> & {
  value: T | null;
  onChange: (chosen: T | null) => void;
  search: (query: string) => Promise<T[]>;
  /** As of `SearchSheet`. */
  asTyped?: boolean;
  /** What can be typed, such as "name or phone". */
  hint?: string;
  /** As of `SelectField`. */
  opening?: Opening;
};

const labelOf = ({ name, sub }: Found) => joined(name || '—', sub);

/** Chooses from what a search finds. The chosen one stays until another is picked, whatever is searched for. */
export function SearchField<T extends Found>({
  title,
  value,
  onChange,
  none,
  placeholder,
  search,
  asTyped,
  hint,
  opening,
  ...p
}: SearchFieldProps<T>) {
  const own = useState(false);
  const [open, setOpen] = opening ?? own;
  const choose = (found: T | null) => {
    setOpen(false);
    onChange(found);
  };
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
        search={search}
        asTyped={asTyped}
        placeholder={hint}
        top={none !== undefined && value && <InnerRow first title={none} onPress={() => choose(null)} />}
        keyOf={(one) => one.id}
        row={(one) => <InnerRow title={one.name || '—'} sub={one.sub ?? undefined} onPress={() => choose(one)} />}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

type FoundProps = ChoiceProps & {
  list: List & { data: Found[] | null };
  /** The most rows that the list holds. */
  most: number;
  search: (query: string) => Promise<Found[]>;
};

/** Chooses from the list, or by a search where there is more than it holds. */
export function FoundField({ list, most, search, ...field }: FoundProps) {
  const { title, value, onChange, none, placeholder, ...p } = field;
  const opening = useState(false); // who opens it before the list is there goes on in the sheet of the search
  const known = list.data ?? [];
  if (known.length >= most) return <SearchField {...field} search={search} opening={opening} />;

  const options = known.map((one) => ({ id: one.id, label: labelOf(one) }));
  if (value && !known.some(({ id }) => id === value.id)) options.unshift({ id: value.id, label: labelOf(value) });
  return (
    <ListField
      {...p}
      list={list}
      opening={opening}
      title={title}
      captioned
      options={none === undefined ? options : [{ id: null, label: none }, ...options]}
      selectedId={value?.id ?? (none === undefined ? undefined : null)}
      onSelect={(id) => onChange(id ? (known.find((one) => one.id === id) ?? value) : null)}
      placeholder={placeholder}
    />
  );
}

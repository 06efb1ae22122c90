import { SelectField } from '@/ui/picker';

type Props<T extends string> = {
  title: string;
  options: readonly T[];
  labelOf: (option: T) => string;
  value: T;
  onChange: (option: T) => void;
};

/** One of a few fixed choices, whose names are too long for chips. */
export const Choice = <T extends string>({ title, options, labelOf, value, onChange }: Props<T>) => (
  <SelectField
    captioned
    title={title}
    options={options.map((id) => ({ id, label: labelOf(id) }))}
    selectedId={value}
    onSelect={(id) => onChange(id as T)}
  />
);

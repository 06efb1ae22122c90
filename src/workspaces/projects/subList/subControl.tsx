import { DateField } from '@/ui/dateField';
import { ChoiceChips, Field, ToggleRow } from '@/ui/form';
import { DecimalField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import type { Project } from '../projects';
import { UserField } from '../userField';
import type { SubField } from './fields';
import { badOf, type SubValue } from './values';

const MOST_CHIPS = 7;

type Props = {
  field: SubField;
  value: SubValue;
  onChange: (value: SubValue) => void;
  users: Project['users'];
};

/** One field of a row, by its type. */
export function SubControl({ field, value, onChange, users }: Props) {
  const { label, type, options = [], required, max = type === 'area' ? 4000 : 240 } = field;
  if (typeof value === 'boolean') return <ToggleRow title={label} value={value} onChange={onChange} />;
  switch (type) {
    case 'date':
    case 'datetime':
      return (
        <DateField
          label={label}
          value={value}
          onChange={onChange}
          withTime={type === 'datetime'}
          clearable={type === 'date'}
        />
      );
    case 'user':
      return <UserField title={label} value={value} onChange={onChange} users={users} />;
    case 'select':
      return options.length > MOST_CHIPS ? (
        <SelectField
          captioned
          title={label}
          options={options.map(([id, text]) => ({ id, label: text }))}
          selectedId={value}
          onSelect={(code) => onChange(code ?? '')}
        />
      ) : (
        <ChoiceChips
          label={label}
          options={options.map(([code]) => code)}
          selected={value}
          onSelect={onChange}
          labelOf={(code) => options.find(([one]) => one === code)?.[1] ?? code}
        />
      );
    case 'int':
    case 'number':
    case 'sum':
      return (
        <DecimalField
          minus // shown and marked where it is wrong
          keyboardType={type === 'int' ? 'number-pad' : 'decimal-pad'}
          label={label}
          required={required}
          value={value}
          onChange={onChange}
          isBad={badOf(field)}
          maxLength={max}
        />
      );
    default:
      return (
        <Field
          label={label}
          required={required}
          value={value}
          onChangeText={onChange}
          multiline={type === 'area'}
          maxLength={max}
        />
      );
  }
}

import { Field } from '@/ui/form';
import type { IconName } from '@/ui/icon';
import { keepDigits } from '@/ui/numbers';
import { type PickerOption, SelectField } from '@/ui/picker';
import { decimalOnly } from '../../inventory/errors';
import type { ProductDraft } from './draft';

export type SectionProps = { draft: ProductDraft; set: (change: Partial<ProductDraft>) => void };

type Typed = {
  label: string;
  value: string;
  onChange: (text: string) => void;
  required?: boolean;
  placeholder?: string;
  helper?: string;
  maxLength?: number;
};

export const DecimalField = ({ onChange, ...field }: Typed) => (
  <Field {...field} keyboardType="decimal-pad" selectTextOnFocus onChangeText={(text) => onChange(decimalOnly(text))} />
);

export const DigitField = ({ onChange, ...field }: Typed) => (
  <Field {...field} keyboardType="number-pad" onChangeText={(text) => onChange(keepDigits(text))} />
);

type PickProps = {
  label: string;
  required?: boolean;
  icon?: IconName;
  options: readonly PickerOption[];
  value: string | null;
  onChange: (id: string | null) => void;
};

export const Pick = ({ label, value, onChange, ...field }: PickProps) => (
  <SelectField captioned title={label} placeholder="—" selectedId={value} onSelect={onChange} {...field} />
);

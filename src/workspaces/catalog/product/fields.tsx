import { Children, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Field, FieldLabel } from '@/ui/form';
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

export const Pick = ({ label, required, icon, options, value, onChange }: PickProps) => (
  <View style={{ gap: 6 }}>
    <FieldLabel required={required}>{label}</FieldLabel>
    <SelectField title={label} icon={icon} placeholder="—" options={options} selectedId={value} onSelect={onChange} />
  </View>
);

/** Fields side by side, equally wide. */
export const Across = ({ children }: { children: ReactNode[] }) => (
  <View style={styles.across}>
    {Children.map(children, (field) => (
      <View style={styles.one}>{field}</View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  across: { flexDirection: 'row', alignItems: 'flex-end', gap: 10 },
  one: { flex: 1 },
});

import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Field, FieldLabel } from '@/ui/form';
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
  options: readonly PickerOption[];
  value: string | null;
  onChange: (id: string | null) => void;
};

export const Pick = ({ label, required, options, value, onChange }: PickProps) => (
  <View style={{ gap: 6 }}>
    <FieldLabel required={required}>{label}</FieldLabel>
    <SelectField title={label} placeholder="—" options={options} selectedId={value} onSelect={onChange} />
  </View>
);

/** Two fields side by side. */
export const Two = ({ children }: { children: [ReactNode, ReactNode] }) => (
  <View style={styles.two}>
    <View style={styles.half}>{children[0]}</View>
    <View style={styles.half}>{children[1]}</View>
  </View>
);

const styles = StyleSheet.create({ two: { flexDirection: 'row', gap: 10 }, half: { flex: 1 } });

import type { ReactNode } from 'react';
import { type KeyboardTypeOptions, StyleSheet, Text, View } from 'react-native';
import { Button } from './button';
import { OneChip } from './chipSet';
import { Field as FormField } from './form';
import { kit } from './styles';
import type { Press } from './tap';
import { colors, fonts } from './theme';

type ChipProps = { on?: boolean; label: string; onPress: Press; disabled?: boolean };

export const Chip = (chip: ChipProps) => <OneChip {...chip} look="pill" />;

export const Chips = ({ children }: { children: ReactNode }) => <View style={kit.wrap}>{children}</View>;

export const Label = ({ children }: { children: ReactNode }) => <Text style={s.label}>{children}</Text>;

type FieldProps = {
  label?: string;
  value: string;
  onChange: (text: string) => void;
  keyboard?: KeyboardTypeOptions;
  /** A capital for every letter. */
  caps?: boolean;
  placeholder?: string;
  multiline?: boolean;
};

export function Field({ label, onChange, keyboard, caps, ...input }: FieldProps) {
  return (
    <View style={s.field}>
      {label && <Label>{label}</Label>}
      <FormField
        {...input}
        accessibilityLabel={label}
        onChangeText={onChange}
        keyboardType={keyboard}
        autoCapitalize={caps ? 'characters' : 'sentences'}
        autoCorrect={false}
      />
    </View>
  );
}

type ButtonProps = { label: string; onPress: Press; disabled?: boolean };

export function PrimaryButton({ danger, ...button }: ButtonProps & { busy?: boolean; danger?: boolean }) {
  return <Button {...button} tone={danger ? 'red' : 'purple'} size="l" spin="label" />;
}

export const SoftButton = (button: ButtonProps) => <Button {...button} look="soft" size="l" style={s.soft} />;

const s = StyleSheet.create({
  label: { ...fonts.bodyMedium, fontSize: 13.5, color: colors.textMuted },
  field: { gap: 4 },
  soft: { flexGrow: 1 },
});

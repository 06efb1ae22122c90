import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { FieldLabel } from '@/ui/form';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';

type ChoiceProps<T> = {
  label?: string;
  options: readonly T[];
  value: T | null;
  onChange: (value: T | null) => void;
  labelOf?: (value: T) => string;
  /** Whether a press on the chosen one takes it back. */
  clears?: boolean;
};

/** Chips below their caption. */
export function Choice<T>({ label, options, value, onChange, labelOf, clears }: ChoiceProps<T>) {
  return (
    <View style={s.choice}>
      {label && <FieldLabel>{label}</FieldLabel>}
      <ChipSet
        options={options}
        value={value ?? undefined}
        onChange={(next) => onChange(clears && next === value ? null : next)}
        labelOf={labelOf}
      />
    </View>
  );
}

type TickProps = { label: string; on: boolean; onChange: (on: boolean) => void; children?: ReactNode };

export const Tick = ({ label, on, onChange }: TickProps) => (
  <Tap role="checkbox" on={on} onPress={() => onChange(!on)} style={s.tick}>
    <TickBox on={on} />
    <Text style={[kit.text, kit.fill]}>{label}</Text>
  </Tap>
);

const s = StyleSheet.create({
  choice: { gap: 6 },
  tick: { ...kit.row, gap: 8, minHeight: 44 },
});

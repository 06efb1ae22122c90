import type { ComponentProps } from 'react';
import { StyleSheet, Text } from 'react-native';
import { ChoiceChips } from '@/ui/form';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';

type ChoiceProps<T extends string | number> = Omit<ComponentProps<typeof ChoiceChips<T>>, 'selected' | 'onSelect'> & {
  value: T | null;
  onChange: (value: T | null) => void;
  /** Whether a press on the chosen one takes it back. */
  clears?: boolean;
};

export const Choice = <T extends string | number>({ value, onChange, clears, ...chips }: ChoiceProps<T>) => (
  <ChoiceChips {...chips} selected={value} onSelect={(next) => onChange(clears && next === value ? null : next)} />
);

type TickProps = { label: string; on: boolean; onChange: (on: boolean) => void };

export const Tick = ({ label, on, onChange }: TickProps) => (
  <Tap role="checkbox" on={on} onPress={() => onChange(!on)} style={s.tick}>
    <TickBox on={on} />
    <Text style={[kit.text, kit.fill]}>{label}</Text>
  </Tap>
);

const s = StyleSheet.create({
  tick: { ...kit.row, gap: 8, minHeight: 44 },
});

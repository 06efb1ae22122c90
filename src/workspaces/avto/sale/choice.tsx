import type { ComponentProps } from 'react';
import { ChoiceChips } from '@/ui/form';

type ChoiceProps<T extends string | number> = Omit<ComponentProps<typeof ChoiceChips<T>>, 'selected' | 'onSelect'> & {
  value: T | null;
  onChange: (value: T | null) => void;
  /** Whether a press on the chosen one takes it back. */
  clears?: boolean;
};

export const Choice = <T extends string | number>({ value, onChange, clears, ...chips }: ChoiceProps<T>) => (
  <ChoiceChips {...chips} selected={value} onSelect={(next) => onChange(clears && next === value ? null : next)} />
);

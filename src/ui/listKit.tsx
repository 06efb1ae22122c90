import { type Href, useRouter } from 'expo-router';
import { Button } from './button';
import { ChipSet } from './chipSet';
import type { IconName } from './icon';
import type { Press } from './tap';

type AddButtonProps = { label: string; to?: Href; onPress?: Press; icon?: IconName };

export function AddButton({ label, to, onPress, icon = 'plus' }: AddButtonProps) {
  const router = useRouter();
  return <Button label={label} icon={icon} leads={!onPress} onPress={onPress ?? (to && (() => router.navigate(to)))} />;
}

export type ChipOption<K extends string = string> = { key: K; label: string };

type FilterChipsProps<K extends string> = {
  options: readonly ChipOption<K>[];
  value: K;
  onChange: (key: K) => void;
};

export function FilterChips<K extends string>({ options, value, onChange }: FilterChipsProps<K>) {
  return (
    <ChipSet
      options={options.map((option) => option.key)}
      value={value}
      onChange={onChange}
      labelOf={(key) => options.find((option) => option.key === key)?.label ?? key}
      look="tint"
      tabs
    />
  );
}

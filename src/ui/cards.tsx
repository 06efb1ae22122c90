import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from './button';
import type { IconName } from './icon';
import { Pair } from './pair';
import { Panel } from './panel';
import type { Press } from './tap';
import { TextSheet } from './textSheet';
import { colors, fonts, TINT, type Tone } from './theme';

export function Card({ tint, children }: { tint?: Tone; children: ReactNode }) {
  return <Panel fill={tint}>{children}</Panel>;
}

export function CardTitle({ children }: { children: ReactNode }) {
  return (
    <Text style={s.title} accessibilityRole="header">
      {children}
    </Text>
  );
}

type KVProps = { label: string; value: ReactNode; strong?: boolean; color?: string };

export function KV({ strong, ...pair }: KVProps) {
  return <Pair {...pair} bold={strong ? 'both' : undefined} none="hide" />;
}

export const Rule = () => <View style={s.rule} />;

export function Note({ tint = 'grey', children }: { tint?: Tone; children: ReactNode }) {
  return <Text style={[s.note, { color: TINT[tint].fg }]}>{children}</Text>;
}

const LOOKS = {
  primary: { look: 'fill', tone: 'purple' },
  green: { look: 'fill', tone: 'green' },
  ghost: { look: 'soft', tone: 'purple' },
  danger: { look: 'line', tone: 'red' },
} as const;

type ActionButtonProps = {
  label: string;
  onPress: Press;
  tone?: keyof typeof LOOKS;
  icon?: IconName;
  disabled?: boolean;
  busy?: boolean;
};

export function ActionButton({ tone = 'ghost', ...button }: ActionButtonProps) {
  return <Button {...button} {...LOOKS[tone]} spin="icon" />;
}

type ReasonSheetProps = {
  visible: boolean;
  title: string;
  placeholder?: string;
  confirmLabel: string;
  danger?: boolean;
  busy?: boolean;
  required?: boolean;
  initial?: string;
  onConfirm: (text: string) => void;
  onClose: () => void;
};

export function ReasonSheet({ confirmLabel, required = true, onConfirm, ...sheet }: ReasonSheetProps) {
  return <TextSheet {...sheet} confirm={confirmLabel} min={required ? 1 : 0} max={500} onSubmit={onConfirm} />;
}

export function fmtBytes(n: number): string {
  if (n < 1024) return `${n} B`;
  if (n < 1024 * 1024) return `${(n / 1024).toFixed(1)} KB`;
  return `${(n / 1024 / 1024).toFixed(2)} MB`;
}

const s = StyleSheet.create({
  title: { ...fonts.bodyBold, fontSize: 16, color: colors.text },
  rule: { height: 1, backgroundColor: colors.border },
  note: { ...fonts.body, fontSize: 13 },
});

import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { colors, fonts, TINT, type Tone } from './theme';

// What stands on a `Panel` besides its facts.

export function CardTitle({ children }: { children: ReactNode }) {
  return (
    <Text style={s.title} accessibilityRole="header">
      {children}
    </Text>
  );
}

export const Rule = () => <View style={s.rule} />;

export function Note({ tint = 'grey', children }: { tint?: Tone; children: ReactNode }) {
  return <Text style={[s.note, { color: TINT[tint].fg }]}>{children}</Text>;
}

const s = StyleSheet.create({
  title: { ...fonts.bodyBold, fontSize: 16, color: colors.text },
  rule: { height: 1, backgroundColor: colors.border },
  note: { ...fonts.body, fontSize: 13 },
});

import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Figure, Figures } from './figure';
import { InnerRow } from './innerRow';
import { Pair } from './pair';
import { Panel } from './panel';
import type { Press } from './tap';
import { colors, fonts, TINT, type Tone } from './theme';
import { Track } from './track';

export const StatGrid = ({ children }: { children: ReactNode }) => <Figures across={3}>{children}</Figures>;

type StatProps = { label: string; value: string; sub?: string; tint?: Tone };

export const Stat = ({ tint, ...figure }: StatProps) => <Figure {...figure} valueFirst fill={tint} />;

export const Card = ({ title, children }: { title?: string; children: ReactNode }) => (
  <Panel title={title}>{children}</Panel>
);

type LineProps = { label: string; value: string; red?: boolean; amber?: boolean };

export function Line({ label, value, red, amber }: LineProps) {
  return (
    <Pair label={label} value={value} bold="value" color={amber ? TINT.orange.fg : red ? colors.danger : undefined} />
  );
}

type BarProps = { label: string; value: string; share: number; color?: string };

export function Bar({ label, value, share, color }: BarProps) {
  return (
    <View style={s.bar}>
      <Line label={label} value={value} />
      <Track share={share} color={color} height={8} />
    </View>
  );
}

type ReportRowProps = {
  title: string;
  sub?: string;
  value?: string;
  first?: boolean;
  onPress?: Press;
  valueRed?: boolean;
};

export const ReportRow = ({ valueRed, ...row }: ReportRowProps) => (
  <InnerRow {...row} lines={2} color={valueRed ? colors.danger : undefined} />
);

export const Empty = ({ text }: { text: string }) => <Text style={s.empty}>{text}</Text>;

const s = StyleSheet.create({
  bar: { gap: 4 },
  empty: { ...fonts.body, fontSize: 14, color: colors.textMuted },
});

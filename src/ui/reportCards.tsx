import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Figure } from './figure';
import { Icon } from './icon';
import { InnerRow } from './innerRow';
import { Pair } from './pair';
import { kit } from './styles';
import type { Press } from './tap';
import { colors, fonts, TINT, type Tone } from './theme';
import { Track } from './track';

export const StatGrid = ({ children }: { children: ReactNode }) => <View style={kit.wrap}>{children}</View>;

type StatProps = { label: string; value: string; sub?: string; tint?: Tone };

/** Shares its row with its neighbours, up to three of them. */
export const Stat = ({ tint, ...figure }: StatProps) => (
  <View style={s.stat}>
    <Figure {...figure} valueFirst fill={tint} />
  </View>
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
  subLines?: number;
  value?: string;
  first?: boolean;
  onPress?: Press;
  valueRed?: boolean;
};

export const ReportRow = ({ valueRed, ...row }: ReportRowProps) => (
  <InnerRow
    {...row}
    color={valueRed ? colors.danger : undefined}
    right={row.onPress && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
  />
);

export const Empty = ({ text }: { text: string }) => <Text style={s.empty}>{text}</Text>;

const s = StyleSheet.create({
  stat: { flexDirection: 'row', flexGrow: 1, flexBasis: '30%', minWidth: 100 },
  bar: { gap: 4 },
  empty: { ...fonts.body, fontSize: 14, color: colors.textMuted },
});

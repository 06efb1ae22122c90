import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Figure, FigureGroup } from '@/ui/figure';
import type { Press } from '@/ui/tap';
import type { Tone } from '@/ui/theme';
import { inkOf, type Mood } from './rows';

/** The main figures of a report, two a row. */
export const Kpis = ({ children }: { children: ReactNode }) => (
  <FigureGroup>
    <View style={s.grid}>{children}</View>
  </FigureGroup>
);

type KpiProps = {
  label: string;
  value: string;
  sub?: string;
  tone?: Mood | Tone | null;
  /** It takes a whole row. */
  wide?: boolean;
  /** Chosen, for one that is also a filter. */
  active?: boolean;
  onPress?: Press;
};

export const Kpi = ({ tone, wide, active, ...figure }: KpiProps) => (
  <View style={[s.cell, wide && s.wide]}>
    <Figure {...figure} color={inkOf(tone)} on={active} />
  </View>
);

const s = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', margin: -4 },
  cell: { flexDirection: 'row', flexGrow: 1, flexBasis: '50%', padding: 4 }, // one alone in its row fills it
  wide: { flexBasis: '100%' },
});

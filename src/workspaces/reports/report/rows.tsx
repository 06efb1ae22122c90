import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, TINT, type Tone } from '@/ui/theme';
import { Track } from '@/ui/track';

/** What came in or is good, what went out or is not, and what should be looked at. */
export type Mood = 'in' | 'out' | 'warn';
const MOODS: Record<Mood, string> = { in: TINT.green.fg, out: colors.danger, warn: TINT.orange.fg };

export const inkOf = (tone: Mood | Tone | null | undefined): string | undefined => {
  if (!tone) return undefined;
  return tone in MOODS ? MOODS[tone as Mood] : TINT[tone as Tone].fg;
};
/** Of an amount that should not be below 0. */
export const moodOf = (amount: number): Mood => (amount >= 0 ? 'in' : 'out');

type FactRowProps = {
  title: string;
  sub?: string;
  value?: string;
  tone?: Mood | Tone | null;
  first?: boolean;
  /** Under the texts, such as a `Pill`. */
  badge?: ReactNode;
  facts?: readonly (readonly [label: string, value: string] | false | null | undefined)[];
  /** Whether the rows below belong to it and show, for one that is pressed for that. */
  open?: boolean;
  onPress?: Press;
};

/** A row of a report: what it is about, its main figure, and the others below. */
export function FactRow({ tone, badge, facts, open, onPress, ...row }: FactRowProps) {
  const shown = (facts ?? []).filter((fact) => !!fact);
  const chevron = <Icon name={open ? 'chevron-down' : 'chevron-right'} size={22} color={colors.textMuted} />;
  return (
    <Tap onPress={onPress}>
      <InnerRow
        {...row}
        subLines={6} // all of it
        color={inkOf(tone)}
        lead={open !== undefined && chevron}
        right={open === undefined && onPress && chevron}
      >
        {badge}
      </InnerRow>
      {shown.length > 0 && (
        <View style={[s.facts, !row.sub && !badge && s.close]}>
          {shown.map(([label, value], i) => (
            <Text key={i} style={kit.muted}>
              {`${label}: `}
              <Text style={s.fact}>{unbroken(value)}</Text>
            </Text>
          ))}
        </View>
      )}
    </Tap>
  );
}

export type Bar = {
  label: string;
  /** How long the bar is; its sign doesn't count. */
  value: number;
  /** The figure as it is written. */
  text: string;
  highlight?: boolean;
  color?: string;
};

/** The longest bar is `scale` long. */
export function BarRow({ label, value, text, highlight, color, scale }: Bar & { scale: number }) {
  const ink = color ?? (highlight ? colors.primaryDeep : colors.primary);
  return (
    <View style={s.bar}>
      <View style={s.line}>
        <Text style={[kit.text, kit.fill, highlight && kit.strong]}>{label}</Text>
        <Text style={[kit.amount, highlight && { color: colors.primary }]}>{unbroken(text)}</Text>
      </View>
      <Track share={Math.abs(value) / scale} color={ink} height={7} />
    </View>
  );
}

export type RowsProps<R> = {
  title?: string;
  /** Beside the title. */
  right?: ReactNode;
  /** Above the rows, on the same card. */
  head?: ReactNode;
  rows: readonly R[];
  /** Draws a row; above the first one there is no line. Or `bar` tells of each row what its bar shows. */
  row?: (row: R, first: boolean) => ReactElement;
  bar?: (row: R) => Bar;
  /** In place of rows. */
  empty?: ReactNode;
  /** Below the rows, on the same card. */
  foot?: ReactNode;
};

/** What draws the rows of a card, one by one. */
export function drawn<R>({ rows, row, bar }: RowsProps<R>): (() => ReactNode)[] {
  if (!bar) return rows.map((one, i) => () => row?.(one, i === 0) ?? null);
  const bars = rows.map(bar);
  const scale = Math.max(1, ...bars.map(({ value }) => Math.abs(value)));
  return bars.map((one) => () => <BarRow {...one} scale={scale} />);
}

const s = StyleSheet.create({
  facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 2, paddingBottom: 10 },
  close: { marginTop: -6 }, // a row of one line leaves room below it
  fact: { ...kit.muted, color: colors.text, fontVariant: ['tabular-nums'] },
  bar: { gap: 6, paddingVertical: 7 },
  line: { flexDirection: 'row', alignItems: 'baseline', gap: 10 },
});

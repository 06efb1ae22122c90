import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, TINT, type Tone } from '@/ui/theme';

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

const s = StyleSheet.create({
  facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 2, paddingBottom: 10 },
  close: { marginTop: -6 }, // a row of one line leaves room below it
  fact: { ...kit.muted, color: colors.text, fontVariant: ['tabular-nums'] },
});

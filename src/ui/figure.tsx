import { Children, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FitText } from './fitText';
import { unbroken, upper } from './format';
import { kit } from './styles';
import { type Press, Tap } from './tap';
import { colors, fonts, TINT, type Tone } from './theme';
import { WholeWords } from './wholeWords';

type Props = {
  label: string;
  value: string;
  sub?: string;
  /** More than two lines of it, where it holds several sums. */
  subLines?: number;
  valueFirst?: boolean;
  caps?: boolean;
  color?: string;
  fill?: Tone;
  lead?: ReactNode;
  size?: number;
  on?: boolean;
  onPress?: Press;
};

/** One number that matters, with what it is. */
export function Figure({
  label,
  value,
  sub,
  subLines = 2,
  valueFirst,
  caps,
  color,
  fill,
  lead,
  size = 18,
  on,
  onPress,
}: Props) {
  const ink = color ?? (fill ? TINT[fill].fg : colors.text);
  const number = (
    <FitText key="value" style={[styles.value, { fontSize: size, color: ink }]}>
      {value}
    </FitText>
  );
  const name = (
    <WholeWords key="label" style={[styles.label, caps && styles.caps]} numberOfLines={2}>
      {caps ? upper(label) : label}
    </WholeWords>
  );
  return (
    <Tap
      name={`${label}: ${value}`}
      onPress={onPress}
      style={[
        kit.card,
        styles.figure,
        fill && { backgroundColor: TINT[fill].bg, borderColor: TINT[fill].bg },
        on && styles.on,
        on && fill && { borderColor: TINT[fill].fg },
      ]}
    >
      {lead}
      <View style={styles.texts}>
        {valueFirst ? [number, name] : [name, number]}
        {sub ? (
          <Text style={styles.sub} numberOfLines={subLines}>
            {unbroken(sub)}
          </Text>
        ) : null}
      </View>
    </Tap>
  );
}

/** Figures side by side, all of a row equally wide and high. */
export function Figures({ across, children }: { across: 1 | 2 | 3; children: ReactNode }) {
  return (
    <View style={styles.figures}>
      {Children.toArray(children).map((child, i) => (
        <View key={i} style={[styles.cell, { width: `${100 / across}%` }]}>
          {child}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  figures: { flexDirection: 'row', flexWrap: 'wrap', margin: -4 },
  cell: { flexDirection: 'row', padding: 4 }, // a row stretches what is in it to its own height
  figure: {
    width: '100%',
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderRadius: 14,
    padding: 12,
  },
  on: { borderWidth: 2, borderColor: colors.primary, padding: 11 },
  texts: { flex: 1, gap: 3 },
  value: { ...fonts.bodyBold, fontVariant: ['tabular-nums'] },
  label: { ...fonts.body, fontSize: 13.5, color: colors.textMuted },
  caps: { ...fonts.bodyBold, fontSize: 11.5, lineHeight: 16, letterSpacing: 0.8 }, // the dots of Ü and İ need the room
  sub: { ...fonts.body, fontSize: 12.5, color: colors.textMuted },
});

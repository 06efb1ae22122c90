import { Children, createContext, type ReactNode, use, useCallback, useEffect, useId, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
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
  /** More than three lines of it, where it holds several sums. */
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

/** About how wide an amount is, in sizes of the font. */
const widthOf = (amount: string) => 0.58 * amount.length - 0.3 * (amount.match(/[\s.,]/g)?.length ?? 0) + 0.2;

const ALONE = { caps: false, narrow: false, scale: 1, tell: (_figure: string, _scale: number) => {} };
const Group = createContext(ALONE);

type GroupProps = { caps?: boolean; narrow?: boolean; children: ReactNode };

/** Figures to compare: when one amount has to shrink all do, or the largest would look the smallest. */
export function FigureGroup({ caps = false, narrow = false, children }: GroupProps) {
  const [scales, setScales] = useState<Record<string, number>>({});
  const tell = useCallback(
    (figure: string, scale: number) =>
      setScales((now) => ((now[figure] ?? 1) === scale ? now : { ...now, [figure]: scale })),
    [],
  );
  return <Group value={{ caps, narrow, scale: Math.min(1, ...Object.values(scales)), tell }}>{children}</Group>;
}

/** The size of an amount in its group; other values follow it a little. */
function useGroupSize(value: string, size: number) {
  const { scale, tell } = use(Group);
  const figure = useId();
  const [room, setRoom] = useState(Number.POSITIVE_INFINITY);
  const { fontScale } = useWindowDimensions();
  const isAmount = /(₼|[.,]\d\d)$/.test(value);
  const own = isAmount ? Math.min(1, room / (widthOf(value) * size * fontScale)) : 1;
  useEffect(() => {
    tell(figure, own);
    return () => tell(figure, 1);
  }, [tell, figure, own]);
  const shared = isAmount ? scale : Math.max(scale, 0.85);
  return [size * shared, setRoom] as const;
}

/** One number that matters, with what it is. */
export function Figure({
  label,
  value,
  sub,
  subLines = 3,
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
  const [fontSize, setRoom] = useGroupSize(value, size);
  const group = use(Group);
  const capitals = group.caps || caps;
  const number = (
    <FitText key="value" style={[styles.value, { fontSize, color: ink }]}>
      {value}
    </FitText>
  );
  const name = (
    <WholeWords key="label" style={[styles.label, capitals && styles.caps]} numberOfLines={3}>
      {capitals ? upper(label) : label}
    </WholeWords>
  );
  return (
    <Tap
      name={`${label}: ${value}`}
      onPress={onPress}
      style={[
        kit.card,
        styles.figure,
        group !== ALONE && styles.grouped,
        group.narrow && styles.narrow,
        fill && { backgroundColor: TINT[fill].bg, borderColor: TINT[fill].bg },
        on && styles.on,
        on && fill && { borderColor: TINT[fill].fg },
      ]}
    >
      {lead}
      <View style={styles.texts} onLayout={(e) => setRoom(e.nativeEvent.layout.width)}>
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

type FiguresProps = { across: 1 | 2 | 3; caps?: boolean; children: ReactNode };

/** Figures side by side, all of a row equally wide and high. Of two a row, a last one alone takes it all. */
export function Figures({ across, caps, children }: FiguresProps) {
  const cells = Children.toArray(children);
  const alone = across === 2 && cells.length % 2 === 1 ? cells.length - 1 : -1;
  return (
    <FigureGroup caps={caps} narrow={across === 3}>
      <View style={styles.figures}>
        {cells.map((child, i) => (
          <View key={i} style={[styles.cell, { width: i === alone ? '100%' : `${100 / across}%` }]}>
            {child}
          </View>
        ))}
      </View>
    </FigureGroup>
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
  grouped: { alignItems: 'flex-start' }, // the labels of a row stand on one line
  narrow: { paddingHorizontal: 8 },
  on: { borderWidth: 2, borderColor: colors.primary, padding: 11 },
  texts: { flex: 1, gap: 3 },
  value: { ...fonts.bodyBold, fontVariant: ['tabular-nums'] },
  label: { ...fonts.body, fontSize: 13.5, color: colors.textMuted },
  caps: { ...fonts.bodyBold, fontSize: 11.5, lineHeight: 16, letterSpacing: 0.8 }, // the dots of Ü and İ need the room
  sub: { ...fonts.body, fontSize: 12.5, color: colors.textMuted },
});

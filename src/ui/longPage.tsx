import { Children, type ComponentProps, Fragment, isValidElement, type ReactElement, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { unbroken } from './format';
import { Grouped } from './groupedList';
import { ListFrame } from './listFrame';
import { kit } from './styles';
import { colors } from './theme';
import { Track } from './track';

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
function BarRow({ label, value, text, highlight, color, scale }: Bar & { scale: number }) {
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

type RowsProps<R> = {
  title?: string;
  /** Beside the title. */
  right?: ReactNode;
  /** Above the rows, on the same card. */
  head?: ReactNode;
  rows: readonly R[];
  /** Draws a row; above the first one there is no line. Or `bar` tells of each row what its bar shows. */
  row?: (row: R, first: boolean) => ReactElement;
  bar?: (row: R) => Bar;
  /** In place of rows; without it what the page says. */
  empty?: ReactNode;
  /** Below the rows, on the same card. */
  foot?: ReactNode;
};

/**
 * A card with rows. It stands among the children of a `LongPage`, or in a fragment there, and draws nothing itself: the
 * page takes each row for itself, so that ten thousand scroll like ten.
 */
export const Rows = <R,>(_: RowsProps<R>) => null;

type Slice = { key: string; gap: boolean; draw: () => ReactNode };

/** The children of a page, those of its fragments too. */
const flat = (children: ReactNode, path = ''): { key: string; child: ReactNode }[] =>
  Children.toArray(children).flatMap((child, i) => {
    const key = `${path}${isValidElement(child) ? child.key : i}`;
    const inside = isValidElement<{ children?: ReactNode }>(child) && child.type === Fragment;
    return inside ? flat(child.props.children, key) : [{ key, child }];
  });

const isRows = (child: ReactNode): child is ReactElement<RowsProps<unknown>> =>
  isValidElement(child) && child.type === Rows;

/** What draws the rows of a card, one by one. */
function drawn<R>({ rows, row, bar }: RowsProps<R>): (() => ReactNode)[] {
  if (!bar) return rows.map((one, i) => () => row?.(one, i === 0) ?? null);
  const bars = rows.map(bar);
  const scale = Math.max(1, ...bars.map(({ value }) => Math.abs(value)));
  return bars.map((one) => () => <BarRow {...one} scale={scale} />);
}

/** A card row by row. */
function slicesOf(key: string, card: RowsProps<unknown>, none: string): Slice[] {
  const { title, right, head, rows, empty = none, foot } = card;
  const parts = drawn(card);
  const nothing = isValidElement(empty) ? empty : <Text style={[kit.muted, s.none]}>{empty}</Text>;
  if (rows.length === 0) parts.push(() => nothing);
  if (foot) parts.push(() => <View style={s.foot}>{foot}</View>);
  if (head) parts.unshift(() => <View style={s.head}>{head}</View>);
  if (title || right) {
    parts.unshift(() => (
      <View style={[kit.row, s.title]}>
        <Text style={[kit.heading, kit.fill]} accessibilityRole="header">
          {title}
        </Text>
        {right}
      </View>
    ));
  }
  return parts.map((draw, i) => ({
    key: `${key} ${i}`,
    gap: i === 0,
    draw: () => (
      <Grouped first={i === 0} last={i === parts.length - 1}>
        {draw()}
      </Grouped>
    ),
  }));
}

type Props = Omit<ComponentProps<typeof ListFrame>, 'items' | 'keyOf' | 'row' | 'gap' | 'errorAbove'> & {
  /** Nothing until there is an answer: then a spinner stands there, or the error with a way on. */
  children: ReactNode;
  /** False when no answer is awaited, or when it has nothing to show: `empty` then stands there. */
  waits?: boolean;
  /** What a card without rows says. */
  none?: string;
};

/** A page with cards of any length: it draws what is in view. */
export function LongPage({ children, waits = true, none, ...frame }: Props) {
  const { t } = useTranslation();
  const blocks = flat(children);
  const slices = blocks.flatMap(({ key, child }) =>
    isRows(child) ? slicesOf(key, child.props, none ?? t('mgmt.no_data')) : [{ key, gap: true, draw: () => child }],
  );
  return (
    <ListFrame<Slice>
      {...frame}
      items={blocks.length > 0 || !waits ? slices : null}
      keyOf={(slice) => slice.key}
      row={({ gap, draw }) => <View style={gap && s.gap}>{draw()}</View>}
      gap={0}
      errorAbove
    />
  );
}

const s = StyleSheet.create({
  gap: { paddingTop: 12 },
  title: { paddingTop: 14, paddingBottom: 6 },
  none: { paddingVertical: 14 },
  head: { gap: 8, paddingVertical: 6 },
  foot: { gap: 8, paddingBottom: 12 },
  bar: { gap: 6, paddingVertical: 7 },
  line: { flexDirection: 'row', alignItems: 'baseline', gap: 10 },
});

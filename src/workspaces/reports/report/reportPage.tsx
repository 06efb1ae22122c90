import { Children, Fragment, isValidElement, type ReactElement, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Grouped } from '@/ui/groupedList';
import { ListFrame } from '@/ui/listFrame';
import { kit } from '@/ui/styles';
import { drawn, type RowsProps } from './rows';

/**
 * A card with the rows of a report. It stands among the children of a `ReportPage`, or in a fragment there, and draws
 * nothing itself: the page takes each row for itself, so that ten thousand scroll like ten.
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

/** A card row by row. */
function slicesOf(key: string, card: RowsProps<unknown>, none: string): Slice[] {
  const { title, right, head, rows, empty = none, foot } = card;
  const parts: (() => ReactNode)[] = drawn(card);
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

type Props = {
  /** What `useReport` tells. */
  report: { error: string | null; refreshing: boolean; reload: (pull: boolean) => unknown };
  /** What the report is asked for. */
  filters?: ReactNode;
  /** Nothing until the first answer: then a spinner stands there, or the error with a way on. */
  children: ReactNode;
};

/** The page of a report: its filters, its figures, and its cards with as many rows as there are. */
export function ReportPage({ report, filters, children }: Props) {
  const { t } = useTranslation();
  const blocks = flat(children);
  const slices = blocks.flatMap(({ key, child }) =>
    isRows(child) ? slicesOf(key, child.props, t('mobile.rep3.no_data')) : [{ key, gap: true, draw: () => child }],
  );
  return (
    <ListFrame<Slice>
      items={blocks.length > 0 ? slices : null}
      keyOf={(slice) => slice.key}
      row={({ gap, draw }) => <View style={gap && s.gap}>{draw()}</View>}
      gap={0}
      head={filters}
      error={report.error}
      errorAbove
      refreshing={report.refreshing}
      onRefresh={() => report.reload(true)}
    />
  );
}

const s = StyleSheet.create({
  gap: { paddingTop: 12 },
  title: { paddingTop: 14, paddingBottom: 6 },
  none: { paddingVertical: 14 },
  head: { gap: 8, paddingVertical: 6 },
  foot: { gap: 8, paddingBottom: 12 },
});

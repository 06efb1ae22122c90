import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Grouped } from '@/ui/groupedList';
import { TINT } from '@/ui/theme';

/** The colour of an amount that the customer owes. */
export const owed = (amount: number) => (amount > 0 ? TINT.red.fg : undefined);

// A tab is a list of pieces, each with a key, so that of a long one only what is in view is drawn.

export type Piece = ReactElement & { key: string };

export const piece = (key: string, content: ReactNode) =>
  (
    <View key={key} style={s.piece}>
      {content}
    </View>
  ) as Piece;

/** The rows of one card. */
export const cardRows = <T,>(
  rows: readonly T[],
  keyOf: (row: T) => string,
  draw: (row: T, first: boolean) => ReactNode,
) =>
  rows.map(
    (row, i) =>
      (
        <Grouped key={keyOf(row)} first={i === 0} last={i === rows.length - 1}>
          {draw(row, i === 0)}
        </Grouped>
      ) as Piece,
  );

const s = StyleSheet.create({ piece: { paddingBottom: 10 } });

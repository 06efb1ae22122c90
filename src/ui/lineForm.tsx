import { type ReactElement, type ReactNode, useEffect, useRef } from 'react';
import { type FlatList, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardRoom } from '@/platform/keyboard';
import { ErrorLine } from './errorLine';
import { ListFrame } from './listFrame';
import { Notice } from './notice';
import { kit } from './styles';

/** What has come of the last scan or choice. */
export type Banner = { text: string; bad?: boolean } | null;

type Props<L> = {
  /** Null until they are loaded. */
  lines: readonly L[] | null;
  row: (line: L) => ReactElement;
  /** Above what adds goods. */
  head: ReactNode;
  add: ReactNode;
  banner?: Banner;
  /** Above the lines. */
  tally?: ReactNode;
  /** In place of no lines. */
  empty: ReactNode;
  /** Below the lines. */
  end?: ReactNode;
  error: string | null;
  /** The bar at the bottom of the page. */
  button: ReactNode;
  /** Between the lines. */
  gap?: number;
};

/** The frame of a form with many lines, the newest on top. What was scanned comes into view. */
export function LineForm<L extends { key: string }>({ lines, row, head, add, banner, ...p }: Props<L>) {
  const { bottom } = useSafeAreaInsets();
  const list = useRef<FlatList>(null);
  const top = useRef(0);
  useEffect(() => {
    if (banner) list.current?.scrollToOffset({ offset: top.current + 10 });
  }, [banner]);
  return (
    <KeyboardRoom sink={Math.max(bottom - 10, 0)} style={kit.page}>
      <ListFrame
        ref={list}
        keepsFocus
        items={lines}
        keyOf={({ key }) => key}
        row={row}
        head={
          <>
            <View style={s.column} onLayout={(e) => (top.current = e.nativeEvent.layout.height)}>
              {head}
            </View>
            {add}
            {banner && <Notice tone={banner.bad ? 'red' : 'green'} text={banner.text} />}
            {p.tally}
          </>
        }
        empty={p.empty}
        foot={p.end}
        gap={p.gap}
      />
      {p.error && (
        <View style={s.error}>
          <ErrorLine text={p.error} />
        </View>
      )}
      {p.button}
    </KeyboardRoom>
  );
}

const s = StyleSheet.create({
  column: { gap: 10 },
  error: { paddingHorizontal: 16, paddingVertical: 8 },
});

import { FlashList } from '@shopify/flash-list';
import { Fragment, isValidElement, type ReactElement, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ErrorLine } from './errorLine';
import { PageState } from './pageState';
import { pullToRefresh, RefreshButton, roomForRefresh } from './refresh';
import { kit } from './styles';
import { colors, fonts } from './theme';

type Props<T> = {
  /** Null until the first answer. */
  items: readonly T[] | null;
  keyOf: (row: T) => string;
  row: (row: T) => ReactElement;
  head?: ReactNode;
  foot?: ReactNode;
  error?: string | null;
  /** The rows stay, and the error stands above them. */
  errorAbove?: boolean;
  empty?: ReactNode;
  refreshing?: boolean;
  onRefresh?: () => void;
  onEnd?: () => void;
  /** A further page is on its way. */
  more?: boolean;
  gap?: number;
};

/** The one frame of every long list: virtual rows, with what stands above, below and in place of them. */
export function ListFrame<T>({
  items,
  keyOf,
  row,
  head,
  foot,
  error,
  errorAbove,
  empty,
  refreshing,
  onRefresh,
  onEnd,
  more,
  gap = 10,
}: Props<T>) {
  const { bottom } = useSafeAreaInsets();
  const above = errorAbove && items !== null;
  const instead = above ? null : error;
  const waiting = items === null && !error;
  const rows = instead ? [] : (items ?? []);
  return (
    <View style={kit.page}>
      <FlashList
        data={rows as T[]}
        keyExtractor={keyOf}
        // the list reuses the views of rows that have left the screen; their state must not go on to other rows
        renderItem={({ item }) => <Fragment key={keyOf(item)}>{row(item)}</Fragment>}
        ItemSeparatorComponent={() => <View style={{ height: gap }} />}
        contentContainerStyle={{ ...styles.content, paddingBottom: 24 + bottom + roomForRefresh(onRefresh) }}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        refreshControl={pullToRefresh({ refreshing, onRefresh })}
        // a search starts at the top again, and does not follow a row that it still finds
        maintainVisibleContentPosition={{ disabled: true }}
        onEndReached={onEnd}
        onEndReachedThreshold={0.6}
        ListHeaderComponent={
          <View style={styles.head}>
            {head}
            {error && above ? <ErrorLine text={error} /> : null}
          </View>
        }
        ListEmptyComponent={
          waiting || instead ? (
            <PageState inline error={instead} onRetry={onRefresh} />
          ) : isValidElement(empty) ? (
            empty
          ) : (
            <Text style={styles.empty}>{empty}</Text>
          )
        }
        ListFooterComponent={
          <View style={styles.foot}>
            {more && <PageState inline />}
            {foot}
          </View>
        }
      />
      <RefreshButton refreshing={refreshing} onRefresh={onRefresh} />
    </View>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: 16, paddingTop: 8 },
  head: { gap: 10, paddingBottom: 10 },
  foot: { gap: 10, paddingTop: 10 },
  empty: { ...fonts.body, fontSize: 15.5, color: colors.textMuted, textAlign: 'center', paddingVertical: 36 },
});

import { FlashList } from '@shopify/flash-list';
import { isValidElement, type ReactElement, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ErrorLine } from './errorLine';
import { PageState } from './pageState';
import { pullToRefresh, RefreshButton } from './refresh';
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
  const instead = error && !errorAbove ? error : null;
  const waiting = items === null && !error;
  const rows = instead ? [] : (items ?? []);
  return (
    <View style={kit.page}>
      <FlashList
        data={rows as T[]}
        keyExtractor={keyOf}
        renderItem={({ item }) => row(item)}
        ItemSeparatorComponent={() => <View style={{ height: gap }} />}
        contentContainerStyle={styles.content}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        refreshControl={pullToRefresh({ refreshing, onRefresh })}
        onEndReached={onEnd}
        onEndReachedThreshold={0.6}
        ListHeaderComponent={
          <View style={styles.head}>
            {head}
            {error && errorAbove ? <ErrorLine text={error} /> : null}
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
  content: { paddingHorizontal: 16, paddingTop: 8, paddingBottom: 24 },
  head: { gap: 10, paddingBottom: 10 },
  foot: { gap: 10, paddingTop: 10 },
  empty: { ...fonts.body, fontSize: 15.5, color: colors.textMuted, textAlign: 'center', paddingVertical: 36 },
});

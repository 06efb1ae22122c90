import { isValidElement, memo, type ReactElement, type ReactNode, type Ref } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ErrorLine } from './errorLine';
import { Icon, type IconName } from './icon';
import { PageState } from './pageState';
import { pullToRefresh, RefreshButton, roomForRefresh } from './refresh';
import { kit } from './styles';
import { colors, fonts } from './theme';

type Props<T> = {
  /** Null until the first answer. */
  items: readonly T[] | null;
  keyOf: (row: T, index: number) => string;
  row: (row: T) => ReactElement;
  head?: ReactNode;
  foot?: ReactNode;
  error?: string | null;
  /** The rows stay, and the error stands above the list, always in view. */
  errorAbove?: boolean;
  empty?: ReactNode;
  /** Above the text that there is nothing. */
  emptyIcon?: IconName;
  refreshing?: boolean;
  onRefresh?: () => void;
  onEnd?: () => void;
  /** A further page is on its way. */
  more?: boolean;
  gap?: number;
  /** A drag leaves the field with the focus alone, as where a scanner types into it. */
  keepsFocus?: boolean;
  ref?: Ref<FlatList>;
};

type RowProps = { item: any; row: (item: any) => ReactElement };
/**
 * The list calls `renderItem` outside of any component, and rows may use hooks. A letter in the search box above them draws
 * none of them anew.
 */
const Row = memo(({ item, row }: RowProps) => row(item));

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
  emptyIcon,
  refreshing,
  onRefresh,
  onEnd,
  more,
  gap = 10,
  keepsFocus,
  ref,
}: Props<T>) {
  const { bottom } = useSafeAreaInsets();
  const above = errorAbove && items !== null;
  const instead = above ? null : error;
  const waiting = items === null && !error;
  const rows = instead ? [] : (items ?? []);
  return (
    <View style={kit.page}>
      {error && above ? (
        <View style={styles.error}>
          <ErrorLine text={error} />
        </View>
      ) : null}
      <FlatList
        ref={ref}
        data={rows as T[]}
        keyExtractor={keyOf}
        renderItem={({ item }) => <Row item={item} row={row} />}
        initialNumToRender={12}
        maxToRenderPerBatch={12}
        windowSize={7}
        ItemSeparatorComponent={() => <View style={{ height: gap }} />}
        contentContainerStyle={{ ...styles.content, paddingBottom: 24 + bottom + roomForRefresh(onRefresh) }}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode={keepsFocus ? 'none' : 'on-drag'}
        refreshControl={pullToRefresh({ refreshing, onRefresh })}
        onEndReached={onEnd}
        onEndReachedThreshold={0.6}
        ListHeaderComponent={<View style={styles.head}>{head}</View>}
        ListEmptyComponent={
          waiting || instead ? (
            <PageState inline error={instead} onRetry={onRefresh} />
          ) : isValidElement(empty) ? (
            empty
          ) : (
            <View style={styles.nothing}>
              {emptyIcon && <Icon name={emptyIcon} size={40} color={colors.textMuted} />}
              <Text style={styles.empty}>{empty}</Text>
            </View>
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
  error: { paddingHorizontal: 16, paddingVertical: 8 },
  head: { gap: 10, paddingBottom: 10 },
  foot: { gap: 10, paddingTop: 10 },
  nothing: { alignItems: 'center', gap: 10, paddingVertical: 36 },
  empty: { ...fonts.body, fontSize: 15.5, color: colors.textMuted, textAlign: 'center' },
});

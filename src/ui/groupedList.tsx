import type { ReactElement, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { Button } from './button';
import { ErrorLine } from './errorLine';
import { ListFrame } from './listFrame';
import { kit } from './styles';
import type { Press } from './tap';
import { colors, TINT, type Tone } from './theme';

/** Rows with their places, for lists whose records have no id of their own. */
export const numbered = <T,>(rows: readonly T[], from = 0) => rows.map((row, i) => ({ at: from + i, row }));

type GroupedProps = { first: boolean; last: boolean; tint?: Tone; dim?: boolean; children: ReactNode };

/** One row of a card whose rows are drawn one by one, as a long list does it. */
export const Grouped = ({ first, last, tint, dim, children }: GroupedProps) => (
  <View style={[s.slice, first && s.top, last && s.bottom, tint && { backgroundColor: TINT[tint].bg }]}>
    <View style={dim && s.dim}>{children}</View>
  </View>
);

/** A card with rows from edge to edge. */
export const Group = ({ children }: { children: ReactNode }) => <View style={[kit.card, s.group]}>{children}</View>;

type MoreButtonProps = { shown: number; total: number; busy: boolean; onPress: Press; label?: string };

export function MoreButton({ shown, total, busy, onPress, label }: MoreButtonProps) {
  const { t } = useTranslation();
  if (shown >= total) return null;
  const text = label ?? t('mobile.arch3.more', { shown, total });
  return <Button look="soft" spin="label" label={text} busy={busy} onPress={onPress} />;
}

type Props<T> = {
  /** What `useFresh` or `usePaged` tells of the rows; only the latter grows. */
  list: {
    items: readonly T[] | null;
    error: string | null;
    refreshing: boolean;
    reload: (pull: boolean) => unknown;
    total?: number;
    moreError?: string | null;
    loadingMore?: boolean;
    loadMore?: () => Promise<void>;
  };
  keyOf: (row: T) => string;
  row: (row: T, first: boolean) => ReactElement;
  lookOf?: (row: T) => { tint?: Tone; dim?: boolean };
  head: ReactNode;
  onRefresh?: () => void;
};

/** A long list whose rows share one card and grow by a button at its end. */
export function GroupedList<T>({ list, keyOf, row, lookOf, head, onRefresh = () => list.reload(true) }: Props<T>) {
  const { t } = useTranslation();
  const { items, error, refreshing, total = 0, moreError, loadingMore = false, loadMore } = list;
  const [first, last] = [items?.[0], items?.at(-1)];
  return (
    <ListFrame
      items={items}
      keyOf={keyOf}
      gap={0}
      row={(one) => (
        <Grouped first={one === first} last={one === last} {...lookOf?.(one)}>
          {row(one, one === first)}
        </Grouped>
      )}
      error={error}
      errorAbove
      empty={t('archive.empty')}
      refreshing={refreshing}
      onRefresh={onRefresh}
      head={head}
      foot={
        loadMore && (
          <>
            {moreError && <ErrorLine text={moreError} />}
            <MoreButton shown={items?.length ?? 0} total={total} busy={loadingMore} onPress={loadMore} />
          </>
        )
      }
    />
  );
}

const s = StyleSheet.create({
  group: { paddingHorizontal: 14 },
  slice: {
    paddingHorizontal: 14,
    backgroundColor: colors.surface,
    borderLeftWidth: 1,
    borderRightWidth: 1,
    borderColor: colors.border,
  },
  dim: { opacity: 0.55 },
  top: { borderTopWidth: 1, borderTopLeftRadius: 18, borderTopRightRadius: 18 },
  bottom: { borderBottomWidth: 1, borderBottomLeftRadius: 18, borderBottomRightRadius: 18 },
});

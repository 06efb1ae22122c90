import type { ReactElement, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorLine } from '@/ui/errorLine';
import { ListFrame } from '@/ui/listFrame';
import type { Tone } from '@/ui/theme';
import { Grouped, MoreButton } from './kit';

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

import type { ComponentProps } from 'react';
import { ErrorLine } from './errorLine';
import { ListFrame } from './listFrame';

/** What `usePaged` tells of a list. */
export type Paged<T> = {
  items: readonly T[] | null;
  error: string | null;
  moreError: string | null;
  refreshing: boolean;
  loadingMore: boolean;
  reload: (pull?: boolean) => unknown;
  loadMore: () => unknown;
};

type Frame<T> = Pick<ComponentProps<typeof ListFrame<T>>, 'keyOf' | 'row' | 'head' | 'empty' | 'gap'>;

/** A long list of the server's that grows as its end is reached. */
export const PagedList = <T,>({ list, ...frame }: Frame<T> & { list: Paged<T> }) => (
  <ListFrame
    {...frame}
    items={list.items}
    error={list.error}
    errorAbove
    refreshing={list.refreshing}
    onRefresh={() => list.reload(true)}
    onEnd={list.loadMore}
    more={list.loadingMore}
    foot={list.moreError && <ErrorLine text={list.moreError} />}
  />
);

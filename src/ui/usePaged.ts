import { useRef, useState } from 'react';
import { useFresh } from './useFresh';

type Page<T> = { items: T[]; total?: number };

/** A list that grows page by page as its end is reached. Another `key` is another list. */
export function usePaged<T>(
  loadPage: (offset: number) => Promise<Page<T>>,
  key: string,
  o: { errorText?: (e: unknown) => string } = {},
) {
  const first = useFresh(() => loadPage(0), { question: key, ...o });
  // Further pages, with the first page that they follow: a new first page drops them.
  const [rest, setRest] = useState<(Page<T> & { of: Page<T> }) | null>(null);
  const [loadingMore, setLoadingMore] = useState(false);
  const running = useRef(false);
  const more = rest && rest.of === first.data ? rest : null;
  const items = first.data && [...first.data.items, ...(more?.items ?? [])];
  const total = (more ?? first.data)?.total;

  const loadMore = async () => {
    if (running.current || !first.data || !items || items.length >= (total ?? Number.POSITIVE_INFINITY)) return;
    const of = first.data;
    const turn = first.started();
    running.current = true;
    setLoadingMore(true);
    try {
      const next = await loadPage(items.length);
      if (turn === first.started()) setRest({ of, items: [...(more?.items ?? []), ...next.items], total: next.total });
    } catch {
      // the rows stay; reaching the end again asks again
    } finally {
      running.current = false;
      setLoadingMore(false);
    }
  };
  const { error, refreshing, reload } = first;
  return { items, total: total ?? 0, error, refreshing, loadingMore, reload, loadMore };
}

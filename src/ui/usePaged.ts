import { useRef, useState } from 'react';
import { useFresh } from './useFresh';

type Page<T> = { items: T[]; total?: number };

const idOf = (row: unknown) => (row as { id?: unknown }).id ?? row;

/** Both pages. A row that has moved on to the next page, since a new one came in above it, stays where it was. */
function joined<T>(rows: T[], next: T[]): T[] {
  const known = new Set(rows.map(idOf));
  const added = next.filter((row) => !known.has(idOf(row)));
  return added.length > 0 ? [...rows, ...added] : rows; // the same rows again: the list does not ask for more at once
}

/** A list that grows page by page as its end is reached. Another `key` is another list. */
export function usePaged<T>(
  loadPage: (offset: number) => Promise<Page<T>>,
  key: string,
  o: { errorText?: (e: unknown) => string } = {},
) {
  const first = useFresh(() => loadPage(0), { question: key, ...o });
  // All rows so far, with the first page that they begin with: a new first page drops them.
  const [grown, setGrown] = useState<(Page<T> & { from: Page<T> }) | null>(null);
  const [loadingMore, setLoadingMore] = useState(false);
  const running = useRef<number | null>(null); // the first-page load whose next page is on its way
  const shown = grown && grown.from === first.data ? grown : first.data;

  const loadMore = async () => {
    const from = first.data;
    const turn = first.started();
    if (running.current === turn || !from || !shown) return;
    if (shown.items.length >= (shown.total ?? Number.POSITIVE_INFINITY)) return;
    running.current = turn;
    setLoadingMore(true);
    try {
      const { items, total } = await loadPage(shown.items.length);
      if (turn === first.started()) setGrown({ from, items: joined(shown.items, items), total });
    } catch {
      // the rows stay; reaching the end again asks again
    } finally {
      if (running.current === turn) {
        running.current = null;
        setLoadingMore(false);
      }
    }
  };
  const { error, refreshing, reload } = first;
  return { items: shown?.items ?? null, total: shown?.total ?? 0, error, refreshing, loadingMore, reload, loadMore };
}

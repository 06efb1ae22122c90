import { useLayoutEffect, useRef, useState } from 'react';
import { errorText as anyErrorText } from './errors';
import { useFresh } from './useFresh';

type Page<T> = { items: T[]; total?: number };

const idOf = (row: unknown) => (row as { id?: unknown }).id ?? row;

/** Both pages. A row that has moved on to the next page, since a new one came in above it, stays where it was. */
function joined<T>(rows: T[], next: T[]): T[] {
  const known = new Set(rows.map(idOf));
  const added = next.filter((row) => !known.has(idOf(row)));
  return added.length > 0 ? [...rows, ...added] : rows; // the same rows again: the list does not ask for more at once
}

type Options = {
  /** False: no reload when the screen is returned to. */
  focus?: boolean;
  errorText?: (e: unknown) => string;
};

/** A list that grows page by page as its end is reached. Another `key` is another list; without `loadPage` it rests. */
export function usePaged<T, P extends Page<T> = Page<T>>(
  loadPage: ((offset: number) => Promise<P & Page<T>>) | null,
  key: string,
  { errorText = anyErrorText, focus }: Options = {},
) {
  const first = useFresh(loadPage && (() => loadPage(0)), { question: key, focus, errorText });
  // All rows so far, with the first page that they begin with: a new first page drops them.
  const [grown, setGrown] = useState<{ from: P; page: P & Page<T> } | null>(null);
  const [failed, setFailed] = useState<{ from: P; error: string } | null>(null);
  const [growing, setGrowing] = useState<P | null>(null); // the first page whose next one is on its way
  const running = useRef<number | null>(null); // the same by its turn, at once
  const shown = grown && grown.from === first.data ? grown.page : first.data;

  const loadMore = async () => {
    const from = first.data;
    const turn = first.started();
    if (!loadPage || running.current === turn || !from || !shown) return;
    if (shown.items.length >= (shown.total ?? Number.POSITIVE_INFINITY)) return;
    running.current = turn;
    setGrowing(from);
    setFailed(null);
    try {
      const page = await loadPage(shown.items.length);
      const isKnown = page.items.length > 0 && joined(shown.items, page.items) === shown.items;
      const top = isKnown ? (await loadPage(0)).items : []; // what has moved them on stands there
      const grow = (rows: T[]) => {
        const items = top.length > 0 ? joined(top, rows) : joined(rows, page.items);
        const isEnd = page.total !== undefined && items.length <= rows.length; // the total promises rows that never come
        return { from, page: { ...page, items: isEnd ? rows : items, ...(isEnd && { total: rows.length }) } };
      };
      if (turn === first.started()) setGrown((g) => grow(g?.from === from ? g.page.items : from.items));
    } catch (e) {
      setFailed({ from, error: errorText(e) }); // the rows stay; reaching the end again asks again
    } finally {
      if (running.current === turn) {
        running.current = null;
        setGrowing(null);
      }
    }
  };
  const now = useRef({ key, from: first.data });
  useLayoutEffect(() => {
    now.current = { key, from: first.data };
  });
  /** Changes the rows here and now, until the list loads again. */
  const change = (to: (row: T) => T) => {
    const { from, key: asked } = now.current;
    if (!from || asked !== key) return; // another list is shown by now
    setGrown((g) => {
      const page = g?.from === from ? g.page : from;
      return { from, page: { ...page, items: page.items.map(to) } };
    });
  };
  const { error, refreshing, reload } = first;
  return {
    items: shown?.items ?? null,
    total: shown?.total ?? 0,
    /** The last answer, for what it tells besides its rows. */
    page: shown,
    error,
    /** Why a further page did not come. */
    moreError: failed && failed.from === first.data ? failed.error : null,
    refreshing,
    loadingMore: growing !== null && growing === first.data,
    reload,
    loadMore,
    change,
  };
}

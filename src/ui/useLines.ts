import { useLayoutEffect, useRef, useState } from 'react';

/**
 * The lines of a form. Scans and late answers change them, too, so each change starts from the newest ones. With the record
 * they come from as `source` they follow each newer answer until somebody has changed them, and again after a `reset`.
 */
export function useLines<L extends { key: string }>(start: () => readonly L[], source?: unknown) {
  const [kept, keep] = useState(() => ({ from: source, lines: start(), touched: false }));
  let shown = kept;
  if (source !== kept.from && !kept.touched) {
    shown = { from: source, lines: start(), touched: false };
    keep(shown);
  }
  const { lines } = shown;
  const now = useRef(lines);
  useLayoutEffect(() => {
    now.current = lines;
  }, [lines]);
  const change = (work: (lines: readonly L[]) => readonly L[]) => {
    now.current = work(now.current);
    const lines = now.current;
    keep(({ from }) => ({ from, lines, touched: true }));
  };
  return {
    lines,
    change,
    newest: () => now.current,
    patch: (key: string, fields: Partial<L>) =>
      change((all) => all.map((line) => (line.key === key ? { ...line, ...fields } : line))),
    remove: (key: string) => change((all) => all.filter((line) => line.key !== key)),
    reset: () => keep((k) => ({ ...k, touched: false })),
  };
}

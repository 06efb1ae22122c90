import { useLayoutEffect, useRef, useState } from 'react';
import { mergeRows } from '@/core/mergeRows';

/**
 * The lines of a form. Scans and late answers change them, too, so each change starts from the newest ones. With the record
 * they come from as `source` they follow each newer answer: what somebody has changed lies over it until a `reset`. They are
 * known again by their keys, and new ones by how they go out (`asSent`).
 */
export function useLines<L extends { key: string }>(
  start: () => readonly L[],
  source?: unknown,
  asSent?: (line: L) => object,
) {
  const [kept, keep] = useState(() => {
    const lines = start();
    return { from: source, filled: lines, lines, touched: false };
  });
  let shown = kept;
  if (source !== kept.from) {
    const filled = start();
    const lines = kept.touched ? mergeRows(kept.filled, kept.lines, filled, asSent) : filled;
    shown = { from: source, filled, lines, touched: kept.touched };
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
    keep((k) => ({ ...k, lines, touched: true }));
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

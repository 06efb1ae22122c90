import { useLayoutEffect, useRef, useState } from 'react';
import { useFill } from './useFill';

type Part = { showMine: (() => void) | null };
/** `showMine` of a form that keeps its lines apart. */
export const showMineOf = (head: Part, lines: Part): Part['showMine'] => {
  if (!head.showMine && !lines.showMine) return null;
  return () => {
    head.showMine?.();
    lines.showMine?.();
  };
};

/**
 * The lines of a form. Scans and late answers change them, too, so each change starts from the newest ones. With the record
 * they come from as `source` they follow each newer answer, as the rows of `useForm` do. They are known again by their keys,
 * and new ones by how they go out (`asSent`). `yields`: false where the source only proposes them.
 */
export function useLines<L extends { key: string }>(
  start: () => readonly L[],
  source: unknown = null,
  asSent: (line: L) => object = (line) => line,
  yields = true,
) {
  type Form = { lines: readonly L[] };
  const [first] = useState((): Form => ({ lines: start() }));
  const rows = { lines: asSent } as object;
  const { form, set, reset, showMine, hasTypedRows } = useFill(source, (): Form => ({ lines: start() }), first, false, {
    rows,
    yields,
  });
  const { lines } = form;
  const now = useRef(lines);
  useLayoutEffect(() => {
    now.current = lines;
  }, [lines]);
  const change = (work: (lines: readonly L[]) => readonly L[]) => {
    now.current = work(now.current);
    set({ lines: now.current });
  };
  return {
    lines,
    change,
    newest: () => now.current,
    patch: (key: string, fields: Partial<L>) =>
      change((all) => all.map((line) => (line.key === key ? { ...line, ...fields } : line))),
    remove: (key: string) => change((all) => all.filter((line) => line.key !== key)),
    reset,
    showMine,
    hasTypedRows,
  };
}

import { useRef, useState } from 'react';

/** The lines of a form. Scans and late answers change them, too, so each change starts from the newest ones. */
export function useLines<L extends { key: string }>(start: () => readonly L[]) {
  const [lines, setLines] = useState(start);
  const now = useRef(lines);
  const change = (work: (lines: readonly L[]) => readonly L[]) => {
    now.current = work(now.current);
    setLines(now.current);
  };
  return {
    lines,
    change,
    newest: () => now.current,
    patch: (key: string, fields: Partial<L>) =>
      change((all) => all.map((line) => (line.key === key ? { ...line, ...fields } : line))),
    remove: (key: string) => change((all) => all.filter((line) => line.key !== key)),
  };
}

import { inAzOrder } from '@/ui/azOrder';
import type { AvtoPartRow } from '../parts';

/** A part as the search lists it: what can replace it stands below it. */
export type ListedPart = { part: AvtoPartRow; isAnalogue: boolean };

export function grouped(rows: readonly AvtoPartRow[]): ListedPart[] {
  const groups = new Map<string, AvtoPartRow[]>();
  for (const row of rows) {
    const key = row.group ?? row.id;
    const there = groups.get(key);
    if (there) there.push(row);
    else groups.set(key, [row]);
  }
  return [...groups].flatMap(([key, parts]) => {
    const head = parts.find((part) => part.id === key) ?? parts[0];
    const others = parts.filter((part) => part !== head);
    return [{ part: head, isAnalogue: false }, ...others.map((part) => ({ part, isAnalogue: true }))];
  });
}

/** A VIN has no I, O and Q, which look like digits. */
export const isVin = (code: string) => /^[0-9A-HJ-NPR-Z]{17}$/.test(code);

/** The bin of parts that lie in none. */
export const NO_BIN = '—';
const binOf = ({ bin }: AvtoPartRow) => bin || NO_BIN;

export const binsOf = (rows: readonly AvtoPartRow[]) => [...new Set(rows.map(binOf))].sort();

/** The parts that lie in a bin, or all, bin by bin. Those without one come last. */
export function inBins(rows: readonly AvtoPartRow[], bin: string | null): AvtoPartRow[] {
  const there = inAzOrder(
    rows.filter((row) => bin === null || binOf(row) === bin),
    (row) => row.name,
  );
  return inAzOrder(there, (row) => row.bin || '~');
}

import { inScope } from '@/core/scope';
import type { StockCount } from '../counts';
import type { CountRow } from './rows';

/*
 * What the phone knows of its counts, in the local database: a record for each product, so that a keystroke writes one
 * of them, and a head for the count. The clerk stands in a cellar, and the battery is old.
 */

export type KeptRow = {
  /** Null: taken out of the count. */
  row: CountRow | null;
  /** Orders the rows: the greatest stands first. */
  at: number;
  /** For what the server may not have yet: the quantities that it can hold unless somebody else has counted. */
  known: (number | null)[] | null;
};
export type KeptHead = {
  /** The count without its lines; null when not all of its rows are on the phone. */
  count: StockCount | null;
  /** A date that the server may not have yet. */
  date: string;
  /** Scanned, and not in the count. */
  codes: readonly string[];
};
export type Kept = { head: KeptHead | null; rows: Map<string, KeptRow> };

const START = 'count|';
const AFTER = 'count}';
const keyOf = (count: string, product = '') => `${START}${count}|${product}`;
const SLICE = 500; // so many are written out at a time: the screen moves in between

/** Writes rows and the head; null takes a row's record away. */
export async function keepRows(count: string, rows: readonly [string, KeptRow | null][], head?: KeptHead) {
  const gone = rows.filter(([, kept]) => kept === null).map(([product]) => keyOf(count, product));
  const there = rows.filter(([, kept]) => kept !== null);
  for (let i = 0; i === 0 || i < there.length; i += SLICE) {
    const records = there.slice(i, i + SLICE).map(([product, kept]) => [keyOf(count, product), JSON.stringify(kept)]);
    const last = i + SLICE >= there.length;
    if (last && head) records.push([keyOf(count), JSON.stringify(head)]);
    await inScope(async (tx) => {
      await tx.run(
        'INSERT OR REPLACE INTO meta (key, value) SELECT value ->> 0, value ->> 1 FROM json_each(?)',
        JSON.stringify(records),
      );
      if (last && gone.length > 0) {
        await tx.run('DELETE FROM meta WHERE key IN (SELECT value FROM json_each(?))', JSON.stringify(gone));
      }
    });
  }
}

export async function readKept(count: string): Promise<Kept> {
  const [from, to] = [keyOf(count), `${START}${count}}`];
  const found = await inScope((tx) =>
    tx.all<{ key: string; value: string }>('SELECT key, value FROM meta WHERE key >= ? AND key < ?', from, to),
  );
  const kept: Kept = { head: null, rows: new Map() };
  for (const { key, value } of found) {
    if (key === from) kept.head = JSON.parse(value);
    else kept.rows.set(key.slice(from.length), JSON.parse(value));
  }
  return kept;
}

/** The count is over, or the server has all of it. */
export const dropKept = (count: string) =>
  inScope((tx) => tx.run('DELETE FROM meta WHERE key >= ? AND key < ?', keyOf(count), `${START}${count}}`));

/** Of one count the phone keeps every row; of the others, what the server may not have. */
export const dropOtherCopies = (count: string) =>
  inScope(async (tx) => {
    const others = 'key > ? AND key < ? AND NOT (key >= ? AND key < ?)';
    const range = [START, AFTER, keyOf(count), `${START}${count}}`];
    await tx.run(
      `UPDATE meta SET value = json_set(value, '$.count', NULL) WHERE ${others} AND key LIKE '%|'`,
      ...range,
    );
    await tx.run(
      `DELETE FROM meta WHERE ${others} AND (value ->> 'known') IS NULL
        AND NOT (key LIKE '%|' AND (value ->> 'date' <> '' OR value ->> 'codes' <> '[]'))`,
      ...range,
    );
  });

/** The counts that open without the server. */
export async function keptCounts(): Promise<StockCount[]> {
  const found = await inScope((tx) =>
    tx.all<{ value: string }>("SELECT value FROM meta WHERE key > ? AND key < ? AND key LIKE '%|'", START, AFTER),
  );
  return found.map(({ value }) => (JSON.parse(value) as KeptHead).count).filter((count) => count !== null);
}

/** The counts of which the phone holds something that the server may not have. */
export async function countsWithUnsent(): Promise<Set<string>> {
  const found = await inScope((tx) =>
    tx.all<{ key: string }>(
      "SELECT key FROM meta WHERE key > ? AND key < ? AND ((value ->> 'known') IS NOT NULL OR value ->> 'date' <> '')",
      START,
      AFTER,
    ),
  );
  return new Set(found.map(({ key }) => key.split('|')[1]));
}

import { roundQty } from '@/ui/numbers';
import type { StockCount } from '../counts';
import type { KeptRow } from './kept';
import { type CountRow, countedOf, rowsOf } from './rows';

const isSame = (a: number | null, b: number | null) => a !== null && b !== null && roundQty(a) === roundQty(b);

/**
 * The server's count with what only this phone knows put into it. Where the server holds a quantity that this phone has
 * neither seen nor sent, somebody else has counted and is right; those rows are `left` out, as are all of a closed count.
 */
export function merge(count: StockCount, mine: Iterable<[string, KeptRow]>) {
  const all = new Map(rowsOf(count).map((row, i): [string, KeptRow] => [row.product_id, { row, at: -i, known: null }]));
  const left: CountRow[] = [];
  for (const [product, { row, at, known }] of mine) {
    if (!known) continue;
    const there = all.get(product);
    const theirs = there?.row ? countedOf(there.row) : null;
    if (count.status === 'draft' && (theirs === null || known.some((one) => isSame(one, theirs)))) {
      const system = there?.row?.system ?? row?.system ?? null;
      all.set(product, { row: row && { ...row, system }, at: at > 0 ? at : (there?.at ?? 0), known });
    } else if (row && countedOf(row) !== null && !isSame(countedOf(row), theirs)) left.push(row);
  }
  return { all, left: count.status === 'cancelled' ? [] : left };
}

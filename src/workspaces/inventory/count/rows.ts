import { isBadQty, num, numberOf, sumQty } from '@/ui/numbers';
import type { CountLineInput, StockCount } from '../counts';

/** One counted product as the screen holds it. */
export type CountRow = {
  product_id: string;
  name: string;
  unit: string;
  barcode: string;
  /** As typed; empty while it is not counted. */
  qty: string;
  /** What the server has at the place; null until a save has told it. */
  system: number | null;
  reason: string;
};

/** Not counted yet, or typed so that nobody can tell how much it is: "12,,5" must not write off the whole stock. */
export const isBlank = (text: string): boolean => text.trim() === '' || isBadQty(text);

/** A counted quantity; 0 for a blank one. */
export const parseNum = (text: string): number => (isBlank(text) ? 0 : Math.max(0, num(text)));

/** By how much the count differs from the books; null while one of the two is unknown. */
export const rowDiff = ({ qty, system }: CountRow): number | null =>
  system === null || isBlank(qty) ? null : Math.round((parseNum(qty) - system) * 1000) / 1000 + 0;

export const fmtDiff = (diff: number | null): string =>
  diff === null ? '—' : diff > 0 ? `+${diff}` : diff < 0 ? `−${-diff}` : '0';

/** What a row counts for the server. */
export const countedOf = ({ qty }: CountRow): number | null => (isBlank(qty) ? null : parseNum(qty));

export const toLines = (rows: readonly CountRow[]): CountLineInput[] =>
  rows.map((row) => ({
    product_id: row.product_id,
    counted_qty: countedOf(row),
    reason: row.reason.trim() || null,
  }));

/** The rows whose difference nobody has explained. */
export const missingReasons = (rows: readonly CountRow[]): CountRow[] =>
  rows.filter((row) => rowDiff(row) && row.reason.trim() === '');

export const unitsOf = (rows: readonly CountRow[]): number => sumQty(rows.map((row) => parseNum(row.qty)));

/** A figure of the server, which sends numbers and texts; null for none. */
export const figure = (value: string | number | null | undefined): number | null => {
  const n = numberOf(value, Number.NaN, Number.NaN);
  return Number.isNaN(n) ? null : n;
};

export const rowsOf = ({ lines = [] }: StockCount): CountRow[] =>
  lines.map((line) => {
    const counted = figure(line.counted_qty);
    return {
      product_id: line.product_id,
      name: line.product_name || '—',
      unit: line.unit ?? '',
      barcode: line.barcode ?? '',
      qty: counted === null ? '' : String(counted),
      system: figure(line.system_qty),
      reason: line.reason ?? '',
    };
  });

import type { StockCount } from '../counts';
import type { KeptRow } from './kept';
import { merge } from './merge';
import { type CountRow, fmtDiff, missingReasons, rowDiff, toLines } from './rows';

const row = (qty: string, system: number | null = 5, reason = ''): CountRow => ({
  product_id: 'p',
  name: 'Çay',
  unit: 'pcs',
  barcode: '',
  qty,
  system,
  reason,
});

test.each([
  ['2,5', 2.5, '−2.5'],
  ['6', 6, '+1'],
  ['5.0004', 5.0004, '0'],
  ['0', 0, '−5'],
  ['', null, '—'],
  ['12,,5', null, '—'], // sent as a 0 it would write off the whole stock
  ['1.2.3', null, '—'],
  [',', null, '—'],
  ['4760001234567', null, '—'], // a barcode that the scanner has typed there
])('"%s" counts as %s', (typed, counted, diff) => {
  expect(toLines([row(typed)])).toEqual([{ product_id: 'p', counted_qty: counted, reason: null }]);
  expect(fmtDiff(rowDiff(row(typed)))).toBe(diff);
});

test('only a difference needs a reason, and only a known one', () => {
  const rows = [row('3'), row('3', 5, ' '), row('3', 5, 'sınıb'), row('5'), row('', 5), row('3', null)];
  expect(missingReasons(rows)).toEqual(rows.slice(0, 2));
});

test.each([
  { server: null, known: [null], says: '7' }, // nobody else has counted
  { server: 5, known: [5], says: '7' }, // this phone has seen the 5
  { server: '6.000', known: [5, 6], says: '7' }, // or sent the 6, and the answer was lost
  { server: 9, known: [5, 6], says: '9', left: ['7'] }, // a colleague's
  { server: 7, known: [5, 6], says: '7' }, // both say the same
  { server: 5, known: [5], says: '5', left: ['7'], status: 'posted' as const },
  { server: 5, known: [5], says: '5', status: 'cancelled' as const },
])(
  'what the phone has counted meets what the server holds: %j',
  ({ server, known, says, left = [], status = 'draft' }) => {
    const line = { product_id: 'p', product_name: 'Çay', unit: null, barcode: null, system_qty: '4', reason: null };
    const count = { id: 'c', status, lines: [{ ...line, counted_qty: server }] } as StockCount;
    const mine: KeptRow = { row: row('7', null), at: 0, known };
    const merged = merge(count, [['p', mine]]);
    expect(merged.all.get('p')?.row).toMatchObject({ qty: says, system: 4 });
    expect(merged.left.map(({ qty }) => qty)).toEqual(left);
  },
);

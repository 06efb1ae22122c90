/*
 * Checks the order and sums of customerLines and the matching of plainSearch. Both tests read the
 * same customers and deposits, so a changed fixture can shift the expected ids in both.
 */
import type { DepositRow } from '@/workspaces/distribution/settlements';
import { customerLines, plainSearch } from './lines';

/**
 * Customers 1 and 2 owe the same, so the name decides and Çinar precedes Zirvə. The balance "x"
 * can't be read and counts as 0.
 */
const customers = [
  { id: '1', name: 'Zirvə', phone: '050', current_balance: '10' },
  { id: '2', name: 'Çinar', phone: '051', current_balance: '10' },
  { id: '3', name: 'Alma', phone: '052', current_balance: 'x' },
  { id: '4', name: null, phone: '053', current_balance: '99.5' },
];
const deposits = [
  { store_id: 'a', store_name: 'İNCİ Market', customer_id: '3', on_hand_qty: '0.1', value: '1.10' },
  { store_id: 'b', store_name: 'Işıq', customer_id: '3', on_hand_qty: '0.2', value: '2.20' },
] as DepositRow[];

// In plain floating point 0.1 + 0.2 gives 0.30000000000000004, so the exact 0.3 and 3.3 below also
// prove that the sums are rounded.
test('who owes most comes first, then by name; goods on deposit add up by customer', () => {
  const lines = customerLines(customers, deposits);
  expect(lines.map(({ id }) => id)).toEqual(['4', '2', '1', '3']);
  expect(lines[3]).toMatchObject({ debt: 0, depositQty: 0.3, depositValue: 3.3, stores: ['İNCİ Market', 'Işıq'] });
});

// The space after "ışıq " is trimmed away, but letters are not simplified, so "cinar" doesn't find
// Çinar.
test.each([
  ['inci', ['3']],
  ['ışıq ', ['3']],
  ['isiq', []], // only as it is written
  ['IŞIQ', ['3']],
  ['cinar', []],
  ['051', ['2']],
  ['', ['4', '2', '1', '3']],
])('"%s" finds %j', (query, found) => {
  const find = plainSearch(customerLines(customers, deposits), ({ name, phone, stores }) => [name, phone, ...stores]);
  expect(find(query).map(({ id }) => id)).toEqual(found);
});

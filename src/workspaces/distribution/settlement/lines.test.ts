import type { SettlementDetail, SettlementLine } from '../settlements';
import { draftOf, inMode, type LineDraft, type Mode, split, totalsOf } from './lines';

const line = (fields: Partial<SettlementLine> = {}): SettlementLine => ({
  id: 'l',
  product_id: 'p',
  product_name: 'Süd',
  unit: 'pcs',
  unit_price: '2.00',
  expected_qty: '10',
  counted_qty: null,
  sold_qty: null,
  returned_qty: null,
  return_reason: null,
  damaged_qty: null,
  damaged_action: null,
  shrinkage_qty: null,
  shrinkage_action: null,
  extra_qty: null,
  line_total: null,
  ...fields,
});
const typed = (of: SettlementLine, fields: Partial<LineDraft>) => ({ ...draftOf(of), ...fields });

test.each<[Mode, Partial<SettlementLine>, Partial<LineDraft>, object]>([
  ['sold', {}, { sold: '4', returned: '2', damaged: '1' }, { counted: 3, billed: 4, over: false }],
  ['sold', { damaged_action: 'bill' }, { sold: '4', returned: '2', damaged: '1' }, { billed: 5 }],
  ['sold', { expected_qty: '5' }, { sold: '6' }, { counted: 0, over: true }],
  ['shelf', { expected_qty: '0.3' }, { counted: '0.1', returned: '0.2' }, { sold: 0, over: false }],
  ['shelf', {}, { counted: '12' }, { sold: 0, over: true }],
  ['sold', { expected_qty: '2.3' }, { sold: '1.3', lost: '1' }, { counted: 0, over: false }],
])('in "%s" mode %o with %o gives %o', (mode, fields, draft, figures) => {
  const one = line(fields);
  expect(split(one, typed(one, draft), mode)).toMatchObject(figures);
});

test('the same count is typed either way', () => {
  const one = line();
  const shelf = inMode([one], { l: typed(one, { sold: '4' }) }, 'sold');
  expect(shelf.l.counted).toBe('6');
  expect(inMode([one], shelf, 'shelf').l.sold).toBe('4');
  expect(inMode([one], { l: typed(one, { sold: '4..5' }) }, 'sold').l.counted).toBe('4..5'); // still to be corrected
});

test('a refill follows the sale until it is typed', () => {
  expect(draftOf(line({ counted_qty: '5', sold_qty: '5', extra_qty: '5' })).extra).toBe('');
  expect(draftOf(line({ counted_qty: '5', sold_qty: '5', extra_qty: '0' })).extra).toBe('0');
});

test('the bill is rounded once, as the server does it', () => {
  const lines = [line({ unit_price: '19.61' }), line({ id: 'm', unit_price: '8.84' })];
  const drafts = { l: typed(lines[0], { sold: '1.5' }), m: typed(lines[1], { sold: '7' }) };
  const totals = totalsOf({ lines } as SettlementDetail, drafts, true, 'sold');
  expect(totals).toMatchObject({ billed: 91.3, refilled: 8.5, noReason: null, unreadable: null });
  const bad = { ...drafts, l: typed(lines[0], { sold: '4..5' }) };
  expect(totalsOf({ lines } as SettlementDetail, bad, true, 'sold').unreadable).toBe('Süd');
  const hidden = { ...drafts, l: { ...drafts.l, extra: '4..5' } }; // a refill that is off is not sent
  expect([true, false].map((on) => totalsOf({ lines } as SettlementDetail, hidden, on, 'sold').unreadable)).toEqual([
    'Süd',
    null,
  ]);
});

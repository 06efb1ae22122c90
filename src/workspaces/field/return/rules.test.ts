import { allocate, buildGroups, notWhole, type ReturnableLine, refundFor, splitBySale } from './rules';

const line = (id: string, remaining: number | string, more: Partial<ReturnableLine> = {}): ReturnableLine => ({
  sale_id: `sale ${id}`,
  sale_line_id: id,
  sale_ts: `2026-03-0${id}T10:00:00Z`,
  product_id: 'tea',
  product_name: 'Çay',
  is_gift: false,
  remaining,
  unit_refund: '2.00',
  tender_types: ['cash'],
  open_debt: '0',
  whole_only: false,
  ...more,
});

test.each([
  ['over several sales, the newest first', [line('3', 2), line('2', 3), line('1', 5)], 6, null, '3:2 2:3 1:1', 0],
  ['more than there is', [line('1', 5), line('2', '3'), line('3', 2)], 12, null, '3:2 2:3 1:5', 2],
  ['next to nothing', [line('1', 5)], 0.0004, null, '', 0],
  ['a gift last', [line('2', 1, { is_gift: true }), line('1', 1)], 2, null, '1:1 2:1', 0],
  ['from the chosen line on', [line('2', 1, { is_gift: true }), line('1', 1)], 1, '2', '2:1', 0],
])('%s', (_, lines, wanted, start, expected, short) => {
  const found = allocate(lines, wanted, start);
  expect(found.allocs.map((one) => `${one.line.sale_line_id}:${one.qty}`).join(' ')).toBe(expected);
  expect(found.short).toBe(short);
});

test.each([
  [[], 'cash'],
  [['card'], 'card'],
  [['card', 'cash'], 'cash'],
  [['partner_credit', 'internal_credit'], 'credit'],
])('what was paid with %j goes back as %s', (tender_types, how) => {
  expect(refundFor(line('1', 1, { tender_types }))).toBe(how);
});

test.each([
  ['auto', 10, 10, 20, 'cash'],
  ['auto', 0, 0, 30, 'cash'],
  ['auto', 50, 30, 0, 'cash'],
  ['credit', 10, 30, 0, 'credit'],
] as const)('of 30 bought on credit, returned as %s with %d owed', (method, open_debt, debt, money, how) => {
  const allocs = [{ line: line('1', 15, { tender_types: ['credit'], open_debt }), qty: 15 }];
  expect(splitBySale(allocs, method).get('sale 1')).toMatchObject({ total: 30, debt, money, how });
  expect(buildGroups(allocs, method)[0]).toMatchObject({ refund_method: how, debt_first: method === 'auto' });
});

test('gifts go back only with goods of their sale, in the quantity that was named', () => {
  const allocs = [
    { line: line('1', 5), qty: 0.1 },
    { line: line('1', 5), qty: 0.2 },
  ];
  const [group, ...more] = buildGroups(allocs, 'cash', {
    'sale 1': [{ sale_line_id: 'gift', qty: '1,5' }],
    'sale 2': [{ sale_line_id: 'other', qty: 1 }],
  });
  expect(group.lines.map(({ sale_line_id, qty }) => `${sale_line_id} ${qty}`)).toEqual(['1 0.3', 'gift 1.5']);
  expect(more).toEqual([]);
  const whole = [line('1', 5, { whole_only: true })];
  expect(['2.5', '3', ''].map((qty) => notWhole(whole, qty))).toEqual([true, false, false]);
});

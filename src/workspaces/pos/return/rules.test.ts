import type { Sale, SaleLineRecord } from '../till';
import {
  type Entries,
  everything,
  likelyMethod,
  lineFigures,
  noEntry,
  type ReturnForm,
  returnedBefore,
  returnFigures,
  returnInput,
  stepped,
} from './rules';

const line = (id: string, fields: Partial<SaleLineRecord> = {}): SaleLineRecord => ({
  id,
  product_id: `p ${id}`,
  product_name: id,
  qty: '3.000',
  unit_price: '10.00',
  line_discount: '3.00',
  line_total: '27.00',
  is_gift: false,
  ...fields,
});
const sale = (lines: SaleLineRecord[], types = ['cash']) =>
  ({ lines, tenders: types.map((type) => ({ type, amount: 1 })) }) as Sale;
const entries = (of: Record<string, string>): Entries =>
  Object.fromEntries(Object.entries(of).map(([id, qty]) => [id, { ...noEntry, qty }]));

test.each([
  ['', 1, { left: 2, taken: 0, over: false }],
  ['2.0004', 1, { taken: 2.0004, over: false }],
  ['2.001', 1, { over: true }],
  ['.', 1, { taken: 0, over: false }],
  ['1.2.3', 1, { taken: 0, over: false }],
  ['1', 3.5, { left: 0, over: true }],
  ['2.', 0, { taken: 2, net: 9 }],
  ['4760001234564', 0, { taken: 0, over: true }], // a scanner's
  ['1.54760012300017', 0, { taken: 0, over: true }],
])('of three sold, "%s" comes back after %s', (text, back, figures) => {
  expect(lineFigures(line('a'), back, text)).toMatchObject(figures);
});

test.each([
  ['0.4', -1, 5, '0'],
  ['2', 1, 2.5, '2.5'],
  ['.', 1, 2, '1'],
  ['0.1', 1, 2, '1.1'],
  ['9', -1, 2, '8'],
] as const)('from "%s" a step of %s with %s left gives %s', (from, by, left, to) => {
  expect(stepped(from, by, left)).toBe(to);
});

test.each([
  [['cash'], 'cash'],
  [['card'], 'card'],
  [['credit'], 'store_credit'],
  [['partner_credit'], 'cash'],
  [['card', 'card'], 'cash'],
])('a sale paid by %s is paid back by %s at first', (types, method) => {
  expect(likelyMethod(sale([], types))).toBe(method);
});

test('the whole rest of a sale', () => {
  const lines = [line('a'), line('b'), line('c', { qty: 1, unit_price: 2, line_discount: 0 })];
  const back = returnedBefore([
    { id: '1', lines: [{ sale_line_id: 'a', qty: '1.5' }] },
    {
      id: '2',
      lines: [
        { sale_line_id: 'a', qty: 1 },
        { sale_line_id: 'b', qty: '3' },
      ],
    },
  ]);
  const rest = everything(sale(lines), back, entries({ b: '3', c: '0.5' }));
  expect(lines.map(({ id }) => rest[id].qty)).toEqual(['0.5', '', '1']);
  expect(returnFigures(sale(lines), back, rest)).toEqual({ refund: 6.5, none: false, over: false, allReturned: false });
  expect(returnFigures(sale(lines), { a: 2.999, b: 3, c: 1 }, {})).toMatchObject({ allReturned: true, none: true });
  expect(returnFigures(sale([]), {}, {}).allReturned).toBe(false);
});

const form: ReturnForm = { entries: {}, method: 'card', reason: ' ', day: '2026-05-04', gift: 'ask', giftNote: 'x' };

test('a return sends the lines that come back, with what was chosen for them', () => {
  const chosen: Entries = {
    a: { qty: '2', condition: 'damaged', reason: 'expired', toStock: true },
    b: { qty: '0', condition: 'sellable', reason: null },
    c: { qty: '1.50', condition: 'sellable', reason: null },
  };
  const lines = [line('c', { line_discount: 0, unit_price: 3.85 }), line('a'), line('b')];
  expect(returnInput(sale(lines), { ...form, entries: chosen }, '1357')).toEqual({
    refund_method: 'card',
    reason: null,
    admin_passcode: '1357',
    gift_decision: 'ask',
    gift_note: null,
    doc_date: '2026-05-04',
    lines: [
      {
        sale_line_id: 'c',
        product_id: 'p c',
        qty: '1.5',
        unit_price: '3.85',
        line_total: '5.78',
        condition: 'sellable',
        return_reason: null,
      },
      {
        sale_line_id: 'a',
        product_id: 'p a',
        qty: '2',
        unit_price: '10',
        line_total: '18.00',
        condition: 'damaged',
        return_to_stock: true,
        return_reason: 'expired',
      },
    ],
  });
  expect(returnInput(sale([]), { ...form, gift: 'keep', giftNote: ' qaldı ' }, null).gift_note).toBe('qaldı');
});

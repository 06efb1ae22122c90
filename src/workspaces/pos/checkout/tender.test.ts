import { ApiError } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { buildTenders, emptySplit, onSplit, type Payment, press, splitSums, suggestedTenders } from './tender';
import { creditBlockReason, saleErrorText } from './texts';

beforeAll(() => initI18n());

const payment = (more: Partial<Payment>): Payment => ({
  due: 100,
  received: 0,
  split: emptySplit,
  bankAccount: 'bank',
  terminalRef: '',
  partner: { partner_id: 'p', term_months: 12, cash_part: '', contract_no: '' },
  internal: { down_payment: '', months: '6', rate_pct: '', first_due: '' },
  ...more,
});

test.each([
  ['0 5', '5'],
  ['. 5 0 1', '0.50'],
  ['1 2 3 4 5 6 7 8 9 0', '123456789'],
  ['1 . . 5 back', '1.'],
  ['back', ''],
])('the keys %s give "%s"', (keys, text) =>
  expect(keys.split(' ').reduce((now, key) => press(now, key), '')).toBe(text),
);

test.each([
  [12.3, [13, 15, 20, 50]],
  [100, [100, 200, 500, 1000]],
  [7000, [7000, 8000, 10_000]],
  [0, []],
])('for %s the notes %j are likely', (due, notes) => expect(suggestedTenders(due)).toEqual(notes));

test('each entry of a split payment leaves the rest to the next', () => {
  const first = onSplit(emptySplit, 'cash', '60', 100, true);
  expect(first).toEqual({ cash: '60', card: '40.00', account: '' });
  expect(onSplit(first, 'card', '30.', 100, true)).toEqual({ cash: '60', card: '30.', account: '10.00' });
  expect(onSplit(first, 'card', '30', 100, false).account).toBe('');
});

test.each([
  [{ cash: '60', card: '50', account: '' }, true, ['cash 50', 'card 50'], 10],
  [{ cash: '', card: '60', account: '60' }, false, [], 0],
  [{ cash: '33.333', card: '33.333', account: '33.334' }, false, [], 0],
  [{ cash: '24761000014423', card: '100.00', account: '' }, false, [], 0],
  [{ cash: '33.34', card: '33.33', account: '33.33' }, true, ['cash 33.34', 'card 33.33', 'credit 33.33'], 0],
])('the split %j is enough: %s', (split, ready, parts, change) => {
  expect(splitSums(split, 100).ready).toBe(ready);
  if (!ready) return;
  const built = buildTenders('split', payment({ split }));
  expect([built.tenders.map(({ type, amount }) => `${type} ${amount}`), built.change]).toEqual([parts, change]);
});

test('a part paid now and the rest on credit make up the whole sale', () => {
  const partner = { partner_id: 'p', term_months: 12, cash_part: '20.5', contract_no: ' K-7 ' };
  expect(buildTenders('partner', payment({ partner })).tenders).toEqual([
    { type: 'cash', amount: 20.5 },
    { type: 'partner_credit', amount: 79.5, partner_id: 'p', term_months: 12, contract_no: 'K-7', reference: 'K-7' },
  ]);
  expect(buildTenders('internal', payment({})).tenders).toEqual([
    { type: 'internal_credit', amount: 100, months: 6, rate_pct: 0 },
  ]);
});

test.each([
  [null, 'Nisyə üçün'],
  [{ id: 'c', status: 'blocked' as const }, 'bloklanıb'],
  [{ id: 'c', overdue_amount: '12.5' }, '12,50'],
  [{ id: 'c', available_credit: '49.99' }, '49,99'],
  [{ id: 'c', available_credit: 50, overdue_amount: 0 }, null],
])('the customer %j may owe 50: %s', (customer, why) => {
  const reason = creditBlockReason(customer, 50);
  if (why === null) expect(reason).toBeNull();
  else expect(reason).toContain(why);
});

test('a refused sale says what is missing', () => {
  const items = [{ name: 'Süd', have: 2, need: 5 }, { name: 'Çay' }];
  const refused = (detail: object) => new ApiError(409, 'Alınmadı', '', detail as never);
  expect(saleErrorText(refused({ code: 'insufficient_stock', items })).lines).toEqual([
    'Süd: 2 var, 5 lazımdır',
    'Çay: 0 var, 0 lazımdır',
  ]);
  expect(saleErrorText(refused({ code: 'new_reason' })).lines).toEqual(['Alınmadı']);
});

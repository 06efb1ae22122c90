import { initI18n, setLanguage } from '@/i18n/i18n';
import {
  amountOf,
  asFraction,
  asPercent,
  dotted,
  isBadAmount,
  isBadCost,
  isBadMoney,
  isBadNumber,
  isBadQty,
  isNoNumber,
  keepDigits,
  keepNumber,
  numberOf,
  roundMoney,
  roundQty,
  sumMoney,
  sumQty,
} from './numbers';

test.each([
  ['1,5', 1.5],
  [' 2.50 ', 2.5],
  ['-3', -3],
  ['.5', 0.5],
  ['1e3', 1000],
  ['', 7],
  [null, 7],
  ['1,234,5', 9],
  ['0x10', 9],
  ['12 kg', 9],
  ['1 000', 9],
  ['Infinity', 9],
  [12, 12],
  [Number.NaN, 9],
])('the number of %j', (text, n) => {
  expect(numberOf(text, 7, 9)).toBe(n);
});

test('the first comma becomes a point', () => {
  expect(dotted(' 1,2,3 ')).toBe('1.2,3');
  expect(dotted(undefined)).toBe('');
});

test.each([
  ['1,5 ₼', {}, '1.5'],
  ['1,2,3', {}, '1.23'],
  ['1.2.3', {}, '1.2.3'],
  ['-4', {}, '4'],
  ['-4,5', { minus: true }, '-4.5'],
  ['1,5', { comma: 'keep' }, '1,5'],
  ['-1 250,5 ₼.', { comma: 'keep' }, '1250,5.'],
  ['1,2,3', { comma: 'all' }, '1.2.3'],
  ['1,2,3', { comma: 'all', decimals: Number.POSITIVE_INFINITY }, '1.23'],
  ['12,3456', { decimals: 2 }, '12.34'],
  ['1.2.34', { decimals: 2 }, '1.23'],
  ['12', { decimals: 2 }, '12'],
  ['1 000,50', { decimals: 2 }, '1000.50'],
  [',5', { decimals: 2 }, '.5'],
  ['abc', { decimals: 2 }, ''],
] as const)('typing %j with %j keeps %j', (text, rule, kept) => {
  expect(keepNumber(text, rule)).toBe(kept);
});

test('digits only, no more than asked for', () => {
  expect(keepDigits('+994 (50) 123')).toBe('99450123');
  expect(keepDigits('12-34-56', 4)).toBe('1234');
});

test.each([
  ['', false],
  [' ', false],
  ['0', false],
  ['12,5', false],
  ['1,234', false],
  ['.', true],
  ['1.2.3', true],
  ['1,234.50', true],
  ['12,,5', true],
  ['24761000014423', true], // a scanner's, behind a typed 2
])('%j is no number: %s', (text, bad) => expect([isBadNumber(text), isBadMoney('1', text)]).toEqual([bad, bad]));

test('a barcode behind typed decimals is no amount, a cost has as many decimals as it needs', () => {
  const reckoned = '2.3600000000000003';
  expect(['1.54761000000204', '1.47612345', '0.123456', reckoned].map((text) => isBadMoney(text))).toEqual([
    ...[true, true, false, false],
  ]);
  expect(isBadCost('3.3333333333333335')).toBe(false);
});

test.each([
  ['1.54760012300017', true], // 1.5, and then a scanner's
  ['12,54760000000123', true],
  ['1.547612345', true],
  ['47612345', true],
  ['0.0125', false],
  ['0.12500000000', false],
  ['2.1999999999999997', false], // what 2.3 − 0.1 leaves
  ['0.10000000000002274', false],
  ['12245.499999999998', false],
])('%j is no quantity: %s', (text, bad) => expect(isBadQty(text)).toBe(bad));

test.each([
  ['en', '1,234', 'number money amount'],
  ['en', '1.234', 'amount'], // where the field has made the comma a point
  ['en', '12,5', ''],
  ['en', '0,125', ''],
  ['az', '12.000', 'money amount'],
  ['az', '-1.250', 'money amount'],
  ['az', '149.999', ''],
  ['az', '0.500', ''],
  ['az', '1,250', ''],
  ['ru', '12.000', ''],
] as const)('in %s thousands may be written as %s, which is no %s', async (lang, text, bad) => {
  await initI18n();
  await setLanguage(lang);
  expect([isBadNumber(text), isBadMoney(text), isBadAmount(text), isNoNumber(text)]).toEqual([
    ...['number', 'money', 'amount'].map((kind) => bad.includes(kind)),
    false,
  ]);
  await setLanguage('az');
});

test.each([
  ['12,345', 12.35],
  ['', 0],
  ['1.234,50', 0],
  ['-3', -3],
])('the amount %j is %d', (text, amount) => expect(amountOf(text)).toBe(amount));

test('binary fractions do not show in what is rounded', () => {
  expect([0.75 * 1.7, 1.005, -1.005, -0.001, 1.2749].map(roundMoney)).toEqual([1.28, 1.01, -1.01, 0, 1.27]);
  expect([0.1 + 0.2, 1.0005].map(roundQty)).toEqual([0.3, 1.001]);
  expect(sumMoney(Array(10).fill(0.1005))).toBe(1.01);
  expect(sumMoney([1e12, '0.01', -1e12, null, 'x'])).toBe(0.01);
  expect(sumQty(Array(100_000).fill('0.001'))).toBe(100);
});

test.each([
  ['12.5', '0.125'],
  ['33.3', '0.333'],
  ['100', '1'],
  ['1250', '12.5'],
  ['0.07', '0.0007'],
])('%s per cent is %s, and back', (percent, fraction) => {
  expect([asFraction(percent), asPercent(fraction)]).toEqual([fraction, percent]);
});

test('a percentage is read with a comma, and a stored one without its zeros', () => {
  expect([asFraction('33,3'), asFraction(''), asPercent('0.1400'), asPercent(0.005), asPercent(null)]).toEqual([
    ...['0.333', '0', '14', '0.5', ''],
  ]);
});

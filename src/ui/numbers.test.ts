import { dotted, keepDigits, keepNumber, numberOf } from './numbers';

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
  ['1,2,3', { comma: 'all' }, '1.2.3'],
  ['1,2,3', { comma: 'all', decimals: Number.POSITIVE_INFINITY }, '1.23'],
  ['12,3456', { decimals: 2 }, '12.34'],
  ['1.2.34', { decimals: 2 }, '1.23'],
  ['12', { decimals: 2 }, '12'],
] as const)('typing %j with %j keeps %j', (text, rule, kept) => {
  expect(keepNumber(text, rule)).toBe(kept);
});

test('digits only, no more than asked for', () => {
  expect(keepDigits('+994 (50) 123')).toBe('99450123');
  expect(keepDigits('12-34-56', 4)).toBe('1234');
});

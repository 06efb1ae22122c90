import { parseSet, pickDefault, previewBonus } from './rates';

test.each([
  ['10%, 12 %; 15/ 20', ['10', '12', '15', '20']],
  ['10, abc, 12', ['10', '12']],
  ['12,5', ['12', '5']],
  ['10%%', []],
  ['5, 5', ['5', '5']],
  ['10.0 07 .5', ['10', '7', '0.5']],
  ['', []],
])('"%s" names the rates %j', (text, rates) => expect(parseSet(text)).toEqual(rates));

test('the default is the chosen rate while the set has it, else the first', () => {
  expect(pickDefault(['10', '12.5'], '12.50')).toBe('12.50');
  expect(pickDefault(['10', '12.5'], '15')).toBe('10');
  expect(pickDefault([], '15')).toBeNull();
});

test.each([
  ['month', '201', 2.5, '', 5.03],
  ['rate', 100, null, '12.5', 12.5],
  ['rate', '-33.30', 5, '5', -1.67],
  ['amount', 100, 5, '-25', -25],
  ['rate', 100, 5, '1..2', Number.NaN],
] as const)('in the mode "%s" %s at %s or %s earns %s', (mode, base, month, typed, bonus) =>
  expect(previewBonus(mode, base, month, typed)).toBe(bonus),
);

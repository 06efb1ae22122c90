import { changedFields, sameFields, sameTerms } from './sameFields';

test.each([
  ['an amount with and without its zeros', { amount: '500.00' }, { amount: '500' }, true],
  ['another amount', { amount: '500.00' }, { amount: '500.5' }, false],
  ['nothing, however it is said', { note: null }, { note: '' }, true],
  ['a note that is missing', { note: null }, { note: 'x' }, false],
  ['what the record does not tell', { name: 'A' }, { name: 'A', pin: '1234' }, true],
  ['lists', { steps: [{ years: '5.00', days: 2 }] }, { steps: [{ years: '5', days: '2' }] }, true],
  ['a list with one more', { steps: [{ years: '5', days: 2 }] }, { steps: [] }, false],
])('%s', (_, there, sent, same) => expect(sameFields(there, sent)).toBe(same));

test('only what somebody has changed counts as changed', () => {
  const before = { qty: '1.00', tags: ['x'], note: null };
  expect(changedFields(before, { qty: '1', tags: ['y'], note: null })).toEqual({ tags: ['y'] });
  expect(changedFields<{ note?: string | null }>({}, { note: '' })).toEqual({});
  expect(changedFields({ phone: '501234567' }, { phone: '0501234567' })).toEqual({ phone: '0501234567' });
});

test.each([
  ['numbers with their zeros', [{ total: '5.00' }, '-0.0'], [{ total: 5 }, 0], true],
  ['a phone number', { phone: '0501234567' }, { phone: '501234567' }, false],
  ['a field that is missing', { note: null, lines: [] }, {}, true],
  [
    'rows in another order',
    [
      8,
      [
        ['tea', 1],
        ['milk', 2],
      ],
    ],
    [
      8,
      [
        ['milk', '2'],
        ['tea', '1'],
      ],
    ],
    true,
  ],
  ['names in another order', { approvers: ['a', 'b'] }, { approvers: ['b', 'a'] }, true],
  ['another name', { approvers: ['a', 'b'] }, { approvers: ['b', 'c'] }, false],
  ['from and to changed over', ['shop', 'depot'], ['depot', 'shop'], false],
  ['sums that have changed places', [100, 0], [0, 100], false],
])('whether two answers agree: %s', (_, one, other, same) => expect(sameTerms(one, other)).toBe(same));

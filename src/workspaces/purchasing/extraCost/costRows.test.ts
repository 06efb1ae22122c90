import { blankCostRow, costNumbersOk, costPayeesOk, costRowsPayload, nextKey } from './costRows';

const row = (change: object) => ({ ...blankCostRow(1, 'customs', 's'), ...change });

test.each([
  ['nothing typed', {}, []],
  ['the supplier himself', { amount: '12,5' }, [{ amount: 12.5, payee_id: null, currency_code: null }]],
  ['another payee', { amount: '10', payeeId: 'b' }, [{ payee_id: 'b' }]],
  ['VAT alone, without a payee', { vat: '1.8', payeeId: null }, [{ amount: 0, vat_amount: 1.8, payee_id: null }]],
  ['dollars', { amount: '5', currency: 'USD', label: '  ' }, [{ currency_code: 'USD', label: null }]],
])('%s', (_, change, costs) => {
  const sent = costRowsPayload([row(change)], 's');
  expect(sent).toHaveLength(costs.length);
  expect(sent).toMatchObject(costs);
});

test('what stops the save: an amount without a payee, an amount that is no number', () => {
  expect([
    costPayeesOk([row({ amount: '5', payeeId: null })]),
    costPayeesOk([row({ vat: '5', payeeId: null })]),
  ]).toEqual([false, true]);
  expect([costNumbersOk([row({ amount: '1.234,5,0' })]), costNumbersOk([row({ amount: '' })])]).toEqual([false, true]);
  expect([nextKey([]), nextKey([row({ key: 4 }), row({ key: 2 })])]).toEqual([1, 5]);
});

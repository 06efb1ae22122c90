import type { GlAccount } from '@/core/company/ledgerAccounts';
import { blankLine, bodyOf, type FormLine, onCards, precheck, withAmount } from './form';

const slot = { dimension_type_id: 'd', dimension_name: 'D', required: true, turnover_only: false };
const accounts = new Map(
  [
    { id: 'goods', code: '205', manual_posting: false, dimensions: [] },
    { id: 'costs', code: '721', manual_posting: true, dimensions: [{ ...slot, required: false }, slot] },
  ].map((one) => [one.id, one as unknown as GlAccount]),
);
const line = (fields: Partial<FormLine>): FormLine => ({ ...blankLine(), ...fields });
const debit = (text: string) => line({ debit: text });
const credit = (text: string) => line({ credit: text });

test.each([
  ['nothing', [blankLine()], { balanced: false, diff: 0 }],
  ['a part of a qəpik', [debit('100'), credit('99.996')], { balanced: true }],
  ['a qəpik', [debit('100'), credit('99.99')], { balanced: false, diff: 0.01 }],
  ['credit alone', [credit('5')], { balanced: false, diff: 5 }],
  [
    'thirds that the ledger rounds',
    [...Array(3).fill(debit('33.333')), credit('100')],
    { balanced: false, diff: 0.01 },
  ],
])('the balance of %s', (_, lines, result) => expect(precheck(lines, accounts)).toMatchObject(result));

test('control accounts and missing analytics are told', () => {
  const value = { id: 'v', name: null };
  const lines = [
    line({ account: 'goods' }),
    line({ account: 'costs', dims: [value, null] }),
    line({ account: 'goods' }),
  ];
  expect(precheck(lines, accounts)).toMatchObject({ controls: ['205'], gap: true });
  lines[1].dims = [null, value];
  expect(precheck(lines, accounts).gap).toBe(false);
});

test.each([
  ['12.5', { debit: '12.5', credit: '' }],
  ['0', { debit: '0' }],
  ['1.2.3', { debit: '1.2.3' }],
])('a debit of "%s" leaves or empties the credit', (text, fields) => expect(withAmount('debit', text)).toEqual(fields));

test('sent are the lines with an account and an amount, and errors find their cards', () => {
  const lines = [
    blankLine(),
    line({
      account: 'costs',
      debit: '10.005',
      description: ' a ',
      dims: [null, { id: 'v', name: 'V' }],
      campaign: 'c',
    }),
    credit('3'),
    line({ account: 'gone', credit: '10.01', dims: [{ id: 'v', name: 'V' }] }),
  ];
  const body = bodyOf({ day: '', memo: ' m ', reason: ' ' }, lines, accounts, { action: 'post', today: '2026-03-04' });
  expect(body).toMatchObject({ entry_date: '2026-03-04', memo: 'm', reason: null });
  expect(body.lines).toMatchObject([
    { account_id: 'costs', debit: 10.01, credit: 0, description: 'a', dims: [null, 'v'], campaign_id: 'c' },
    { account_id: 'gone', debit: 0, credit: 10.01, description: null, dims: [] },
  ]);
  const errors = [
    { code: 'x', message: '', line: 2 },
    { code: 'y', message: '' },
  ];
  expect(onCards(errors, lines).map((error) => error.line)).toEqual([4, undefined]);
});

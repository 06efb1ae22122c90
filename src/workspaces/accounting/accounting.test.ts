import { initI18n } from '@/i18n/i18n';
import { closingText } from './balances';
import type { JournalEntry } from './entries';
import { actionsOf } from './journal/entryView';

beforeAll(() => initI18n());

const manual = { ref_type: 'manual', reversal_of_id: null };
const may = { posts: true, approves: true };
test.each([
  ['a posted manual entry', { ...manual, status: 'posted' }, may, ['unpost', 'reverse']],
  ['a posted document', { ...manual, ref_type: 'sale', status: 'posted' }, may, ['reverse']],
  ['a posted reversal', { ref_type: 'reversal', reversal_of_id: 'x', status: 'posted' }, may, []],
  ['one that waits', { ...manual, status: 'pending_approval' }, may, ['approve', 'reject']],
  ['one that waits, without the right', { ...manual, status: 'pending_approval' }, { ...may, approves: false }, []],
  ['a reversed one', { ...manual, status: 'reversed' }, may, []],
])('what may be done with %s', (_, entry, rights, actions) =>
  expect(actionsOf(entry as JournalEntry, rights)).toEqual(actions),
);

test.each([
  ['12.50', '0.00', 'Dt 12,50 ₼'],
  ['0.00', '3', 'Kt 3,00 ₼'],
  ['0.00', null, '—'],
])('a balance of %s and %s closes as "%s"', (closing_debit, closing_credit, text) =>
  expect(closingText({ closing_debit, closing_credit })).toBe(text),
);

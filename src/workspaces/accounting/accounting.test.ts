import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { startAs } from 'demo/user';
import { pressedIn } from '@/core/sendOnce';
import { i18n, initI18n } from '@/i18n/i18n';
import { closingText } from './balances';
import { closingStepAction, fetchClosing } from './closingSteps';
import { type EntryInput, type JournalEntry, saveJournal } from './entries';
import { actionsOf } from './journal/entryView';
import { setPeriodLock } from './periods';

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

describe('after a lost answer', () => {
  let company: Company;
  beforeEach(async () => {
    company = await startAs('owner');
  });
  const [year, month] = day(-40).split('-').map(Number);

  test('an entry whose date is changed before the next press is not posted twice', async () => {
    const before = company.tables.journal.length;
    const [one, two] = company.tables.accounts.filter(
      (account) => account.dimensions.length === 0 && account.manual_posting !== false && !account.is_group,
    );
    const line = { description: null, dims: [], cost_center_id: null, project_id: null, campaign_id: null };
    const entry: EntryInput = {
      entry_date: day(),
      memo: 'Düzəliş',
      reason: null,
      action: 'post',
      lines: [
        { ...line, account_id: one.id, debit: 7, credit: 0 },
        { ...line, account_id: two.id, debit: 0, credit: 7 },
      ],
    };
    const form = {};
    const press = (change: object) => pressedIn(form, () => saveJournal(null, { ...entry, ...change }));
    losesAnswer(company, '/accounting/journal', 'GET /accounting/journal');
    await expect(press({})).rejects.toThrow();
    company.faults.clear();
    await expect(press({ entry_date: day(-1) })).rejects.toThrow(/yazılıb/);
    expect(company.tables.journal).toHaveLength(before + 1);
  });

  test('a lock counts as set at the level that was sent', async () => {
    company.faults.next({ kind: 'drop', match: 'PUT /finance/period-locks' });
    const { modules } = await setPeriodLock(year, month, 'payroll', 'hard', ' Maaş verilib ');
    expect(modules.find((one) => one.module === 'payroll')).toMatchObject({ status: 'hard', reason: 'Maaş verilib' });
  });

  test('a step that a colleague has skipped is not called run', async () => {
    const { steps } = await fetchClosing({ year, month });
    const step = steps.find((one) => one.kind === 'check' && one.blocked_by.length === 0)!;
    const run = () => closingStepAction({ year, month, step, action: 'run' });
    const { fetch } = company;
    company.fetch = async (request) => {
      if (request.method !== 'POST') return fetch(request);
      company.fetch = fetch;
      const { url, headers } = request;
      const body = JSON.stringify({ reason: 'yoxdur' });
      await fetch(new Request(url.replace('/run', '/waive'), { method: 'POST', headers, body }));
      throw new Error('no answer');
    };
    await expect(run()).rejects.toThrow(i18n.t('mobile.common.booked.wait'));
    const soon = Date.now() + 2 * 60_000;
    jest.spyOn(Date, 'now').mockReturnValue(soon);
    await expect(run()).rejects.toThrow('Addımın statusu dəyişib.');
    jest.restoreAllMocks();
  });
});

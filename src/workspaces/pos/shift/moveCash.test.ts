import type { Company } from 'demo/company';
import type { Fault } from 'demo/faults';
import { MANAGER_PIN } from 'demo/pos/till';
import { signInAs, startCompany } from 'demo/testing';
import { getDb } from '@/core/db';
import { unsyncedJobs } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { setOnline } from '@/platform/twins/phone';
import { doOpenShift, useShiftStore } from '../shiftStore';
import type { CashAdjustment } from '../shifts';
import { requestManagerApproval } from '../till';
import { cashMover, NeedsManagerError } from './moveCash';

let company: Company;
beforeAll(() => initI18n());
beforeEach(async () => {
  network(true);
  company = startCompany();
});

const network = (online: boolean) => {
  setOnline(online);
  useSyncStore.getState().patch({ online });
};
async function openAs(key: string) {
  await signInAs(company, key);
  await settleScope();
  await (await getDb()).exec('DELETE FROM outbox');
  useShiftStore.getState().setShift(null);
  await doOpenShift({ location_id: company.tables.locations[1].id, opening_float: 100, opening_source: 'safe' });
}
const movement = (more: Partial<CashAdjustment> = {}): CashAdjustment => ({
  direction: 'in',
  amount: 20,
  reason: 'change_fund',
  reason_note: null,
  location_id: company.tables.locations[1].id,
  account: 'cash',
  expense_category_id: null,
  ...more,
});
const POST = 'POST /cash/adjustments';
const approval = () => requestManagerApproval(manager().phone, MANAGER_PIN, 'cash.write');
const manager = () => company.people.find((person) => person.key === 'manager') as { phone: string };

test.each<[string, Fault, string, booked: number, queued: number]>([
  ['is booked', { kind: 'dead', match: '/nothing' }, 'booked', 1, 0],
  ['is booked once although the answer was lost', { kind: 'drop', match: POST }, 'booked', 1, 0],
  ['waits on the phone when it never arrived', { kind: 'dead', match: POST }, 'queued', 0, 1],
  ['is not even tried while the server is silent', { kind: 'dead', match: '/shifts/current' }, 'queued', 0, 1],
])('cash put in %s', async (_, fault, outcome, booked, queued) => {
  await openAs('manager');
  company.faults.next(fault);
  company.faults.next({ kind: 'dead', match: '/sync/upload', times: 9 });
  expect(await cashMover()(movement())).toBe(outcome);
  expect(company.tables.cashMoves).toHaveLength(booked);
  expect(await unsyncedJobs('cash_adjustment')).toHaveLength(queued);
});

test('a cashier needs a manager, and so a connection', async () => {
  await openAs('cashier');
  const move = cashMover();
  await expect(move(movement())).rejects.toMatchObject({ code: 'needs_manager_approval' });
  network(false);
  await expect(move(movement())).rejects.toBeInstanceOf(NeedsManagerError);
  network(true);
  expect(await move(movement(), await approval())).toBe('booked');
  expect(company.tables.cashMoves).toHaveLength(1);
  expect(await unsyncedJobs('cash_adjustment')).toEqual([]);
});

test('an approved movement whose answer was lost in a dead spot is found at the next try', async () => {
  await openAs('cashier');
  const move = cashMover();
  const token = await approval();
  company.faults.next({ kind: 'drop', match: POST });
  const { fetch } = company;
  let calls = 0;
  company.fetch = (request) => {
    if (request.url.endsWith('/shifts/current') && ++calls === 2) return Promise.reject(new Error('dead spot'));
    return fetch(request);
  };
  await expect(move(movement(), token)).rejects.toThrow('no_answer');
  expect(await move(movement())).toBe('booked');
  expect(company.tables.cashMoves).toHaveLength(1);
});

test('more than the drawer holds is refused with its balance', async () => {
  await openAs('manager');
  const refusal = cashMover()(movement({ direction: 'out', amount: 150, reason: 'delivery' }));
  await expect(refusal).rejects.toMatchObject({ detail: { code: 'insufficient_cash', balance: '100.00' } });
  expect(await unsyncedJobs('cash_adjustment')).toEqual([]);
});

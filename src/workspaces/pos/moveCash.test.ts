import { waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Fault } from 'demo/faults';
import { MANAGER_PIN } from 'demo/pos/till';
import { signInAs, startCompany } from 'demo/testing';
import { getDb } from '@/core/db';
import { unsyncedJobs } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { UnsureError } from '@/core/sendOnce';
import { drainOutbox } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import '@/workspaces/services';
import { initI18n } from '@/i18n/i18n';
import { setOnline } from '@/platform/twins/phone';
import { moveCash, NeedsManagerError } from './moveCash';
import { doOpenShift, useShiftStore } from './shiftStore';
import type { CashAdjustment } from './shifts';
import { requestManagerApproval } from './till';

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

// First, as the others leave movements behind of which this person's phone does not know the fate.
test('more than the drawer holds is refused with its balance', async () => {
  await openAs('manager');
  const refusal = moveCash(movement({ direction: 'out', amount: 150, reason: 'delivery' }));
  await expect(refusal).rejects.toMatchObject({ detail: { code: 'insufficient_cash', balance: '100.00' } });
  expect(await unsyncedJobs('cash_adjustment')).toEqual([]);
});

test.each<[string, Fault | null, string, booked: number, queued: number]>([
  ['is booked', null, 'booked', 1, 0],
  ['is booked once although the answer was lost', { kind: 'drop', match: POST }, 'booked', 1, 0],
  ['waits on the phone when it never arrived', { kind: 'dead', match: POST }, 'queued', 0, 1],
  ['is not even tried while the server is silent', { kind: 'dead', match: '/shifts/current' }, 'queued', 0, 1],
])('cash put in %s', async (_, fault, outcome, booked, queued) => {
  await openAs('manager');
  if (fault) company.faults.next(fault);
  if (queued) company.faults.next({ kind: 'dead', match: '/sync/upload', times: 9 });
  expect(await moveCash(movement())).toBe(outcome);
  expect(company.tables.cashMoves).toHaveLength(booked);
  expect(await unsyncedJobs('cash_adjustment')).toHaveLength(queued);
});

test('a cashier needs a manager, and so a connection', async () => {
  await openAs('cashier');
  await expect(moveCash(movement())).rejects.toMatchObject({ code: 'needs_manager_approval' });
  network(false);
  await expect(moveCash(movement())).rejects.toBeInstanceOf(NeedsManagerError);
  network(true);
  expect(await moveCash(movement(), await approval())).toBe('booked');
  expect(company.tables.cashMoves).toHaveLength(1);
  expect(await unsyncedJobs('cash_adjustment')).toEqual([]);
});

test('an approved movement whose answer was lost in a dead spot is found at the next try', async () => {
  await openAs('cashier');
  const token = await approval();
  company.faults.next({ kind: 'drop', match: POST });
  const { fetch } = company;
  let calls = 0;
  company.fetch = (request) => {
    if (request.url.endsWith('/shifts/current') && ++calls === 2) return Promise.reject(new Error('dead spot'));
    return fetch(request);
  };
  await expect(moveCash(movement(), token)).rejects.toBeInstanceOf(UnsureError);
  expect(await moveCash(movement())).toBe('booked');
  expect(company.tables.cashMoves).toHaveLength(1);
});

test('a movement that may be booked is looked for before the queue sends it; the next one waits behind it', async () => {
  await openAs('manager');
  const { fetch } = company;
  let silent = false;
  company.fetch = async (request) => {
    if (silent) throw new Error('dead spot');
    const answer = await fetch(request);
    if (!request.url.endsWith('/cash/adjustments')) return answer;
    silent = true;
    throw new Error('dead spot');
  };
  expect(await moveCash(movement({ amount: 7 }))).toBe('queued');
  expect(await moveCash(movement({ amount: 8 }))).toBe('queued');
  silent = false;
  company.fetch = fetch;
  await waitFor(async () => {
    await drainOutbox();
    expect(await unsyncedJobs('cash_adjustment')).toEqual([]);
  });
  expect(company.tables.cashMoves.map(({ amount }) => Number(amount)).sort()).toEqual([7, 8]);
});

test('the same sum again is a movement of its own, also while the first one was queued', async () => {
  await openAs('manager');
  company.faults.next({ kind: 'dead', match: POST });
  expect(await moveCash(movement())).toBe('queued');
  await waitFor(async () => {
    await drainOutbox();
    expect(await unsyncedJobs('cash_adjustment')).toEqual([]);
  });
  expect(await moveCash(movement())).toBe('booked');
  expect(company.tables.cashMoves).toHaveLength(2);
});

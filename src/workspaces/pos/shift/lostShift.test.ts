import { waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { getDb } from '@/core/db';
import { countUnsynced, unsyncedJobs } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { drainOutbox } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { setOnline } from '@/platform/twins/phone';
import { doCloseShift, doOpenShift, loadCurrentShift, useShiftStore } from '../shiftStore';
import { fetchCarryOver } from '../shifts';
import '@/workspaces/services';

beforeAll(() => initI18n());

const network = (online: boolean) => useSyncStore.getState().patch({ online });
const CLOSING = {
  closing_counted: 100,
  closing_keep: 100,
  closing_to_safe: 0,
  closing_to_bank: 0,
  closing_owner_withdrawal: 0,
  closing_other_out: 0,
};
async function begin(key: string, company = startCompany()) {
  network(true);
  await signInAs(company, key);
  await settleScope();
  return company;
}

test('the count of a shift whose opening seemed lost reaches the shift that the server had opened', async () => {
  const company = await begin('cashier');
  await (await getDb()).exec('DELETE FROM outbox');
  const { fetch } = company;
  let silent = false;
  company.fetch = async (request) => {
    if (silent) throw new Error('dead spot');
    const answer = await fetch(request);
    if (!request.url.endsWith('/shifts/open')) return answer;
    silent = true;
    throw new Error('dead spot');
  };
  const location_id = company.tables.locations[1].id;
  expect(await doOpenShift({ location_id, opening_float: 100, opening_source: 'safe' })).toBe(true);
  network(false);
  await doCloseShift(CLOSING);
  expect(await unsyncedJobs('shift_close')).toHaveLength(1);

  company.fetch = fetch;
  await waitFor(async () => {
    await drainOutbox();
    expect([...(await unsyncedJobs('shift_open')), ...(await unsyncedJobs('shift_close'))]).toEqual([]);
  });
  const me = company.people.find((person) => person.key === 'cashier')?.id;
  const mine = company.tables.shifts.filter((shift) => shift.cashier_id === me);
  expect(mine.filter((shift) => shift.status === 'open')).toEqual([]);
  expect(Number(mine[0].closing_counted)).toBe(100);
});

test('who signs in next on the phone neither has the shift of the one before, nor wipes it out', async () => {
  const company = await begin('cashier');
  const location_id = company.tables.locations[1].id;
  await doOpenShift({ location_id, opening_float: 100, opening_source: 'safe' });
  const mine = useShiftStore.getState().shift;
  expect(mine).not.toBeNull();
  await begin('manager', company);
  await loadCurrentShift();
  expect(useShiftStore.getState().shift).toBeNull();
  await begin('cashier', company);
  company.faults.next({ kind: 'dead', match: '/shifts/current' });
  await loadCurrentShift();
  expect(useShiftStore.getState().shift?.id).toBe(mine?.id);
});

test("what a colleague has left waiting never closes one's own shift", async () => {
  const company = await begin('cashier');
  await (await getDb()).exec('DELETE FROM outbox');
  useShiftStore.getState().setShift(null);
  const location_id = company.tables.locations[1].id;
  network(false);
  setOnline(false);
  await doOpenShift({ location_id, opening_float: 100, opening_source: 'safe' });
  await doCloseShift(CLOSING);
  setOnline(true);
  await begin('manager', company);
  expect(await fetchCarryOver(location_id)).toEqual({ expected: null }); // the server can't know it yet
  await doOpenShift({ location_id, opening_float: 5, opening_source: 'safe' });
  const mine = useShiftStore.getState().shift;
  await drainOutbox();
  const ofOwner = () => company.tables.shifts.find((shift) => shift.cashier_name === 'Nigar İsmayılova');
  expect(ofOwner()?.closing_counted).not.toBe('100.00');
  await begin('cashier', company);
  await waitFor(async () => {
    await drainOutbox();
    expect(await countUnsynced()).toBe(0);
  });
  expect(ofOwner()).toMatchObject({ status: 'closed', closing_counted: '100.00' });
  expect(company.tables.shifts.find((shift) => shift.id === mine?.id)?.status).toBe('open');
});

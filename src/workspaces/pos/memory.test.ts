import { signInAs, startCompany } from 'demo/testing';
import { countUnsynced } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { phone } from '@/platform/twins/phone';
import { useCartStore } from './cart';
import { discardHeldSale, holdCurrentSale, useHeldSales } from './heldSales';
import { remembered } from './memory';
import { doOpenShift, getDeviceId, useShiftStore } from './shiftStore';

const never = () => new Promise<string>(() => {});
const fails = () => Promise.reject(new Error('no answer'));

test('what the server said last counts after a restart, without an answer and until it comes', async () => {
  await signInAs(startCompany(), 'cashier');
  await settleScope();
  expect(await remembered('a', fails).load()).toBeNull();
  expect(await remembered('a', async () => 'known').load()).toBe('known');
  expect(await remembered('a', fails).load()).toBe('known');

  const slow = remembered('a', never);
  slow.load();
  await new Promise((later) => slow.useCopy.subscribe(later));
  expect(slow.useCopy.getState().data).toBe('known');
});

async function hold() {
  const product = { id: 'p', name_az: 'Çörək', sale_price: 1 } as never;
  useCartStore.getState().addProduct(product);
  return holdCurrentSale(1);
}
const held = () => useHeldSales.getState().list.map((one) => one.temp_no);

test('held sales outlast another company, also when the till is opened before their own company is settled', async () => {
  const company = startCompany();
  await signInAs(company, 'cashier');
  const first = await hold();
  await signInAs(company, 'neighbour');
  await settleScope();
  await useHeldSales.getState().load();
  expect(held()).toEqual([]);
  await signInAs(company, 'cashier');
  await useHeldSales.getState().load();
  const second = await hold();
  expect(held()).toEqual([second, first]);
});

test('a held sale that is discarded while the list is being read does not come back', async () => {
  await signInAs(startCompany(), 'cashier');
  const no = await hold();
  const { load, list } = useHeldSales.getState();
  await Promise.all([load(), discardHeldSale(list[0].id)]);
  expect(held()).not.toContain(no);
});

test.each(['delay', 'dead'] as const)(
  'a shift whose opening ends under another company is not its own: %s',
  async (kind) => {
    const company = startCompany();
    await signInAs(company, 'cashier');
    company.faults.next({ kind, ms: 100, match: 'POST /shifts/open' });
    if (kind === 'dead') company.faults.next({ kind: 'delay', ms: 100, match: 'GET /shifts/current' });
    const [{ id: location_id }] = company.tables.locations;
    const opening = doOpenShift({ location_id, opening_float: 1, opening_source: 'safe' });
    await new Promise((later) => setTimeout(later, 50));
    await signInAs(company, 'neighbour');
    await expect(opening).rejects.toThrow();
    expect([useShiftStore.getState().shift, await countUnsynced()]).toEqual([null, 0]);
  },
);

test('a phone that cannot read its own name has one all the same, and can sell', async () => {
  phone.storeFails = true;
  const name = await getDeviceId();
  phone.storeFails = false;
  expect(name).toBeTruthy();
  expect(await getDeviceId()).toBe(name);
});

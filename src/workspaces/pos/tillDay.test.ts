import { createCompany } from 'demo/company';
import { dice } from 'demo/kit';
import { BASE, routeTo } from 'demo/testing';
import * as i18n from '@/i18n/i18n';
import { endApp, newPhone, setOnline } from '@/platform/twins/phone';
import type { ShiftCloseInput } from './shifts';

/** A start of the app: its modules begin with nothing in memory, but for the texts, which take long to load. */
function startApp() {
  jest.resetModules();
  jest.doMock('@/i18n/i18n', () => i18n);
  return {
    outbox: require('@/core/outbox') as typeof import('@/core/outbox'),
    sync: require('@/core/sync') as typeof import('@/core/sync'),
    online: require('@/core/syncStore') as typeof import('@/core/syncStore'),
    server: (require('@/core/server') as typeof import('@/core/server')).useServerStore.getState(),
    session: (require('@/core/session') as typeof import('@/core/session')).useAuthStore,
    cart: require('./cart') as typeof import('./cart'),
    held: require('./heldSales') as typeof import('./heldSales'),
    shifts: require('./shiftStore') as typeof import('./shiftStore'),
    cash: require('./shift/moveCash') as typeof import('./shift/moveCash'),
    checkout: require('./checkout/attempt') as typeof import('./checkout/attempt'),
    pricing: require('./pricing') as typeof import('./pricing'),
  };
}

const closing = (closing_counted: number): ShiftCloseInput => ({
  closing_counted,
  closing_keep: closing_counted,
  closing_to_safe: 0,
  closing_to_bank: 0,
  closing_owner_withdrawal: 0,
  closing_other_out: 0,
});

test.each(['open', 'close'])(
  'an app ended offline in the middle of a shift_%s knows if it is queued',
  async (what) => {
    const company = createCompany({ products: 3 });
    routeTo(company);
    const cashier = company.people.find((p) => p.key === 'cashier')!;
    const { access_token, refresh_token } = company.sessions.open(cashier);
    const opening = { location_id: 'shop', opening_float: 1, opening_source: 'safe' } as const;
    const outcomes = new Set();
    for (let instants = 0; instants < 60; instants++) {
      newPhone();
      setOnline(false);
      const { server, session, online, shifts } = startApp();
      await server.setBaseUrl(BASE);
      await session.getState().setSession(access_token, refresh_token);
      online.useSyncStore.getState().patch({ online: false });
      await (what === 'close' ? shifts.doOpenShift(opening) : shifts.loadCurrentShift());
      if (what === 'close') shifts.doCloseShift(closing(1));
      else shifts.doOpenShift(opening);
      for (let i = 0; i < instants; i++) await null;
      endApp();

      const next = startApp();
      await Promise.all([next.server.restore(), next.session.getState().restore()]);
      await next.shifts.loadCurrentShift();
      const queued = await next.outbox.isPending(`shift_${what}`);
      const isOpen = next.shifts.useShiftStore.getState().shift !== null;
      expect({ instants, isOpen }).toEqual({ instants, isOpen: queued === (what === 'open') });
      outcomes.add(queued);
    }
    expect(outcomes.size).toBe(2);
  },
  60_000,
);

// Whatever happens to the phone and its connection: every sale that the cashier has been told of is on the server once,
// every shift closes with the cash that lies in the drawer, and no held sale is lost. Each seed is one day. SEED=17 plays
// one again and tells its steps.

/** Lets the clock run until the work is done: waits of many seconds pass at once. */
async function quickly<T>(work: Promise<T>): Promise<T> {
  let over = false;
  const end = () => {
    over = true;
  };
  work.then(end, end);
  while (!over) {
    for (let i = 0; i < 6 && !over; i++) await new Promise(setImmediate);
    if (!over) jest.advanceTimersByTime(100);
  }
  return work;
}
const pause = (seconds: number) => new Promise((resolve) => setTimeout(resolve, seconds * 1000));

async function playDay(seed: number, steps: string[]) {
  const roll = dice(seed);
  newPhone();
  const company = createCompany({ products: 30 });
  routeTo(company);
  const person = (key: string) => company.people.find((p) => p.key === key)!;
  const me = person('manager'); // who may move cash without asking anybody
  const location_id = company.tables.locations[1].id;
  let app = startApp();
  let drawer = 0;
  let held = 0;
  const sold: string[] = [];

  const signIn = async (key: string) => {
    const { access_token, refresh_token } = company.sessions.open(person(key));
    await app.server.setBaseUrl(BASE);
    await app.session.getState().setSession(access_token, refresh_token);
    const started = app.sync.startSync();
    if (roll(2)) await started;
    await app.held.useHeldSales.getState().load();
    await app.shifts.loadCurrentShift();
  };
  const currentShift = async () => {
    if (!app.session.getState().accessToken) await signIn(me.key);
    return app.shifts.useShiftStore.getState().shift;
  };
  const goods = (i: number) => {
    const { id, name_az } = company.tables.products[i];
    return { id, name_az, sale_price: 1 + i, vat_rate: 18, unit: 'pcs' } as never;
  };

  const sell = async () => {
    if (!(await currentShift())) return;
    const totals = app.pricing.saleTotals([{ product: goods(roll(20)), qty: 1 }]);
    const amount = totals.grandTotal;
    const { saleId } = await app.checkout.sellOnce({
      totals,
      locationId: location_id,
      customerId: null,
      couponId: null,
      tenders: [{ type: 'cash', amount }],
      changeGiven: 0,
      requireOnline: false,
      waitForServer: roll(2) === 0,
    });
    app.cart.useSaleExtras.getState().reset();
    sold.push(saleId);
    drawer += amount;
  };
  const hold = async () => {
    if (!(await currentShift())) return;
    app.cart.useCartStore.getState().addProduct(goods(1));
    if (await app.held.holdCurrentSale(2)) held++;
  };
  const putIn = async () => {
    if (!(await currentShift())) return;
    const amount = 1 + roll(5);
    const what = { direction: 'in', amount, reason: 'change_fund', reason_note: null } as const;
    await app.cash.cashMover()({ ...what, location_id, account: 'cash', expense_category_id: null });
    drawer += amount;
  };
  const open = async () => {
    if (await currentShift()) return;
    await app.shifts.doOpenShift({ location_id, opening_float: drawer, opening_source: 'carry_over' });
  };
  const close = async () => {
    if (await currentShift()) await app.shifts.doCloseShift(closing(drawer));
  };
  const restart = async () => {
    app.sync.stopSync();
    endApp();
    app = startApp();
    await Promise.all([app.server.restore(), app.session.getState().restore()]);
    if (app.session.getState().accessToken) app.sync.startSync();
    await app.shifts.loadCurrentShift();
  };
  const lendPhone = async () => {
    await app.session.getState().clear();
    await signIn('neighbour');
    if (roll(2)) await pause(roll(5));
    if (roll(3) === 0) await restart();
    await app.session.getState().clear();
    await signIn(me.key);
  };

  const { faults, sessions } = company;
  const happenings: [times: number, name: string, happen: () => unknown][] = [
    [12, 'sell', sell],
    [5, 'open the shift', open],
    [2, 'close the shift', close],
    [2, 'hold a sale', hold],
    [2, 'put cash in', putIn],
    [2, 'enter the till', () => app.shifts.loadCurrentShift()],
    [2, 'half a minute passes', () => pause(30)],
    [3, 'the network goes', () => setOnline(false)],
    [4, 'the network is back', () => setOnline(true)],
    [2, 'the next answer is lost', () => faults.next({ kind: 'drop' })],
    [2, 'the next answer to a write is lost', () => faults.next({ kind: 'drop', match: 'POST' })],
    [1, 'the next call does not get through', () => faults.next({ kind: 'dead' })],
    [2, 'the server is down', () => faults.next({ kind: 'status', status: 503, times: 1 + roll(2) })],
    [1, 'too many calls', () => faults.next({ kind: 'status', status: 429 })],
    [1, 'a stray page answers', () => faults.next({ kind: 'html' })],
    [1, 'the next answer is late', () => faults.next({ kind: 'delay', ms: 6000 })],
    [1, 'the next call hangs', () => faults.next({ kind: 'hang' })],
    [1, 'the session runs out', () => sessions.expire()],
    [1, 'the clock is set back', () => jest.setSystemTime(Date.now() - 1_800_000)],
    [1, 'the app is ended', restart],
    [2, 'another company uses the phone', lendPhone],
  ];
  const wheel = happenings.flatMap((happening) => Array<typeof happening>(happening[0]).fill(happening));

  await quickly(signIn(me.key));
  for (let step = 0; step < 40; step++) {
    const [, name, happen] = wheel[roll(wheel.length)];
    steps.push(name);
    await quickly(Promise.resolve(happen())).catch((e) => steps.push(`(${e.message})`)); // the cashier is told
  }

  const sendAll = async () => {
    while ((await app.outbox.pendingJobs(1)).length > 0) {
      await app.sync.drainOutbox();
      await pause(1); // another drain may be under way
    }
    await app.shifts.loadCurrentShift();
  };
  setOnline(true);
  faults.clear();
  await quickly(pause(70).then(currentShift).then(sendAll).then(close).then(sendAll));
  await quickly(app.held.useHeldSales.getState().load());
  const stillHeld = app.held.useHeldSales.getState().list.length;
  app.sync.stopSync();
  endApp();
  jest.clearAllTimers();

  const mine = company.tables.shifts.filter((shift) => shift.cashier_id === me.id);
  const inBooks = company.tables.sales.filter((sale) => mine.some((shift) => shift.id === sale.shift_id));
  return {
    lost: sold.filter((id) => !inBooks.some((sale) => sale.id === id)),
    doubled: inBooks.length - new Set(sold).size,
    offBy: mine.map((shift) => Number(shift.variance)).filter((variance) => variance !== 0),
    heldLost: held - stillHeld,
  };
}

const only = Number(process.env.SEED);
const seeds = only ? [only] : Array.from({ length: 40 }, (_, i) => i + 1);

test('a day at the till ends with the same sales and the same cash on the server, whatever happened', async () => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] });
  for (const seed of seeds) {
    const steps: string[] = [];
    const outcome = await playDay(seed, steps);
    const story = `SEED=${seed}: ${steps.join(', ')}`;
    if (only) console.log(story);
    expect({ story, ...outcome }).toEqual({ story, lost: [], doubled: 0, offBy: [], heldLost: 0 });
  }
  jest.useRealTimers();
}, 120_000);

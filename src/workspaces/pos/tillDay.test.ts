import { createCompany } from 'demo/createCompany';
import { dice, type Row } from 'demo/kit';
import { MANAGER_PIN, RETURN_PASSCODE } from 'demo/pos/till';
import { BASE, routeTo } from 'demo/testing';
import * as i18n from '@/i18n/i18n';
import { endApp, newPhone, setOnline } from '@/platform/twins/phone';
import type { ShiftCloseInput } from './shifts';
import type { Tender } from './submitSale';

/** A start of the app: its modules begin with nothing in memory, but for the texts, which take long to load. */
function startApp() {
  jest.resetModules();
  jest.doMock('@/i18n/i18n', () => i18n);
  require('@/workspaces/services');
  return {
    ...(require('@/core/outbox') as typeof import('@/core/outbox')),
    ...(require('@/core/sync') as typeof import('@/core/sync')),
    ...(require('@/core/syncStore') as typeof import('@/core/syncStore')),
    ...(require('@/core/api') as typeof import('@/core/api')),
    ...(require('./cart') as typeof import('./cart')),
    ...(require('./heldSales') as typeof import('./heldSales')),
    ...(require('./pricing') as typeof import('./pricing')),
    ...(require('./shiftStore') as typeof import('./shiftStore')),
    ...(require('./till') as typeof import('./till')),
    ...(require('./checkout/attempt') as typeof import('./checkout/attempt')),
    ...(require('./return/giveBack') as typeof import('./return/giveBack')),
    ...(require('./return/rules') as typeof import('./return/rules')),
    ...(require('./moveCash') as typeof import('./moveCash')),
    server: (require('@/core/server') as typeof import('@/core/server')).useServerStore.getState(),
    session: (require('@/core/session') as typeof import('@/core/session')).useAuthStore,
  };
}
type App = ReturnType<typeof startApp>;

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
      const { server, session, useSyncStore, ...till } = startApp();
      await server.setBaseUrl(BASE);
      await session.getState().setSession(access_token, refresh_token);
      useSyncStore.getState().patch({ online: false });
      await (what === 'close' ? till.doOpenShift(opening) : till.loadCurrentShift());
      if (what === 'close') till.doCloseShift(closing(1));
      else till.doOpenShift(opening);
      for (let i = 0; i < instants; i++) await null;
      endApp();

      const next = startApp();
      await Promise.all([next.server.restore(), next.session.getState().restore()]);
      await next.loadCurrentShift();
      const queued = await next.isPending(`shift_${what}`);
      const isOpen = next.useShiftStore.getState().shift !== null;
      expect({ instants, isOpen }).toEqual({ instants, isOpen: queued === (what === 'open') });
      outcomes.add(queued);
    }
    expect(outcomes.size).toBe(2);
  },
  60_000,
);

// Whatever a cashier does and whatever happens meanwhile: each sale that he was told of is on the server once and with
// the same total, so is each cash movement and each return, nothing else is there, and every shift expects the cash that
// lies in the drawer. What the server refused shows as refused. Each seed is one day; SEED=17 plays one again and tells
// its steps, and DAYS=300-600 plays others.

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
const round = (n: number) => Math.round(n * 100) / 100;

const WAYS: Record<string, (due: number) => Tender[]> = {
  cash: (amount) => [{ type: 'cash', amount }],
  card: (amount) => [{ type: 'card', amount, cash_location_id: null }],
  account: (amount) => [{ type: 'credit', amount }],
  split: (due) => [
    { type: 'cash', amount: round(due / 2) },
    { type: 'credit', amount: round(due - round(due / 2)) },
  ],
};

async function playDay(seed: number, steps: string[]) {
  const roll = dice(seed);
  newPhone();
  const company = createCompany({ products: 30 });
  routeTo(company);
  const { tables, faults, sessions, fetch } = company;
  let deadSpot: 'none' | 'ahead' | 'here' = 'none';
  company.fetch = async (request) => {
    if (deadSpot === 'here') throw new TypeError('a dead spot');
    const answer = await fetch(request);
    if (deadSpot === 'none' || request.method !== 'POST') return answer;
    deadSpot = 'here';
    setTimeout(() => {
      deadSpot = 'none';
    }, roll(20_000));
    throw new TypeError('a dead spot');
  };
  const person = (key: string) => company.people.find((p) => p.key === key)!;
  const staff = [person('cashier'), person('manager')]; // a cashier needs a manager for cash and for returns
  const me = staff[seed % 2];
  const refusals = seed % 3 === 0;
  const old = new Set([tables.sales, tables.saleReturns, tables.cashMoves, tables.shifts].flat());
  const made = (table: string) => tables[table].filter((row) => !old.has(row));
  const location_id = tables.locations[1].id;
  const debtor = tables.customers.find((c) => c.status === 'active' && !c.overdue_days && c.available_credit > 999)!;

  let app = startApp();
  let drawer = 0;
  const sold = new Map<string, number>();
  const moved: number[] = [];
  const returned: string[] = [];
  /** Nobody was told of these, but they may have gone through. */
  const unsure = new Set<string>();
  type Move = { direction: 'in' | 'out'; amount: number; move: App['moveCash'] | null };
  let moving: Move | null = null;
  let returning: { sale: string; send: Awaited<ReturnType<typeof openReturn>> } | null = null;

  const pay = (amount: number) => {
    drawer = round(drawer + amount);
  };
  /** What the app answers; never, when it was ended meanwhile. Nobody looks at a screen that loads for minutes. */
  async function told<T>(work: Promise<T>): Promise<T> {
    const mine = app;
    const patience = pause(180).then(() => Promise.reject(new Error('left')));
    const settled = await Promise.race([work, patience]).then(
      (value) => () => value,
      (e) => () => {
        throw e;
      },
    );
    return app === mine ? settled() : new Promise(() => {});
  }
  const signIn = async (who = me) => {
    const { access_token, refresh_token } = sessions.open(who);
    await app.server.setBaseUrl(BASE);
    await app.session.getState().setSession(access_token, refresh_token);
    const started = app.startSync();
    if (roll(2)) await started;
    await app.useHeldSales.getState().load();
    await app.loadCurrentShift();
  };
  const hasShift = async () => {
    if (!app.session.getState().accessToken) await told(signIn());
    return app.useShiftStore.getState().shift !== null;
  };
  const cart = () => app.useCartStore.getState();

  // ---------------------------------------------------------------- what the cashier does

  const scan = () => {
    const { id, name_az, sale_price } = tables.products[roll(20)];
    cart().addProduct({ id, name_az, sale_price: Number(sale_price), vat_rate: 18 } as never);
  };
  const sell = async (way: string) => {
    if (!(await hasShift())) return;
    if (cart().lines.length === 0 || roll(5) === 0) scan();
    const totals = app.saleTotals(cart().lines);
    const tenders = WAYS[way](totals.grandTotal);
    const requireOnline = tenders.some(({ type }) => type === 'credit');
    const waitForServer = app.useSyncStore.getState().online && roll(2) === 0;
    const customerId = requireOnline ? debtor.id : null;
    const { saleId, earlier } = await told(
      app.sellOnce({
        totals,
        tenders,
        customerId,
        requireOnline,
        waitForServer,
        locationId: location_id,
        couponId: null,
        changeGiven: 0,
      }),
    );
    cart().clear();
    sold.set(saleId, Number(earlier?.grand_total ?? totals.grandTotal));
    for (const { type, amount } of earlier?.tenders ?? tenders) if (type === 'cash') pay(Number(amount));
  };
  /** A basket given up after a sale on account had no answer: the customer may owe it all the same. */
  const giveUp = () => {
    const { attempt } = app.useSaleExtras.getState();
    if (attempt) unsure.add(attempt.id);
  };
  const clearCart = () => {
    giveUp();
    cart().clear();
  };
  const hold = async () => {
    if (!(await hasShift())) return;
    if (cart().lines.length === 0) scan();
    await told(app.holdCurrentSale(1));
  };
  const recall = async () => {
    const [held] = app.useHeldSales.getState().list;
    if (held && cart().lines.length === 0) await told(app.recallHeldSale(held.id));
  };

  /** Does it again with a manager's consent, if the server wants that. */
  async function approved<T>(perm: string, send: (approval?: string) => Promise<T>): Promise<T> {
    try {
      return await told(send());
    } catch (e) {
      if (!(e instanceof app.ApiError) || e.code !== 'needs_manager_approval') throw e;
      return told(send(await told(app.requestManagerApproval(person('manager').phone, MANAGER_PIN, perm))));
    }
  }
  const moveCash = async () => {
    if (!(await hasShift())) return;
    const amount = round(1 + moved.length / 100 + roll(3)); // tells it from the others
    moving ??= { direction: roll(2) && drawer > amount ? 'out' : 'in', amount, move: app.moveCash };
    await finishMove();
  };
  /** He was told that it can't be done, and knows that nothing is booked. */
  const unlessRefused = (e: unknown) => {
    if (!app.isRefusal(e)) throw e;
    return null;
  };
  async function finishMove() {
    if (!moving) return;
    const { direction, amount, move } = moving;
    const reason = direction === 'in' ? 'change_fund' : 'other_out';
    const what = { direction, amount, reason, reason_note: null, location_id, expense_category_id: null } as const;
    if (move) {
      const done = approved('cash.write', (approval) => move({ ...what, account: 'cash' }, approval)).then(() => true);
      if (!(await done.catch(unlessRefused))) {
        moving = null;
        return;
      }
    } else {
      // The app was ended meanwhile. The figures of the shift tell whether it was booked, once nothing is on its way.
      await pause(60);
      const waits = (await told(app.unsyncedJobs('cash_adjustment'))).some((job) =>
        job.payload.includes(`:${amount},`),
      );
      if (!waits && !made('cashMoves').some((row) => row.amount === amount)) {
        moving = null;
        return;
      }
    }
    moved.push(amount);
    pay(direction === 'in' ? amount : -amount);
    moving = null;
  }

  const takeBack = async () => {
    if (!(await hasShift())) return;
    if (!returning && sold.size > 0) returning = { sale: [...sold.keys()][roll(sold.size)], send: null };
    await finishReturn();
  };
  async function finishReturn() {
    if (!returning) return;
    const { sale: id } = returning;
    returning.send ??= await openReturn(id);
    const back = returning.send && (await returning.send().catch(unlessRefused));
    returning = null;
    if (!back) return;
    returned.push(`${id} ${Number(back.refund)}`);
    if (back.method === 'cash') pay(-back.refund);
  }
  /** The form of a return; null when there is nothing to take back. */
  async function openReturn(id: string) {
    const sale = await told(app.fetchReturnableSale(id)).catch((e) => {
      if (!app.isRefusal(e)) throw e;
    });
    if (!sale) return null; // refused, or still on the phone
    const known = await told(app.fetchSaleReturns(id));
    const method = app.likelyMethod(sale);
    // Made when the app was ended, or before its answer came: the cashier sees it now and pays.
    const missed = known.find((one) => !returned.includes(`${id} ${Number(one.refund_amount)}`));
    if (missed) return async () => ({ method, refund: Number(missed.refund_amount) });
    const before = app.returnedBefore(known);
    const one = { [sale.lines[0].id]: { ...app.noEntry, qty: '1' } };
    const entries = roll(2) ? one : app.everything(sale, before, {});
    const { refund, none, over } = app.returnFigures(sale, before, entries);
    if (none || over || refund > drawer) return null;
    const form = { entries, method, reason: '', day: '2026-01-01', gift: 'ask', giftNote: '' } as const;
    const input = app.returnInput(sale, form, me.key === 'cashier' ? RETURN_PASSCODE : null);
    return async () => {
      const { refund_amount } = await approved('pos.refund', (approval) => app.giveBack(id, input, approval));
      return { method, refund: Number(refund_amount) };
    };
  }

  const open = async () => {
    if (await hasShift()) return;
    await told(app.doOpenShift({ location_id, opening_float: drawer, opening_source: 'carry_over' }));
  };
  const close = async () => {
    if (!(await hasShift())) return;
    await finishMove(); // nobody counts the drawer while a customer waits for his money
    await finishReturn();
    const rest = { closing_to_safe: 0, closing_to_bank: 0, closing_owner_withdrawal: 0, closing_other_out: 0 };
    await told(app.doCloseShift({ closing_counted: drawer, closing_keep: drawer, ...rest }));
    clearCart();
  };

  // ---------------------------------------------------------------- what happens to the phone

  const leaveScreens = () => {
    giveUp();
    if (moving) moving.move = null;
    if (returning) returning.send = null;
  };
  const restart = async () => {
    leaveScreens();
    app.stopSync();
    endApp();
    app = startApp();
    await pause(20); // what is on its way arrives meanwhile
    await Promise.all([app.server.restore(), app.session.getState().restore()]);
    if (app.session.getState().accessToken) app.startSync();
    await app.useHeldSales.getState().load();
    await app.loadCurrentShift();
  };
  const lendPhone = async () => {
    leaveScreens();
    await app.session.getState().clear();
    await signIn(person('neighbour'));
    if (roll(2)) await pause(roll(5));
    if (roll(3) === 0) await restart();
    await app.session.getState().clear();
    await signIn();
  };
  /** The shift on the phone is not his, whatever he does, and what still waits does not go out in his name. */
  const lendColleague = async () => {
    leaveScreens();
    await app.session.getState().clear();
    await signIn(staff[1 - (seed % 2)]);
    if (roll(2)) setOnline(false);
    const rest = { closing_to_safe: 0, closing_to_bank: 0, closing_owner_withdrawal: 0, closing_other_out: 0 };
    await app.doCloseShift({ closing_counted: 1, closing_keep: 1, ...rest }).catch(() => {});
    setOnline(true);
    await app.session.getState().clear();
    await signIn();
  };
  /** Paid without cash: whether a sale cut off by the end of the app exists is only known in the evening. */
  const CUTS = [() => sell('card'), () => sell('account'), moveCash, takeBack, open, close, hold, recall];
  const cut = async () => {
    giveUp();
    CUTS[roll(CUTS.length)]().catch(() => {});
    for (let i = roll(200); i > 0; i--) await (roll(20) ? null : new Promise(setImmediate));
    await restart();
  };

  const happenings: [times: number, name: string, happen: () => unknown][] = [
    [8, 'sell for cash', () => sell('cash')],
    [3, 'sell by card', () => sell('card')],
    [3, 'sell on account', () => sell('account')],
    [3, 'sell for cash and on account', () => sell('split')],
    [1, 'clear the basket', clearCart],
    [2, 'hold a sale', hold],
    [2, 'recall a sale', recall],
    [4, 'move cash', moveCash],
    [4, 'take goods back', takeBack],
    [6, 'open the shift', open],
    [2, 'close the shift', close],
    [2, 'enter the till', () => app.loadCurrentShift()],
    [2, 'half a minute passes', () => pause(30)],
    [3, 'the network goes', () => setOnline(false)],
    [5, 'the network is back', () => setOnline(true)],
    [2, 'the next answer is lost', () => faults.next({ kind: 'drop' })],
    [3, 'the next answer to a write is lost', () => faults.next({ kind: 'drop', match: 'POST' })],
    [3, 'a dead spot follows the next write', () => (deadSpot = 'ahead')],
    [1, 'the next call does not get through', () => faults.next({ kind: 'dead' })],
    [2, 'the server is down', () => faults.next({ kind: 'status', times: 1 + roll(3) })],
    [1, 'too many calls', () => faults.next({ kind: 'status', status: 429 })],
    [1, 'a stray page answers', () => faults.next({ kind: 'html' })],
    [2, 'the next write is late', () => faults.next({ kind: 'delay', ms: 1000 + roll(20_000), match: 'POST' })],
    [1, 'the next call hangs', () => faults.next({ kind: 'hang' })],
    [2, 'the session runs out', () => sessions.expire()],
    [1, 'the session is replaced', () => sessions.replace()],
    [1, 'the renewed session gets lost', () => faults.next({ kind: 'drop', match: '/auth/refresh' })],
    [1, 'the clock is set back', () => jest.setSystemTime(Date.now() - 1_800_000)],
    [1, 'another company uses the phone', lendPhone],
    [1, 'a colleague uses the phone', lendColleague],
    [1, 'the app is ended', restart],
    [2, 'the app is ended in the middle of something', cut],
    [refusals ? 3 : 0, 'the next write is refused', () => faults.next({ kind: 'status', status: 422, match: 'POST' })],
    [refusals ? 2 : 0, 'the next operation is rejected', () => faults.next({ kind: 'reject', match: '/sync' })],
  ];
  const wheel = happenings.flatMap((happening) => Array<typeof happening>(happening[0]).fill(happening));

  await quickly(signIn());
  for (let step = 0; step < 50; step++) {
    const [, name, happen] = wheel[roll(wheel.length)];
    steps.push(name);
    await quickly(Promise.resolve(happen())).catch((e) => steps.push(`(${e.message})`)); // the cashier is told
  }

  const evening = async () => {
    await pause(70);
    await hasShift();
    const sendAll = async () => {
      while ((await app.pendingJobs(1)).length > 0) {
        await app.drainOutbox();
        await pause(1); // another drain may be under way
      }
      await app.loadCurrentShift();
    };
    await sendAll();
    await open();
    await app.refreshCatalog(); // another company may have had the phone
    if (cart().lines.length > 0) await sell('cash');
    while (app.useHeldSales.getState().list.length > 0) {
      await recall();
      await sell('cash');
    }
    await sendAll();
    await close();
    await sendAll();
  };
  setOnline(true);
  faults.clear();
  deadSpot = 'none';
  await quickly(evening());
  const refused = (await Promise.all(KINDS.map((kind) => app.unsyncedJobs(kind)))).flat();
  app.stopSync();
  endApp();
  jest.clearAllTimers();

  const sum = (amounts: number[]) => round(amounts.reduce((all, amount) => all + amount, 0));
  const cashOf = (sales: Row[]) =>
    sum(sales.flatMap((sale) => sale.tenders.map((t: Row) => (t.type === 'cash' ? t.amount : 0))));
  const refusedSales = refused.filter((job) => job.kind === 'create_sale').map((job) => JSON.parse(job.payload));
  const owedAlready = made('sales').filter(
    (sale) => !sold.has(sale.id) || refusedSales.some(({ id }) => id === sale.id),
  );
  const isRefused = (mark: string) => refused.some((job) => job.payload.includes(mark));
  return {
    expected: {
      sales: [...sold]
        .filter(([id]) => !isRefused(id))
        .map(([id, total]) => `${id} ${total}`)
        .sort(),
      moves: moved.filter((amount) => !isRefused(`"amount":${amount},`)).sort(),
      returns: returned.sort(),
      surplus: refusals ? 0 : round(cashOf(refusedSales) - cashOf(owedAlready)),
    },
    found: {
      sales: made('sales')
        .filter(({ id }) => !isRefused(id) && (sold.has(id) || !unsure.has(id)))
        .map(({ id, grand_total }) => `${id} ${grand_total}`)
        .sort(),
      moves: made('cashMoves')
        .map(({ amount }) => amount)
        .sort(),
      returns: made('saleReturns')
        .map((row) => `${row.sale_id} ${Number(row.refund_amount)}`)
        .sort(),
      surplus: refusals ? 0 : sum(made('shifts').map((shift) => Number(shift.variance))),
    },
  };
}

const KINDS = ['create_sale', 'cash_adjustment', 'shift_open', 'shift_close'];
const only = Number(process.env.SEED);
const [first, last] = (process.env.DAYS ?? '1-40').split('-').map(Number);
const seeds = only ? [only] : Array.from({ length: last - first + 1 }, (_, i) => first + i);
const LONGEST = 3000 * seeds.length + 60_000;

test(
  'a day at the till is on the server as the cashier was told, whatever happened',
  async () => {
    jest.useFakeTimers({ doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] });
    for (const seed of seeds) {
      const steps: string[] = [];
      const { expected, found } = await playDay(seed, steps);
      const story = `SEED=${seed}: ${steps.join(', ')}`;
      if (only) console.log(story);
      expect({ story, ...found }).toEqual({ story, ...expected });
    }
    jest.useRealTimers();
  },
  LONGEST,
);

import type { Company } from 'demo/company';
import type { Fault } from 'demo/faults';
import { BASE, startCompany } from 'demo/testing';
import * as i18n from '@/i18n/i18n';
import { endApp, newPhone, phone, pressAlert } from '@/platform/twins/phone';

type Payment = { id: string; doc_no: string; amount: string; made_by?: string };
type Input = { customer_id: string; amount: number; note?: string };

/** A start of the app, with nothing in memory. */
function startApp() {
  jest.resetModules();
  jest.doMock('@/i18n/i18n', () => i18n);
  const { createsRecord, changesTotals, changesState, savesRecord } = require('./booked') as typeof import('./booked');
  const { pressedForm, pressedIn } = require('./sendOnce') as typeof import('./sendOnce');
  const { api, post, del } = require('./api') as typeof import('./api');
  const { useServerStore } = require('./server') as typeof import('./server');
  const { useAuthStore } = require('./session') as typeof import('./session');
  const paymentsOf = (customer: string, signal?: AbortSignal) =>
    api<Payment[]>(`/customers/${customer}/payments`, { signal });
  const pays = (decides: boolean, forOne = false) =>
    createsRecord({
      kind: `payment ${decides} ${forOne}`,
      decides,
      forOne,
      limit,
      of: (input: Input) => input.customer_id,
      list: paymentsOf,
      by: (row) => row.made_by,
      same: (row, input) => Number(row.amount) === input.amount,
      send: (input, signal, pin?: string) =>
        post<Payment>('/customer-payments', input, { signal, headers: pin ? { 'X-Pin': pin } : {} }),
    });
  const paysInto = (shared: boolean) =>
    changesTotals({
      kind: `total ${shared}`,
      shared,
      of: (input: Input) => input.customer_id,
      read: paymentsOf,
      totals: (rows) => ({ paid: rows.reduce((sum, row) => sum + Number(row.amount), 0) }),
      change: (input) => ({ paid: input.amount }),
      send: (input, signal) => post('/customer-payments', input, { signal }),
    });
  const advance = (id: string) => `/customers/opening-advances/${id}`;
  const moves = (status: string, send: (id: string, signal: AbortSignal) => Promise<unknown>, decides = false) =>
    changesState({
      kind: status,
      decides,
      of: (id: string) => id,
      read: (id, signal) => api<{ status: string }>(advance(id), { signal }),
      reached: (row) => (status === 'gone' ? row === null : row?.status === status),
      send,
    });
  return {
    notes: async () => (await (require('./db') as typeof import('./db')).getDb()).all('SELECT * FROM meta'),
    pay: pays(false),
    payAtOneTable: pays(true),
    payOne: pays(false, true),
    payOrCorrect: savesRecord(pays(false), () => Promise.reject(new Error('lost, too'))),
    pressedForm,
    pressedIn,
    payInto: paysInto(false),
    payAmongOthers: paysInto(true),
    postAdvance: moves('posted', (id, signal) => post(`${advance(id)}/post`, undefined, { signal })),
    approveAdvance: moves('posted', (id, signal) => post(`${advance(id)}/post`, undefined, { signal }), true),
    dropAdvance: moves('gone', (id, signal) => del(advance(id), undefined, { signal })),
    signIn: async (key: string) => {
      const { access_token, refresh_token } = company.sessions.open(company.people.find((p) => p.key === key)!);
      await useServerStore.getState().setBaseUrl(BASE);
      await useAuthStore.getState().setSession(access_token, refresh_token);
    },
  };
}

let company: Company;
let limit: number;
let answered: number;
let app: ReturnType<typeof startApp>;
let customer: string;
const POST = 'POST /customer-payments';
const next = (kind: Fault['kind'], match = POST, more: Partial<Fault> = {}) =>
  company.faults.next({ kind, match, ...more });
const GET = () => `GET /customers/${customer}/payments`;

const amounts = () =>
  company.tables.payments.filter((one) => one.customer_id === customer).map((one) => Number(one.amount));
const reason = (write: Promise<unknown>) =>
  write.then(
    () => 'done',
    (e) => e.reason ?? e.code ?? (e.status || 'no answer'),
  );
const until = async (happened: () => boolean) => {
  while (!happened()) await new Promise((soon) => setTimeout(soon, 10));
};
const later = (ms: number) => jest.spyOn(Date, 'now').mockReturnValue(Date.now() + ms);

beforeAll(() => i18n.initI18n());
beforeEach(async () => {
  newPhone();
  company = startCompany({ products: 3, judges: false });
  customer = company.tables.customers[4].id;
  company.tables.payments.splice(0);
  const { fetch } = globalThis;
  answered = 0;
  globalThis.fetch = async (url, init) => {
    const response = await fetch(url, init);
    answered++;
    return response;
  };
  limit = 15_000;
  app = startApp();
  await app.signIn('owner');
});
afterEach(() => jest.restoreAllMocks());

test.each<[string, Fault['kind'][], Fault['kind'][], string[], number]>([
  // what happens to the sending, then to the looks; what each press says; how often the money is booked
  ['all is well', [], [], ['done'], 1],
  ['the answer is lost', ['drop'], [], ['done'], 1],
  ['the call never arrives', ['dead'], [], ['no answer', 'done'], 1],
  ['a gateway answers for the server', ['status'], [], ['demo_fault', 'done'], 1],
  ['the look finds no answer either', ['drop'], ['dead'], ['unknown', 'done'], 1],
  [
    'the server stays silent for long',
    ['drop'],
    ['dead', 'dead', 'dead'],
    ['unknown', 'unknown', 'unknown', 'done'],
    1,
  ],
])('%s: what one presses for is booked once', async (_, sends, looks, said, times) => {
  for (const kind of sends) next(kind);
  if (looks.length) next('delay', GET(), { ms: 1 }); // what is there before is read
  for (const kind of looks) next(kind, GET());
  const heard = [];
  for (const _ of said) heard.push(await reason(app.pay({ customer_id: customer, amount: 25 })));
  expect(heard).toEqual(said);
  expect(amounts()).toEqual(Array(times).fill(25));
});

test('nothing is sent before it is known what is there', async () => {
  next('dead', GET());
  expect(await reason(app.pay({ customer_id: customer, amount: 25 }))).toBe('no answer');
  expect(amounts()).toEqual([]);
});

test('a server that takes too long is given a minute more', async () => {
  limit = 1000;
  app = startApp();
  await app.signIn('owner');
  next('delay', POST, { ms: 1500 });
  const press = () => reason(app.pay({ customer_id: customer, amount: 25 }));
  expect(await press()).toBe('wait');
  await until(() => amounts().length > 0);
  expect([await press(), amounts()]).toEqual(['done', [25]]);

  next('hang');
  expect([await press(), await press()]).toEqual(['wait', 'wait']);
  later(61_000);
  expect([await press(), amounts()]).toEqual(['done', [25, 25]]);
});

test('the app that ends while it sends looks first when it is back, and for another sum as well', async () => {
  next('drop');
  next('delay', GET(), { ms: 1 });
  next('hang', GET());
  app.pay({ customer_id: customer, amount: 25 }, '4711').catch(() => {});
  await until(() => amounts().length > 0);
  const notes = JSON.stringify(await app.notes());
  expect([notes.includes('25'), notes.includes('4711')]).toEqual([true, false]);
  endApp();
  app = startApp();
  await app.signIn('owner');
  const press = () => reason(app.pay({ customer_id: customer, amount: 40 }));
  expect([await press(), amounts()]).toEqual(['earlier', [25]]);
  expect([await press(), amounts()]).toEqual(['done', [25, 40]]);
});

test.each([
  ['pay', /yazılıb: \S+ · 500,00 ₼\./],
  ['payInto', /yazılıb: 500,00 ₼\./],
] as const)('who corrects a sum is told what is booked already: %s', async (way, text) => {
  const press = (amount: number) => app[way]({ customer_id: customer, amount });
  next('drop');
  next('delay', GET(), { ms: 1 });
  next('dead', GET());
  expect(await reason(press(500))).toBe('unknown');
  await expect(press(50)).rejects.toThrow(text);
  expect(amounts()).toEqual([500]);
});

test("a note of yesterday's payment does not stand for today's", async () => {
  next('drop');
  next('delay', GET(), { ms: 1 });
  next('dead', GET());
  const press = () => reason(app.pay({ customer_id: customer, amount: 25 }));
  expect(await press()).toBe('unknown');
  later(20 * 3_600_000);
  expect([await press(), await press(), amounts()]).toEqual(['earlier', 'done', [25, 25]]);
});

test('who takes over the phone is not asked about the money of the one before', async () => {
  next('drop');
  next('delay', GET(), { ms: 1 });
  next('dead', GET());
  const press = () => reason(app.pay({ customer_id: customer, amount: 25 }));
  expect(await press()).toBe('unknown');
  await app.signIn('accountant');
  expect(await press()).toBe('done');
  await app.signIn('owner');
  company.tables.payments[1].made_by = 'accountant';
  expect([await press(), amounts()]).toEqual(['done', [25, 25]]);
});

test('who may not see the payments is told, and decides', async () => {
  next('drop');
  next('status', GET(), { status: 403, times: 3 });
  const press = () => reason(app.pay({ customer_id: customer, amount: 25 }));
  expect([await press(), amounts()]).toEqual(['maybe', [25]]);
  expect([await press(), amounts()]).toEqual(['done', [25, 25]]);
});

test.each([
  ['common.yes', 'done', [25]],
  ['common.no', 'no answer', [25]],
  ['common.cancel', 'unknown', [25]],
] as const)('a new payment of another sum is asked about: %s', async (answer, said, booked) => {
  next('dead');
  const { fetch } = globalThis;
  globalThis.fetch = (url, init) => {
    const colleagues = { id: 'x', customer_id: customer, doc_no: 'OD-9', amount: '25.00' };
    if (init?.method === 'POST' && amounts().length === 0) company.tables.payments.push(colleagues);
    return fetch(url, init);
  };
  const press = () => reason(app.pay({ customer_id: customer, amount: 30 }));
  const first = press();
  await until(() => phone.alerts.length > 0);
  expect(phone.alerts[0].message).toContain('OD-9');
  pressAlert(i18n.textOf(answer));
  expect([await first, amounts()]).toEqual([said, booked]);
  if (answer !== 'common.no') return;
  expect([await press(), amounts(), phone.alerts.length]).toEqual(['done', [25, 30], 1]);
});

test("of several equal payments each is asked about, not only a colleague's", async () => {
  next('dead');
  const press = () => reason(app.payAtOneTable({ customer_id: customer, amount: 25 }));
  expect(await press()).toBe('no answer');
  for (const doc_no of ['OD-8', 'OD-9'])
    company.tables.payments.push({ id: doc_no, customer_id: customer, doc_no, amount: '25.00' });
  const second = press();
  for (const [doc_no, answer] of [
    ['OD-8', 'common.no'],
    ['OD-9', 'common.yes'],
  ] as const) {
    await until(() => !!phone.alerts.at(-1)?.message?.includes(doc_no));
    pressAlert(i18n.textOf(answer));
  }
  expect([await second, amounts()]).toEqual(['done', [25, 25]]);
});

test('customers do not wait for each other, and two presses are one', async () => {
  next('delay', POST, { ms: 100 });
  const other = company.tables.customers[5].id;
  const same = { customer_id: customer, amount: 25 };
  const results = await Promise.all([app.pay(same), app.pay({ ...same }), app.pay({ customer_id: other, amount: 7 })]);
  expect(results[0]).toBe(results[1]);
  expect(company.tables.payments.map((one) => Number(one.amount)).sort()).toEqual([25, 7]);
  await app.pay(same);
  expect(amounts()).toEqual([25, 25]);
});

test('a refusal is told as it is, and the next press sends', async () => {
  next('status', POST, { status: 422, code: 'invalid_amount' });
  next('status', POST, { status: 409, code: 'customer_blocked' });
  const press = () => reason(app.pay({ customer_id: customer, amount: 25 }));
  expect([await press(), await press(), await press()]).toEqual(['invalid_amount', 'customer_blocked', 'done']);
  expect(amounts()).toEqual([25]);
});

test('what was read while the form was being filled serves one press', async () => {
  const press = () => reason(app.pay({ customer_id: customer, amount: 25 }));
  app.pay.prepare(customer);
  await until(() => answered === 1);
  next('dead', GET());
  expect([await press(), await press(), amounts()]).toEqual(['done', 'no answer', [25]]);
});

test('a screen that shows what is booked settles what was open', async () => {
  next('dead');
  const sent = { customer_id: customer, amount: 25 };
  expect([await reason(app.pay(sent)), await app.pay.settle(customer)]).toEqual(['no answer', null]);
  company.tables.payments.push({ id: 'late', customer_id: customer, doc_no: 'OD-1', amount: '25.00' });
  expect(await app.pay.settle(customer)).toMatchObject({ input: sent, record: { id: 'late' } });
  expect([await reason(app.pay(sent)), amounts()]).toEqual(['done', [25, 25]]);
});

test('however often a screen presses, nothing is booked twice before it has been told', async () => {
  const form = {};
  const press = () => reason(app.pressedIn(form, () => app.pay({ customer_id: customer, amount: 25 })));
  next('drop');
  next('delay', GET(), { ms: 1 });
  next('dead', GET());
  expect([await press(), await app.pressedIn(form, () => app.pay.settle(customer))]).toEqual(['unknown', null]);
  expect([await press(), await press(), amounts()]).toEqual(['done', 'earlier', [25]]);
  expect([await press(), amounts()]).toEqual(['done', [25, 25]]);
});

test('a press that only finds gives what was sent before, and sends nothing itself, also when it waits first', async () => {
  const form = {};
  const press = (amount: number, finds: boolean) => {
    const work = async () => {
      const same = app.pressedForm() as object;
      await Promise.resolve();
      return app.pressedIn(same, () => app.pay({ customer_id: customer, amount }));
    };
    return reason(app.pressedIn(form, work, finds));
  };
  next('drop');
  next('delay', GET(), { ms: 1 }); // what is there before is read
  next('dead', GET());
  expect([await press(5, false), await press(5, true), await press(6, true)]).toEqual(['unknown', 'done', 'no answer']);
  expect(amounts()).toEqual([5]);
  expect([await press(6, false), amounts()]).toEqual(['done', [5, 6]]);
});

test('whose correction gets lost, too, knows that the first one is there before he gives up', async () => {
  const form = {};
  const press = (amount: number) =>
    reason(app.pressedIn(form, () => app.payOrCorrect(null, { customer_id: customer, amount })));
  next('drop');
  next('delay', GET(), { ms: 1 }); // what is there before is read
  next('dead', GET());
  expect([await press(25), await press(30), amounts()]).toEqual(['unknown', 'earlier', [25]]);
});

test('the same sum from another form is another payment, once the user knows of the first', async () => {
  const press = (form: object) => reason(app.pressedIn(form, () => app.pay({ customer_id: customer, amount: 25 })));
  const [first, second] = [{}, {}];
  next('drop');
  next('delay', GET(), { ms: 1 }); // what is there before is read
  next('dead', GET());
  expect([await press(first), await press(second), amounts()]).toEqual(['unknown', 'earlier', [25]]);
  expect([await press(second), amounts()]).toEqual(['done', [25, 25]]);
});

test('who chooses another customer in a form after a lost answer is told first who has got the money', async () => {
  const [form, elsewhere] = [{}, {}];
  const [, wrong, right, third] = company.tables.customers.map(({ id }) => id as string);
  const press = (from: object, customer_id: string) =>
    reason(app.pressedIn(from, () => app.payOne({ customer_id, amount: 25 })));
  const paid = () => company.tables.payments.map((one) => one.customer_id);
  next('drop');
  next('delay', `GET /customers/${wrong}`, { ms: 1 }); // what is there before is read
  next('dead', `GET /customers/${wrong}`, { times: 2 });
  expect([await press(form, wrong), await press(form, right)]).toEqual(['unknown', 'unknown']);
  expect([await press(elsewhere, third), paid()]).toEqual(['done', [wrong, third]]);
  expect([await press(form, right), paid()]).toEqual(['earlier', [wrong, third]]);
  expect([await press(form, right), paid()]).toEqual(['done', [wrong, third, right]]);
});

test('totals tell by how much they have changed', async () => {
  const press = (amount: number) => reason(app.payInto({ customer_id: customer, amount }));
  next('drop');
  expect([await press(0.3), amounts()]).toEqual(['done', [0.3]]);
  next('dead');
  expect([await press(0.1), await press(0.1), amounts()]).toEqual(['no answer', 'done', [0.3, 0.1]]);
});

test("where many write into the totals, an equal change may be a colleague's", async () => {
  next('dead');
  const press = () => reason(app.payAmongOthers({ customer_id: customer, amount: 77 }));
  expect(await press()).toBe('no answer');
  company.tables.payments.push({ id: 'x', customer_id: customer, amount: '77.00' });
  const second = press();
  await until(() => phone.alerts.length > 0);
  expect(phone.alerts[0].message).toContain('“77,00 ₼”');
  pressAlert(i18n.textOf('common.no'));
  expect([await second, amounts()]).toEqual(['done', [77, 77]]);
});

test('a record that stands where it was to go, or is gone, is a success', async () => {
  const drafts = company.tables.openingAdvances.filter((one) => one.status === 'draft');
  const { id } = drafts[0];
  const path = `/customers/opening-advances/${id}`;
  next('dead', `POST ${path}/post`);
  expect(await reason(app.postAdvance(id))).toBe('no answer');
  next('drop', `POST ${path}/post`);
  expect(await app.postAdvance(id)).toMatchObject({ status: 'posted' });
  expect(await app.postAdvance(id)).toMatchObject({ status: 'posted' }); // refused: a colleague was first
  expect(await reason(app.approveAdvance(id))).toBe('not_draft'); // and that matters here
  expect(await reason(app.dropAdvance(id))).toBe('not_draft');
  drafts[0].status = 'draft';
  next('drop', `DELETE ${path}`);
  expect(await reason(app.dropAdvance(id))).toBe('done');
});

import type { Fault } from 'demo/faults';
import { BASE, signInAs, startCompany } from 'demo/testing';
import { initI18n } from '@/i18n/i18n';
import { newPhone, setOnline } from '@/platform/twins/phone';
import { api } from './api';
import { getDb, getMeta, setMeta } from './db';
import {
  countUnsynced,
  dropJob,
  enqueueJob,
  jobCare,
  leftByOthers,
  orderEditJob,
  pendingJobs,
  replaceJob,
  retryJob,
  storeTried,
  unsyncedJobs,
} from './outbox';
import { keptOffline, readCached, writeCached } from './readCache';
import { settleScope } from './scope';
import { useServerStore } from './server';
import { useAuthStore } from './session';
import { drainAll, drainOutbox, refreshCatalogIfStale, startSync, stopSync, syncNow } from './sync';
import { useSyncStore } from './syncStore';

let company: ReturnType<typeof startCompany>;
let sent: { call: string; headers: Record<string, string>; body: unknown }[];

newPhone();
beforeAll(initI18n);
beforeEach(async () => {
  setOnline(true);
  company = startCompany({ products: 3, judges: false });
  const { fetch } = globalThis;
  sent = [];
  globalThis.fetch = (url, init) => {
    const { method = 'GET', headers = {}, body } = (init ?? {}) as { method?: string; headers?: any; body?: string };
    sent.push({ call: `${method} ${String(url).replace(BASE, '')}`, headers, body: body && JSON.parse(body) });
    return fetch(url, init);
  };
  await signInAs(company, 'owner');
  await settleScope();
  await (await getDb()).exec("DELETE FROM outbox; DELETE FROM products; DELETE FROM meta WHERE key <> 'scope'");
});

const job = async (id: string) =>
  (await getDb()).first<{ status: string; attempts: number; last_error: string | null }>(
    'SELECT status, attempts, last_error FROM outbox WHERE id = ?',
    id,
  );

test('a phone that was offline when the last user left is online for the next one', async () => {
  useSyncStore.getState().patch({ online: false });
  await startSync();
  expect(useSyncStore.getState().online).toBe(true);
  stopSync();
});

test('copies of answers that nobody has renewed for a month go at the start', async () => {
  const clock = jest.spyOn(Date.prototype, 'toISOString').mockReturnValueOnce('2020-01-01T00:00:00.000Z');
  await writeCached('old', '1');
  clock.mockRestore();
  await writeCached('new', '2');
  await startSync();
  stopSync();
  expect([await readCached('old'), await readCached('new')]).toMatchObject([null, { body: '2' }]);
});

const ops = [{ op_id: 'o' }];
test.each([
  ['create_sale', { id: 's' }, 'POST /sales'],
  ['shift_open', { ops }, 'POST /sync/upload'],
  ['shift_close', { ops }, 'POST /sync/upload'],
  ['cash_adjustment', { ops }, 'POST /sync/upload'],
  ['create_customer_request', { name: 'Yeni' }, 'POST /field/customer-requests'],
  ['field_payment', { client_ref: 'p' }, 'POST /field-payments'],
  ['order_edit', { order_id: '7', client_ref: 'e' }, 'PUT /sales-orders/7'],
  ['courier_depart', { order_id: '7' }, 'POST /courier/orders/7/depart'],
  ['courier_delivered', { order_id: '7' }, 'POST /courier/orders/7/delivered'],
  ['courier_returned', { order_id: '7' }, 'POST /courier/orders/7/returned'],
  ['fa_count_scan', { count_id: '7', code: 'a' }, 'POST /fixed-assets/counts/7/scan'],
  ['avto_timer', { job_id: '7', action: 'start' }, 'POST /avto/mechanic/jobs/7/start'],
  ['avto_inspection', { wo_id: '7', item_id: '8', ok: true }, 'PATCH /avto/service/orders/7/inspection/8'],
  ['fa_count_scan', { count_id: '../../sales?x' }, 'POST /fixed-assets/counts/..%2F..%2Fsales%3Fx/scan'],
])('a queued %s calls its endpoint', async (kind, payload, call) => {
  await enqueueJob('j', kind, payload);
  const [{ created_at }] = await unsyncedJobs(kind);
  await drainOutbox();
  expect(sent).toMatchObject([{ call, body: payload, headers: { 'X-Captured-At': created_at } }]);
});

test("the operator's token travels in its header, and leaves the phone when it has served", async () => {
  const payload = { wo_id: '7', action: 'start', body: { client_action_id: 'a' } };
  await enqueueJob('a', 'floor_action', { ...payload, operator_token: 'secret' });
  await enqueueJob('b', 'floor_action', payload);
  await drainOutbox();
  expect(sent.map(({ call, body }) => [call, body])).toEqual(
    Array(2).fill(['POST /manufacturing/shopfloor/work-orders/7/start', payload.body]),
  );
  expect(sent.map(({ headers }) => headers['X-Operator-Token'])).toEqual(['secret', undefined]);
  const rows = await (await getDb()).all<{ payload: string }>('SELECT payload FROM outbox');
  const kept = { by: useAuthStore.getState().claims?.sub };
  expect(rows.map((row) => JSON.parse(row.payload))).toEqual(Array(2).fill({ ...payload, kept }));
});

test.each<[string, Omit<Fault, 'match'>, string | null, string]>([
  ['a server that is down', { kind: 'status', status: 503, message: 'down' }, 'down', 'pending'],
  ['a server in a hurry', { kind: 'status', status: 429, message: 'slow' }, 'slow', 'pending'],
  ['a slow connection', { kind: 'status', status: 408, message: 'late' }, 'late', 'pending'],
  ['an ended session', { kind: 'status', status: 401, message: 'who?', times: 2 }, 'who?', 'pending'],
  ['a dead spot', { kind: 'dead' }, expect.stringMatching('İnternet') as never, 'pending'],
  ["somebody else's page", { kind: 'html' }, expect.any(String) as never, 'pending'],
  ['a refusal', { kind: 'status', status: 422, message: 'no' }, 'no', 'failed'],
  ['a rejected operation', { kind: 'reject', code: 'shift_closed' }, 'shift_closed', 'failed'],
  ['a rejection without a reason', { kind: 'reject' }, 'rejected', 'failed'],
  ['an answer without a result', { kind: 'no_result' }, 'no_result', 'failed'],
])('%s: the write waits and holds up the later ones, or shows as refused', async (_, fault, last_error, status) => {
  await enqueueJob('first', 'shift_open', { ops });
  await enqueueJob('second', 'create_sale', { id: 's' });
  company.faults.next({ ...fault, match: 'POST /sync' });
  await drainOutbox();
  expect(await job('first')).toEqual({ status, attempts: 1, last_error });
  expect(await job('second')).toMatchObject({ status: status === 'pending' ? 'pending' : 'done' });
  expect(useSyncStore.getState()).toMatchObject({
    pendingCount: status === 'pending' ? 2 : 1,
    outboxError: last_error,
  });
  await syncNow();
  expect(await countUnsynced()).toBe(0);
});

test('a write that can never be sent does not hold up the others', async () => {
  await enqueueJob('a', 'sing', {});
  await enqueueJob('b', 'fa_count_scan', { count_id: '..' });
  await enqueueJob('c', 'create_sale', { id: 'c' });
  await drainOutbox();
  expect(await job('a')).toMatchObject({ status: 'failed', last_error: 'unknown job kind: sing' });
  expect(await job('b')).toMatchObject({ status: 'failed' });
  expect(await job('c')).toMatchObject({ status: 'done' });
});

test('a colleague neither sends nor sees nor discards what somebody has left on the phone', async () => {
  await api('/mobile/home'); // tells the phone his name
  await enqueueJob('refused', 'create_sale', { id: 'refused' });
  company.faults.next({ kind: 'status', status: 422, match: 'POST /sales' });
  await drainOutbox();
  await enqueueJob('waits', 'order_edit', { order_id: '7' });
  await signInAs(company, 'cashier');
  await enqueueJob('own', 'create_sale', { id: 'own' });
  sent = [];
  await retryJob('refused');
  await dropJob('refused');
  await syncNow();
  expect(sent.flatMap(({ body }) => body ?? [])).toEqual([{ id: 'own' }]);
  expect([await countUnsynced(), await orderEditJob('7'), await unsyncedJobs('create_sale')]).toEqual([0, null, []]);
  expect(useSyncStore.getState()).toMatchObject({ pendingCount: 0, outboxError: null });
  expect(await leftByOthers()).toMatchObject([{ name: 'Leyla Məmmədova', count: 2 }]);

  await signInAs(company, 'admin'); // who looks after the users
  await dropJob('waits');
  await signInAs(company, 'owner');
  await syncNow();
  expect(await job('refused')).toMatchObject({ status: 'done' });
  expect([await job('waits'), await leftByOthers()]).toEqual([null, []]);
});

test('a write whose author leaves while it is being looked for waits for him', async () => {
  jobCare.create_sale = {
    isBooked: async () => {
      await signInAs(company, 'cashier');
      return false;
    },
  };
  await enqueueJob('a', 'create_sale', { id: 'a', kept: { before: {} } });
  await drainOutbox();
  delete jobCare.create_sale;
  expect([sent, await job('a')]).toMatchObject([[], { status: 'pending' }]);
});

test('a server that never answers is given up after a minute', async () => {
  await enqueueJob('a', 'create_sale', { id: 'a' });
  company.faults.next({ kind: 'hang', match: 'POST /sales' });
  jest.useFakeTimers({ doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] });
  const draining = drainOutbox();
  while (sent.length === 0) await new Promise(setImmediate);
  jest.advanceTimersByTime(60_000);
  jest.useRealTimers();
  await draining;
  expect(await job('a')).toMatchObject({ status: 'pending', attempts: 1 });
});

test('a write that was not sent goes out once, though two ask for it as soon as the first try is over', async () => {
  await enqueueJob('a', 'create_sale', { id: 'a' });
  company.faults.next({ kind: 'dead', match: 'POST /sales' });
  company.faults.next({ kind: 'delay', ms: 50, match: 'POST /sales', times: 2 });
  const first = drainOutbox();
  const over = useSyncStore.subscribe(() => {
    over();
    drainOutbox();
  });
  await Promise.all([first, drainAll()]);
  expect(sent).toHaveLength(2);
});

test('a write taken back while the ones before it are being sent stays on the phone', async () => {
  await enqueueJob('a', 'create_sale', { id: 'a' });
  await enqueueJob('b', 'create_sale', { id: 'b' });
  company.faults.next({ kind: 'delay', ms: 20, match: 'POST /sales' });
  const draining = drainOutbox();
  await dropJob('b');
  await draining;
  expect(sent.map(({ body }) => body)).toEqual([{ id: 'a' }]);
});

test('a queued order edit gives way to a newer one, and its answer is what the phone shows offline', async () => {
  const [order] = company.tables.salesOrders.filter((o) => o.status === 'submitted' && !o.step_index);
  const edit = (client_ref: string) => ({ order_id: order.id, client_ref, note: client_ref, lines: [] });
  await enqueueJob('old', 'order_edit', edit('old'));
  await replaceJob('old', 'new', 'order_edit', edit('new'));
  await expect(replaceJob('new', 'new', 'order_edit', edit('new'))).resolves.toBeUndefined();
  expect(await orderEditJob(order.id)).toMatchObject({ id: 'new' });
  await drainOutbox();
  expect(sent).toHaveLength(1);
  expect(await orderEditJob(order.id)).toBeNull();
  const copy = await readCached(`${useAuthStore.getState().claims?.sub}|/sales-orders/${order.id}`);
  expect(JSON.parse(copy?.body ?? '')).toMatchObject({ id: order.id, note: 'new' });
});

test('writes go out in the order in which they were stored, also when the clock was set back between them', async () => {
  const clock = jest.spyOn(Date.prototype, 'toISOString');
  clock.mockReturnValueOnce('2026-05-02T10:00:00.000Z').mockReturnValueOnce('2026-05-02T09:00:00.000Z');
  await enqueueJob('shift', 'shift_open', { ops });
  await enqueueJob('sale', 'create_sale', { id: 'sale' });
  clock.mockRestore();
  await drainOutbox();
  expect(sent.map(({ call }) => call)).toEqual(['POST /sync/upload', 'POST /sales']);
});

test('fifty writes go out at a time, and an id is taken once', async () => {
  for (let i = 0; i < 60; i++) await enqueueJob(`s${i}`, 'create_sale', { id: `s${i}` });
  await expect(enqueueJob('s1', 'create_sale', {})).rejects.toThrow();
  const left = [];
  for (let i = 0; i < 2; i++) left.push((await drainOutbox(), await countUnsynced()));
  expect(left).toEqual([10, 0]);
});

const HOUR = 3_600_000;
test.each([
  ['a fresh catalogue', 2, 6, null],
  ['an old catalogue', 2, 1, 2],
  ['a catalogue of three days', 72, 6, 72],
  ['a catalogue of eight days', 192, 6, 'full'],
  ['a catalogue from the future', -5, 6, 'full'],
  ['no catalogue', null, 6, 'full'],
])('%s is refreshed by what is needed', async (_, age, maxAge, expected) => {
  await syncNow();
  const last = age === null ? '' : new Date(Date.now() - age * HOUR).toISOString();
  await setMeta('last_catalog_sync', last);
  sent = [];
  await refreshCatalogIfStale(maxAge * HOUR);
  const since = typeof expected === 'number' && new Date(Date.parse(last) - 600_000).toISOString();
  const from = since ? `updated_since=${encodeURIComponent(since)}&` : '';
  const products = `GET /products?${from}limit=2000&offset=0`;
  expect(sent.map(({ call }) => call)).toEqual(expected === null ? [] : [products, 'GET /categories']);
  expect(useSyncStore.getState()).toMatchObject({
    productCount: company.tables.products.length,
    syncing: false,
    error: null,
  });
});

test('a phone whose clock is ahead misses no price', async () => {
  const { fetch } = globalThis;
  const serverTime = Date.now() - HOUR;
  globalThis.fetch = async (url, init) => {
    const answer = await fetch(url, init);
    return new Response(answer.body, { status: answer.status, headers: { Date: new Date(serverTime).toUTCString() } });
  };
  await syncNow();
  sent = [];
  await refreshCatalogIfStale(0);
  const since = new URL(sent[0].call.slice(4), BASE).searchParams.get('updated_since');
  expect(Date.parse(since ?? '')).toBeLessThanOrEqual(serverTime);
});

test('a refresh that fails says so and leaves the catalogue', async () => {
  await syncNow();
  const before = await getMeta('last_catalog_sync');
  company.faults.next({ kind: 'status', status: 500, message: 'broken', match: 'GET /categories' });
  await syncNow();
  expect(useSyncStore.getState()).toMatchObject({
    productCount: company.tables.products.length,
    syncing: false,
    error: 'broken',
  });
  expect(await getMeta('last_catalog_sync')).toBe(before);
});

test("another company finds an empty phone, and the first one its unsent work and its workspaces' notes", async () => {
  await syncNow();
  await storeTried('a', 'courier_depart', { order_id: 'a' });
  await storeTried('b', 'courier_depart', { order_id: 'b' });
  await enqueueJob('a', 'courier_depart', { order_id: 'a' });
  await setMeta('pos_held_sales', '[1]');
  await writeCached('x|/mobile/home', '{}');
  const counts = async () => {
    const tables = ['products', 'categories', 'outbox', 'read_cache'];
    const db = await getDb();
    return Promise.all(tables.map(async (table) => (await db.all(`SELECT 1 FROM ${table}`)).length > 0));
  };
  expect(await counts()).toEqual([true, true, true, true]);
  await signInAs(company, 'neighbour');
  await settleScope();
  expect([await counts(), await getMeta('pos_held_sales')]).toEqual([[false, false, false, false], null]);
  await signInAs(company, 'cashier');
  await settleScope();
  expect([await counts(), await getMeta('pos_held_sales')]).toEqual([[false, false, true, false], '[1]']);
  expect(await (await getDb()).all("SELECT id FROM outbox WHERE status = 'pending'")).toEqual([
    { id: 'a' },
    { id: 'b' },
  ]);
});

test.each([
  ['that has become a protected one takes the unsent work along', BASE.replace('http:', 'https:'), 1],
  ['on another server gets none of it', 'https://other.test/api', 0],
  ['of a neighbour on the same host gets none of it', BASE.replace('/api', '/other/api'), 0],
  ['without its "/api" is the same one', BASE.replace('/api', ''), 1],
])('an address %s', async (_, address, unsent) => {
  await enqueueJob('a', 'create_sale', { id: 'a' });
  await useServerStore.getState().setBaseUrl(address);
  await settleScope();
  expect([await countUnsynced(), (await pendingJobs()).length]).toEqual([unsent, unsent]);
});

test('a database that knew only the company keeps its unsent work', async () => {
  await syncNow();
  await enqueueJob('a', 'create_sale', { id: 'a' });
  await setMeta('tenant_id', useAuthStore.getState().claims?.tid ?? '');
  await (await getDb()).run("DELETE FROM meta WHERE key = 'scope'");
  await settleScope();
  expect([await countUnsynced(), await getMeta('last_catalog_sync')]).toEqual([1, null]);
  expect(await getMeta('scope')).toContain(BASE);
});

const id = '0f8fad5b-d9cb-469f-a165-70867728950e';
test.each([
  ['/customers?q=a&limit=50', true],
  ['/customers', false],
  [`/customers/${id}`, true],
  [`/customers/${id.toUpperCase()}`, false],
  [`/customers/${id}/`, false],
  [`/customers/${id}/price-overview`, true],
  ['/me/payments', true],
  ['/me/payments?days=7', true],
  ['/field-payments/settings?x=1', false],
  ['/manufacturing/downtime-reasons?kind=scrap', true],
  ['/manufacturing/downtime-reasons?kind=other', false],
  ['/v2/mobile/home', false],
])('%s is kept for offline: %s', (path, kept) => expect(keptOffline(path)).toBe(kept));

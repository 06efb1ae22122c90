import { createCompany } from 'demo/createCompany';
import { dice } from 'demo/kit';
import { BASE, routeTo } from 'demo/testing';
import * as i18n from '@/i18n/i18n';
import { endApp, newPhone, setOnline } from '@/platform/twins/phone';

// Whatever happens between a phone and its companies, a write that the app has confirmed is on its company's server once,
// in its order and in its author's name, or he can see it as refused. Each seed is one day of queueing, dead spots, refusals, lost
// answers, ended sessions, changes of user and of company, and ended apps. SEED=17 plays one again and tells its steps.

/** A start of the app: its modules begin with nothing in memory, but for the texts, which take long to load. */
function startApp() {
  jest.resetModules();
  jest.doMock('@/i18n/i18n', () => i18n);
  return {
    outbox: require('./outbox') as typeof import('./outbox'),
    sync: require('./sync') as typeof import('./sync'),
    server: (require('./server') as typeof import('./server')).useServerStore.getState(),
    session: (require('./session') as typeof import('./session')).useAuthStore,
  };
}

const PAYLOADS: Record<string, (id: string) => object> = {
  create_sale: (id) => ({ id }),
  field_payment: (id) => ({ client_ref: id }),
  shift_open: (id) => ({ ops: [{ op_id: id }] }),
  courier_delivered: (id) => ({ order_id: 'o1', client_ref: id }),
  fa_count_scan: (id) => ({ count_id: 'c1', client_ref: id }),
};
const KINDS = Object.keys(PAYLOADS);

const server = createCompany({ products: 3, judges: false });
const person = (key: string) => server.people.find((p) => p.key === key || p.id === key)!;
const COLLEAGUES = ['cashier', 'agent'];
const NEIGHBOUR = 'neighbour'; // of another company on the same server

async function playDay(seed: number, steps: string[]) {
  const roll = dice(seed);
  newPhone();
  let app = startApp();
  const stored: { id: string; by: string; confirmed: boolean }[] = [];

  const instants = async (most: number) => {
    for (let i = roll(most); i > 0; i--) await null;
  };
  const signIn = async (key: string, { server: address, session, sync } = app) => {
    const { access_token, refresh_token } = server.sessions.open(person(key));
    await address.setBaseUrl(BASE);
    await session.getState().setSession(access_token, refresh_token);
    const started = sync.startSync();
    if (roll(2)) await started;
  };
  const store = async () => {
    const { session, outbox } = app; // another one may have started before this ends
    if (!session.getState().accessToken) await signIn(COLLEAGUES[0]);
    const { claims } = session.getState();
    if (!claims) return; // signed out again by then
    const kind = KINDS[roll(KINDS.length)];
    const write = { id: `${seed}.${stored.length}`, by: claims.sub, confirmed: false };
    stored.push(write);
    try {
      await outbox.enqueueJob(write.id, kind, PAYLOADS[kind](write.id));
      write.confirmed = true;
    } catch (e) {
      if (session.getState().claims?.tid === claims.tid) throw e; // refused only to who is signed out
    }
  };
  const restart = async () => {
    app.sync.stopSync();
    endApp();
    app = startApp();
    await Promise.all([app.server.restore(), app.session.getState().restore()]);
    if (app.session.getState().accessToken) app.sync.startSync();
  };

  const happenings: [times: number, name: string, happen: () => unknown][] = [
    [12, 'store a write', store],
    [4, 'send', () => app.sync.drainOutbox()],
    [4, 'begin to send', () => void app.sync.drainOutbox()],
    [3, 'time passes', () => new Promise((resolve) => setTimeout(resolve))],
    [2, 'the network goes', () => setOnline(false)],
    [3, 'the network is back', () => setOnline(true)],
    [2, 'the next answer is lost', () => server.faults.next({ kind: 'drop' })],
    [1, 'the next call does not get through', () => server.faults.next({ kind: 'dead' })],
    [1, 'the server is down', () => server.faults.next({ kind: 'status', status: 503 })],
    [1, 'too many calls', () => server.faults.next({ kind: 'status', status: 429 })],
    [1, 'a stray page answers', () => server.faults.next({ kind: 'html', match: 'POST' })],
    [2, 'the next write is refused', () => server.faults.next({ kind: 'status', status: 422, match: 'POST' })],
    [1, 'the next operation is rejected', () => server.faults.next({ kind: 'reject', match: '/sync' })],
    [1, 'the session runs out', () => server.sessions.expire()],
    [1, 'the session is replaced', () => server.sessions.replace()],
    [1, 'a colleague signs in', () => signIn(COLLEAGUES[roll(2)])],
    [2, 'another company signs in', () => signIn(NEIGHBOUR)],
    [2, 'the first company signs in', () => signIn(COLLEAGUES[0])],
    [1, 'the app is ended', restart],
    [
      1,
      'the app is ended while it stores a write',
      async () => {
        store();
        await instants(20);
        await restart();
      },
    ],
    [
      1,
      'the app is ended while another company signs in',
      async () => {
        signIn([NEIGHBOUR, COLLEAGUES[0]][roll(2)]);
        await instants(60);
        await restart();
      },
    ],
  ];
  const wheel = happenings.flatMap((happening) => Array<typeof happening>(happening[0]).fill(happening));

  await signIn(COLLEAGUES[0]);
  for (let step = 0; step < 40; step++) {
    const [, name, happen] = wheel[roll(wheel.length)];
    steps.push(name);
    await happen();
  }

  setOnline(true);
  server.faults.clear();
  const left = [];
  for (const key of [NEIGHBOUR, ...COLLEAGUES]) {
    await signIn(key);
    await app.sync.startSync();
    for (let tries = 0; tries < 100 && (await app.outbox.pendingJobs()).length > 0; tries++) {
      await app.sync.drainOutbox();
      await new Promise((resolve) => setTimeout(resolve)); // another drain may be under way
    }
    const unsent = (await Promise.all(KINDS.map(app.outbox.unsyncedJobs))).flat();
    const refused = unsent.filter((job) => job.status === 'failed').map((job) => job.id);
    left.push({ name: key, refused, waiting: unsent.length - refused.length });
  }
  app.sync.stopSync();
  endApp();
  const arrived = [NEIGHBOUR, COLLEAGUES[0]].flatMap((key) => server.companyOf(person(key)).tables.received.splice(0));
  return left.map(({ name, refused, waiting }) => {
    const { id: author } = person(name);
    const received = arrived.filter((write) => write.sent_by === author).map((write) => write.id);
    const expected = stored
      .filter(({ id, by, confirmed }) => by === author && !refused.includes(id) && (confirmed || received.includes(id)))
      .map(({ id }) => id);
    return { name, waiting, received, expected };
  });
}

const only = Number(process.env.SEED);
const seeds = only ? [only] : Array.from({ length: 100 }, (_, i) => i + 1);

test('every confirmed write arrives once and in order, or shows as refused', async () => {
  routeTo(server);
  for (const seed of seeds) {
    const steps: string[] = [];
    const days = await playDay(seed, steps);
    const story = `SEED=${seed}: ${steps.join(', ')}`;
    if (only) console.log(story);
    for (const { name, waiting, received, expected } of days) {
      expect({ story, name, waiting, received }).toEqual({ story, name, waiting: 0, received: expected });
    }
  }
}, 120_000);

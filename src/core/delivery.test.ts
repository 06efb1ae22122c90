import type { Company } from 'demo/company';
import { dice } from 'demo/kit';
import { endApp, newPhone, phone, setOnline } from '@/platform/twins/phone';

// Whatever happens between a phone and its company, a write that the app has confirmed is on the server once and in its
// order, or the user can see it as refused. Each seed is one day of queueing, dead spots, refusals, lost answers, ended
// sessions, changes of user and of company, and ended apps. SEED=17 plays one again and tells its steps.

type App = {
  outbox: typeof import('./outbox');
  sync: typeof import('./sync');
  syncStore: typeof import('./syncStore');
  demo: typeof import('demo/testing');
};

/** A start of the app: its modules begin with nothing in memory. */
function startApp(): App {
  jest.resetModules();
  return {
    outbox: require('./outbox'),
    sync: require('./sync'),
    syncStore: require('./syncStore'),
    demo: require('demo/testing'),
  };
}

const KINDS = ['create_sale', 'field_payment', 'courier_delivered', 'shift_open', 'fa_count_scan'];
const payloadOf = (kind: string, id: string) => {
  if (kind === 'shift_open') return { ops: [{ op_id: id }] };
  if (kind === 'fa_count_scan') return { count_id: 'c1', code: id, scan: id };
  if (kind === 'courier_delivered') return { order_id: 'o1', scan: id };
  return kind === 'field_payment' ? { client_ref: id, scan: id } : { id, scan: id };
};
const idOf = (record: Record<string, unknown>) => String(record.op_id ?? record.scan);

async function playDay(seed: number, steps: string[]) {
  endApp();
  newPhone();
  const roll = dice(seed);
  let app = startApp();
  const company: Company = app.demo.startCompany({ products: 3 });
  const confirmed: string[] = [];
  let inside = true; // somebody of the first company is signed in
  let clock = Date.now() - 3_600_000;
  const time = jest.spyOn(Date, 'now').mockImplementation(() => ++clock);

  const signIn = async (who: string) => {
    await app.demo.signInAs(company, who);
    await app.sync.startSync();
    inside = who !== 'neighbour';
  };
  await signIn('cashier');

  const happenings: [string, () => unknown][] = [
    [
      'queue',
      async () => {
        if (!inside) return;
        const id = `job ${seed}.${confirmed.length}`;
        const kind = KINDS[roll(KINDS.length)];
        await app.outbox.enqueueJob(id, kind, payloadOf(kind, id));
        confirmed.push(id);
      },
    ],
    ['drain', () => app.sync.drainOutbox()],
    ['start to drain', () => void app.sync.drainOutbox()],
    ['cut the network', () => setOnline(false)],
    ['network is back', () => setOnline(true)],
    ['next answer is lost', () => company.faults.next({ kind: 'drop' })],
    ['next call does not get through', () => company.faults.next({ kind: 'dead' })],
    ['server is down', () => company.faults.next({ kind: 'status', status: 503 })],
    ['too many calls', () => company.faults.next({ kind: 'status', status: 429 })],
    ['next write is refused', () => company.faults.next({ kind: 'status', status: 422, match: 'POST' })],
    ['session runs out', () => company.sessions.expire()],
    ['session is replaced', () => company.sessions.replace()],
    ['a colleague signs in', () => signIn('agent')],
    ['another company signs in', () => signIn('neighbour')],
    ['the first company is back', () => signIn('cashier')],
    [
      'app is ended and started',
      async () => {
        endApp();
        app = startApp();
        app.demo.routeTo(company);
        await signIn('cashier');
      },
    ],
  ];
  const weights = [12, 4, 4, 2, 2, 2, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1];
  const wheel = weights.flatMap((weight, i) => Array(weight).fill(i));

  for (let step = 0; step < 40; step++) {
    const [name, happen] = happenings[wheel[roll(wheel.length)]];
    steps.push(name);
    await happen();
  }
  setOnline(true);
  company.faults.clear();
  await signIn('cashier');
  for (let tries = 0; tries < 100 && (await app.outbox.pendingJobs()).length > 0; tries++) {
    await app.sync.drainOutbox();
    await new Promise((resolve) => setTimeout(resolve)); // another drain may be under way
  }

  const received = company.tables.received.map(idOf);
  const refused = (await Promise.all(KINDS.map((kind) => app.outbox.unsyncedJobs(kind)))).flat();
  time.mockRestore();
  app.sync.stopSync();
  const refusedIds = refused.filter((job) => job.status === 'failed').map((job) => job.id);
  return { received, refusedIds, waiting: refused.length - refusedIds.length, confirmed };
}

const only = Number(process.env.SEED);
const seeds = only ? [only] : Array.from({ length: 100 }, (_, i) => i + 1);

test('every confirmed write arrives once and in order, or shows as refused', async () => {
  for (const seed of seeds) {
    const steps: string[] = [];
    const { received, refusedIds, waiting, confirmed } = await playDay(seed, steps);
    const story = `seed ${seed}: ${steps.join(', ')}`;
    if (only) console.log(story);
    expect({ story, waiting, received }).toEqual({
      story,
      waiting: 0,
      received: confirmed.filter((id) => !refusedIds.includes(id)),
    });
  }
  expect(phone.online).toBe(true);
}, 120_000);

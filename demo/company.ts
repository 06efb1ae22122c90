import { Hono } from 'hono';
import { auth, Sessions } from './auth';
import { catalog } from './catalog';
import { Faults, Lost } from './faults';
import { home } from './home';
import { type App, type Env, Refusal, type Row } from './kit';
import { outbox } from './outbox';
import { PEOPLE } from './people';
import { portal } from './portal';

type Options = {
  products?: number;
  /** The reason for which the next synchronised operation is rejected, if any. */
  rejectSync?: () => string | null;
};

/** The records of the company, by name of their table. */
type Tables = Record<string, Row[]>;

export type Company = {
  app: App;
  options: Options;
  tables: Tables;
  faults: Faults;
  sessions: Sessions;
  /** Answers a request to the company's server; fails when the answer is lost on the way. */
  fetch: (request: Request) => Promise<Response>;
};

export { PEOPLE as people };

/** A company's own server, in memory: `/api` and what lies below it. */
export function createCompany(options: Options = {}): Company {
  const app: App = new Hono<Env>();
  const sessions = new Sessions();
  const faults = new Faults();
  const tables: Tables = { received: [], uploads: [], salesOrders: [] };
  const done = new Map<string, Response>();

  app.onError((error, c) => {
    if (error instanceof Refusal) return c.json({ detail: error.detail }, error.status as 400);
    console.error(error);
    return c.json({ detail: String(error) }, 500);
  });
  app.notFound((c) => c.json({ detail: `${c.req.method} ${c.req.path} is not served` }, 404));
  app.use(async (c, next) => {
    const token = c.req.header('Authorization')?.slice(7);
    if (token && !c.req.path.startsWith('/portal')) c.set('person', sessions.whose(token));
    await next();
  });
  app.get('/healthz', (c) => c.json({ status: 'ok' }));

  // Fixed switches for the tests that drive a browser.
  app.post('/demo/faults', async (c) => {
    const { action, ...fault } = await c.req.json();
    if (action === 'expire') sessions.expire();
    else if (action === 'replace') sessions.replace();
    else if (action === 'clear') faults.clear();
    else faults.next(fault);
    return c.body(null, 204);
  });

  const company: Company = { app, options, tables, faults, sessions, fetch };
  for (const module of [auth, home, catalog, outbox, portal]) module(company);

  /** What tells a repeated write from a new one; null for a request that carries no mark. */
  async function markOf(request: Request): Promise<string | null> {
    const writes = request.method !== 'GET' && request.headers.get('Content-Type')?.includes('json');
    const sent =
      writes &&
      (await request
        .clone()
        .json()
        .catch(() => null));
    const id = sent?.id ?? sent?.client_ref ?? sent?.ops?.[0]?.op_id;
    const captured = request.headers.get('X-Captured-At');
    return sent && (id || captured)
      ? [request.method, request.url, id ?? captured + JSON.stringify(sent)].join(' ')
      : null;
  }

  async function fetch(request: Request): Promise<Response> {
    const url = new URL(request.url);
    const path = url.pathname.replace(/^\/api(?=\/|$)/, '');
    const inner = new Request(new URL(path + url.search, url), request);
    if (path.startsWith('/demo/')) return app.fetch(inner);
    const mark = await markOf(inner);
    const first = mark && done.get(mark);
    if (first) return faults.around(request.method, path, async () => first.clone(), true);
    return faults.around(request.method, path, async () => {
      const answer = await app.fetch(inner);
      if (mark && answer.ok) done.set(mark, answer.clone());
      return answer;
    });
  }
  return company;
}

export { Lost };

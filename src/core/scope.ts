import { dropStoredFiles } from '@/platform/files';
import {
  type Database,
  getDb,
  getMeta,
  openWithSchema,
  type Statements,
  setMeta,
  TAKE_UP,
  wipeCatalog,
  wipeLocalData,
} from './db';
import { queue } from './queue';
import { getStoredBaseUrl, leavesServer } from './server';
import { useAuthStore } from './session';

/** Whom the local data belongs to: one company on one server. None without either. */
export function currentScope(): string | null {
  const server = getStoredBaseUrl();
  const company = useAuthStore.getState().claims?.tid;
  return server && company ? `${server}|${company}` : null;
}

/** Who is signed in where: what was begun in one session must not go on in another one. */
export const currentSession = () => `${currentScope()}|${useAuthStore.getState().claims?.sub}`;

/** The change to another company and the writes of the catalogue, one after another. */
export const exclusive = queue();

// What a company has not yet sent waits in a file of its own while another company uses the phone.
const ASIDE = ['CREATE TABLE aside (scope TEXT PRIMARY KEY NOT NULL, jobs TEXT NOT NULL, meta TEXT NOT NULL);'];
let opening: Promise<Database> | null = null;
const asideDb = () => {
  opening ??= openWithSchema('tarquen-aside.db', ASIDE).catch((e) => {
    opening = null; // tried again: until then nobody of another company could store a sale
    throw e;
  });
  return opening;
};

async function setAside(scope: string, tx: Statements) {
  const jobs = await tx.all("SELECT * FROM outbox WHERE status <> 'done' ORDER BY rowid");
  const meta = await tx.all("SELECT * FROM meta WHERE key NOT IN ('scope', 'last_catalog_sync', 'tenant_id')");
  const aside = await asideDb();
  await aside.run('INSERT OR REPLACE INTO aside VALUES (?, ?, ?)', scope, JSON.stringify(jobs), JSON.stringify(meta));
}

/** Brings back what was set aside, together with the scope: an app ended in between has done all of it or nothing. */
async function takeOver(scope: string) {
  const aside = await asideDb();
  const kept = await aside.first<{ jobs: string; meta: string }>('SELECT * FROM aside WHERE scope = ?', scope);
  await (await getDb()).transaction(async (tx) => {
    if (kept) {
      const columns = ['id', 'kind', 'payload', 'status', 'attempts', 'last_error', 'created_at'];
      const values = columns.map((column) => `value ->> '${column}'`);
      await tx.run(`INSERT OR IGNORE INTO outbox (${columns}) SELECT ${values} FROM json_each(?)`, kept.jobs);
      await tx.run(
        "INSERT OR REPLACE INTO meta SELECT value ->> 'key', value ->> 'value' FROM json_each(?)",
        kept.meta,
      );
      await tx.exec(TAKE_UP);
    }
    await setMeta('scope', scope, tx);
  });
  await aside.run('DELETE FROM aside WHERE scope = ?', scope);
}

/** The names of files that belong to a company begin so: they go with its data. */
export const COMPANY_FILES = 'qaime-';

/** False on a new phone, whose first offline copies are just being written. */
async function holdsData() {
  const tables = 'SELECT 1 FROM products UNION ALL SELECT 1 FROM outbox UNION ALL SELECT 1 FROM meta LIMIT 1';
  return (await (await getDb()).first(tables)) !== null;
}

/** The same company under another form of its server's address, as when that has become a protected one. */
function isSameCompany(before: string, now: string) {
  const [from, to] = [before.lastIndexOf('|'), now.lastIndexOf('|')];
  return before.slice(from) === now.slice(to) && !leavesServer(before.slice(0, from), now.slice(0, to));
}

/** Makes the local data those of the company now signed in. Nothing of another company stays readable. */
export const settleScope = () =>
  exclusive(async () => {
    const { accessToken, claims } = useAuthStore.getState();
    const scope = currentScope();
    const stored = await getMeta('scope');
    if (!accessToken || stored === scope) return; // who has signed out meanwhile leaves everything as it is
    // A database of an earlier version knew the company only.
    const same = scope && (stored ? isSameCompany(stored, scope) : (await getMeta('tenant_id')) === claims?.tid);
    if (!same) await dropStoredFiles(COMPANY_FILES).catch(() => {}); // they can be loaded again
    if (same) await wipeCatalog();
    else if (stored) await wipeLocalData((tx) => setAside(stored, tx));
    else if (await holdsData()) await wipeLocalData();
    if (scope) await takeOver(scope);
  });

/**
 * Reads or stores something of the company signed in at the time of the call, and never among the data of another one:
 * when the phone still holds those, they are put away first.
 */
export async function inScope<T>(work: (tx: Statements) => Promise<T>): Promise<T> {
  const scope = currentScope();
  for (;;) {
    const done = await (await getDb()).transaction(async (tx) => {
      const mine = !scope || (await getMeta('scope', tx)) === scope;
      return mine ? { result: await work(tx) } : null;
    });
    if (done) return done.result;
    if (currentScope() !== scope) throw new Error('the session ended before the data could be reached');
    await settleScope();
  }
}

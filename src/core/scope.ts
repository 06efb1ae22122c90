import { type Database, getDb, getMeta, openWithSchema, setMeta, wipeCatalog, wipeLocalData } from './db';
import type { OutboxJob } from './outbox';
import { getStoredBaseUrl } from './server';
import { useAuthStore } from './session';

/** Whom the local data belongs to: one company on one server. None without either. */
export function currentScope(): string | null {
  const server = getStoredBaseUrl();
  const company = useAuthStore.getState().claims?.tid;
  return server && company ? `${server}|${company}` : null;
}

// What a company has not yet sent waits in a file of its own while another company uses the phone.
const ASIDE = [
  `CREATE TABLE jobs (scope TEXT NOT NULL, place INTEGER NOT NULL, job TEXT NOT NULL);
   CREATE TABLE meta (scope TEXT NOT NULL, key TEXT NOT NULL, value TEXT);`,
];
let opening: Promise<Database> | null = null;
const asideDb = () => {
  opening ??= openWithSchema('tarquen-unsent.db', ASIDE);
  return opening;
};

const OWN_KEYS = "('scope', 'last_catalog_sync', 'tenant_id')";

async function setAside(scope: string) {
  const db = await getDb();
  const jobs = await db.all<OutboxJob>("SELECT * FROM outbox WHERE status <> 'done' ORDER BY created_at, rowid");
  const meta = await db.all<{ key: string; value: string | null }>(`SELECT * FROM meta WHERE key NOT IN ${OWN_KEYS}`);
  await forget(scope, (tx) =>
    Promise.all([
      ...jobs.map((job, place) => tx.run('INSERT INTO jobs VALUES (?, ?, ?)', scope, place, JSON.stringify(job))),
      ...meta.map(({ key, value }) => tx.run('INSERT INTO meta VALUES (?, ?, ?)', scope, key, value)),
    ]),
  );
}

async function forget(scope: string, then?: (tx: Pick<Database, 'run'>) => Promise<unknown>) {
  await (await asideDb()).transaction(async (tx) => {
    await tx.run('DELETE FROM jobs WHERE scope = ?', scope);
    await tx.run('DELETE FROM meta WHERE scope = ?', scope);
    await then?.(tx);
  });
}

/** Brings back what was set aside, together with the scope: after an end of the app in between it is all done or all to do. */
async function takeOver(scope: string) {
  const aside = await asideDb();
  const jobs = await aside.all<{ job: string }>('SELECT job FROM jobs WHERE scope = ? ORDER BY place', scope);
  const meta = await aside.all<{ key: string; value: string }>('SELECT key, value FROM meta WHERE scope = ?', scope);
  await (await getDb()).transaction(async (tx) => {
    for (const { job } of jobs) {
      const { id, kind, payload, status, attempts, last_error, created_at }: OutboxJob = JSON.parse(job);
      const row = [id, kind, payload, status, attempts, last_error, created_at];
      await tx.run('INSERT OR IGNORE INTO outbox VALUES (?, ?, ?, ?, ?, ?, ?)', ...row);
    }
    for (const { key, value } of meta) await setMeta(key, value, tx);
    await setMeta('scope', scope, tx);
  });
}

/** False on a new phone, whose first offline copies are just being written. */
async function holdsData() {
  const tables = 'SELECT 1 FROM products UNION ALL SELECT 1 FROM outbox UNION ALL SELECT 1 FROM meta LIMIT 1';
  return (await (await getDb()).first(tables)) !== null;
}

/** Makes the local data those of the company now signed in. Nothing of another company stays readable. */
export async function settleScope() {
  const scope = currentScope();
  const stored = await getMeta('scope');
  if (stored !== scope) {
    const company = useAuthStore.getState().claims?.tid;
    const sameCompany = !stored && scope && company && (await getMeta('tenant_id')) === company;
    if (sameCompany)
      await wipeCatalog(); // a database of an earlier version, which knew the company only
    else if (stored || (await holdsData())) {
      if (stored) await setAside(stored);
      await wipeLocalData();
    }
    if (scope) await takeOver(scope);
  }
  if (scope) await forget(scope); // it lives in the main file now; a second copy would be sent again some day
}

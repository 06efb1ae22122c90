import { getDb } from './db';

const ID = '[0-9a-f-]{36}';

/** The answers that the phone keeps for the moments without a network. */
const KEPT = [
  '/mobile/home',
  '/customers\\?.*',
  `/customers/${ID}`,
  `/customer-card/${ID}`,
  `/customers/${ID}/price-overview`,
  '/customer-card/inventory\\?offset=0&limit=1',
  `/field/customers/${ID}`,
  '/field/inventory\\?offset=0&limit=1',
  '/sales-orders\\?.*',
  `/sales-orders/${ID}`,
  '/field-payments/settings',
  '/me/payments.*',
  '/manufacturing/settings',
  '/manufacturing/shopfloor/device',
  '/manufacturing/shopfloor/operators',
  `/manufacturing/shopfloor/work-centers/${ID}`,
  `/manufacturing/shopfloor/work-orders/${ID}`,
  '/manufacturing/downtime-reasons\\?kind=(?:downtime|scrap)',
];
const KEPT_PATH = new RegExp(`^(?:${KEPT.join('|')})$`, 's');

export const keptOffline = (path: string) => KEPT_PATH.test(path);

/** The kept answer and when it came, or null; a cache that fails is an empty one. */
export async function readCached(key: string): Promise<{ body: string; at: string } | null> {
  try {
    return (await (await getDb()).first('SELECT body, at FROM read_cache WHERE key = ?', key)) ?? null;
  } catch {
    return null;
  }
}

export async function writeCached(key: string, body: string) {
  try {
    const now = new Date().toISOString();
    await (await getDb()).run(
      `INSERT INTO read_cache (key, body, at) VALUES (?, ?, ?)
       ON CONFLICT (key) DO UPDATE SET body = excluded.body, at = excluded.at`,
      key,
      body,
      now,
    );
  } catch {
    // the answer itself has reached its screen
  }
}

const LONGEST = 30 * 24 * 60 * 60 * 1000;

/** What nobody has asked for in a month is not worth its room on the phone. */
export async function dropOldCopies() {
  try {
    const oldest = new Date(Date.now() - LONGEST).toISOString();
    await (await getDb()).run('DELETE FROM read_cache WHERE at < ?', oldest);
  } catch {
    // tried again at the next start
  }
}

export async function clearReadCache() {
  try {
    await (await getDb()).run('DELETE FROM read_cache');
  } catch {
    // entries carry their user's id, so nobody else is served from them
  }
}

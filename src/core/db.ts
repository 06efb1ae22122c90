import { openDatabase, type Param, type RawDatabase } from '@/platform/database';
import { queue } from './queue';

export type Statements = {
  exec(script: string): Promise<void>;
  run(sql: string, ...params: Param[]): Promise<{ changes: number }>;
  first<T>(sql: string, ...params: Param[]): Promise<T | null>;
  all<T>(sql: string, ...params: Param[]): Promise<T[]>;
};
export type Database = Statements & {
  /** Inside, use `tx` only: any other statement waits for the end of the transaction, which would then never come. */
  transaction<T>(work: (tx: Statements) => Promise<T>): Promise<T>;
};

/** The schema, step by step. A step that has been released is never changed: phones out there have taken it. */
export const MIGRATIONS = [
  `CREATE TABLE products (
    id TEXT PRIMARY KEY NOT NULL,
    barcode TEXT,
    name_az TEXT NOT NULL,
    name_ru TEXT,
    category_id TEXT,
    cost_price REAL NOT NULL DEFAULT 0,
    sale_price REAL NOT NULL DEFAULT 0,
    vat_rate REAL NOT NULL DEFAULT 0,
    unit TEXT NOT NULL DEFAULT '',
    promo_price REAL,
    promo_from TEXT,
    promo_until TEXT,
    is_favorite INTEGER NOT NULL DEFAULT 0,
    active INTEGER NOT NULL DEFAULT 1
  );
  CREATE INDEX idx_products_barcode ON products (barcode);
  CREATE INDEX idx_products_category ON products (category_id);
  CREATE TABLE categories (
    id TEXT PRIMARY KEY NOT NULL,
    name TEXT NOT NULL,
    parent_id TEXT,
    product_count INTEGER NOT NULL DEFAULT 0
  );
  CREATE TABLE outbox (
    id TEXT PRIMARY KEY NOT NULL,
    kind TEXT NOT NULL,
    payload TEXT NOT NULL,
    status TEXT NOT NULL DEFAULT 'pending',
    attempts INTEGER NOT NULL DEFAULT 0,
    last_error TEXT,
    created_at TEXT NOT NULL
  );
  CREATE INDEX idx_outbox_status ON outbox (status);
  CREATE TABLE meta (key TEXT PRIMARY KEY NOT NULL, value TEXT);`,
  'CREATE TABLE read_cache (key TEXT PRIMARY KEY NOT NULL, body TEXT NOT NULL, at TEXT NOT NULL);',
  // Whose work it is: the empty text for what was stored before that was noted.
  `ALTER TABLE outbox ADD COLUMN author TEXT AS (ifnull(payload ->> '$.kept.by', ''));
  CREATE INDEX idx_outbox_author ON outbox (author, status);`,
];

/**
 * What was just being sent when the app ended, or when another company came to the phone, waits from then on: the server may
 * lack it. Terminals of an earlier version have noted theirs in `meta`.
 */
export const TAKE_UP = `
  INSERT OR IGNORE INTO outbox (id, kind, payload, created_at)
    SELECT value ->> '$.id', 'floor_action', json_set(value -> '$.write', '$.kept.by', substr(key, 15)),
      strftime('%Y-%m-%dT%H:%M:%fZ')
    FROM meta WHERE key LIKE 'floor_sending|%' AND json_valid(value);
  DELETE FROM meta WHERE key LIKE 'floor_sending|%';
  UPDATE outbox SET status = 'pending' WHERE status = 'sending';`;

const statements = (raw: RawDatabase): Statements => ({
  exec: (script) => raw.exec(script),
  run: (sql, ...params) => raw.run(sql, params),
  first: async <T>(sql: string, ...params: Param[]) => (await raw.all<T>(sql, params))[0] ?? null,
  all: (sql, ...params) => raw.all(sql, params),
});

/**
 * All statements share one connection, so each waits for its turn. A transaction takes one turn as a whole:
 * a sale queued meanwhile would otherwise join it, and disappear when it rolls back.
 */
function inTurns(raw: RawDatabase): Database {
  const turn = queue();
  const now = statements(raw);
  return {
    exec: (...a) => turn(() => now.exec(...a)),
    run: (...a) => turn(() => now.run(...a)),
    first: <T>(...a: Parameters<Statements['first']>) => turn(() => now.first<T>(...a)),
    all: <T>(...a: Parameters<Statements['all']>) => turn(() => now.all<T>(...a)),
    transaction: (work) =>
      turn(async () => {
        await raw.exec('BEGIN IMMEDIATE');
        try {
          const result = await work(now);
          await raw.exec('COMMIT');
          return result;
        } catch (e) {
          await raw.exec('ROLLBACK').catch(() => {}); // SQLite may have rolled back by itself
          throw e;
        }
      }),
  };
}

/** Opens a database file and brings it to the newest step of its schema. */
export async function openWithSchema(name: string, steps: readonly string[]): Promise<Database> {
  const db = inTurns(await openDatabase(name));
  await db.exec('PRAGMA journal_mode = WAL;');
  const at = await db.first<{ user_version: number }>('PRAGMA user_version');
  for (let version = at?.user_version ?? 0; version < steps.length; version++) {
    await db.transaction(async (tx) => {
      await tx.exec(steps[version]);
      await tx.exec(`PRAGMA user_version = ${version + 1}`);
    });
  }
  return db;
}

let opening: Promise<Database> | null = null;

async function openLocal() {
  const db = await openWithSchema('tarquen.db', MIGRATIONS);
  await db.transaction((tx) => tx.exec(TAKE_UP)).catch(() => {}); // a full disk: the next start tries again
  return db;
}

/** The one local database. Its first call opens the file; everybody gets the same handle, or the same failure. */
export function getDb(): Promise<Database> {
  opening ??= openLocal();
  return opening;
}

export async function getMeta(key: string, db?: Statements): Promise<string | null> {
  const from = db ?? (await getDb());
  const row = await from.first<{ value: string | null }>('SELECT value FROM meta WHERE key = ?', key);
  return row?.value ?? null;
}

const SET_META = 'INSERT INTO meta (key, value) VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value';

export async function setMeta(key: string, value: string, db?: Statements) {
  await (db ?? (await getDb())).run(SET_META, key, value);
}

/** Empties all tables. `keep` first copies what must not be lost; nothing can be added between the two. */
export async function wipeLocalData(keep?: (tx: Statements) => Promise<void>) {
  await (await getDb()).transaction(async (tx) => {
    await keep?.(tx);
    await tx.exec(`DELETE FROM products; DELETE FROM categories; DELETE FROM outbox; DELETE FROM meta;
      DELETE FROM read_cache;`);
  });
}

export async function wipeCatalog() {
  await (await getDb()).transaction((tx) =>
    tx.exec("DELETE FROM products; DELETE FROM categories; DELETE FROM meta WHERE key = 'last_catalog_sync';"),
  );
}

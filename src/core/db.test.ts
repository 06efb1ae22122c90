import { openDatabase } from '@/platform/database';
import { newPhone } from '@/platform/twins/phone';
import { getDb, getMeta, MIGRATIONS } from './db';

test('a database of an earlier version is brought up to date once, with its rows', async () => {
  newPhone();
  const old = await openDatabase('tarquen.db');
  await old.exec(`${MIGRATIONS[0]} PRAGMA user_version = 1; INSERT INTO meta VALUES ('current_shift', 'open')`);
  const sending = { id: 'a', write: { wo_id: 'o', kept: { about: 'O-1' } } }; // on a terminal, when its app ended
  await old.run("INSERT INTO meta VALUES ('floor_sending|u1', ?)", [JSON.stringify(sending)]);
  const [db, same] = await Promise.all([getDb(), getDb()]);
  expect(same).toBe(db);
  expect(await db.first('PRAGMA user_version')).toEqual({ user_version: 3 });
  expect(await db.all('SELECT * FROM read_cache')).toEqual([]);
  expect(await getMeta('current_shift')).toBe('open');
  expect(await db.all('SELECT id, kind, status, author, payload FROM outbox')).toEqual([
    { id: 'a', kind: 'floor_action', status: 'pending', author: 'u1', payload: expect.stringContaining('"wo_id":"o"') },
  ]);
});

test('statements from outside wait for the end of a transaction', async () => {
  const db = await getDb();
  const failing = db.transaction(async (tx) => {
    await tx.run("INSERT INTO meta VALUES ('inside', '1')");
    throw new Error('no');
  });
  const outside = db.run("INSERT INTO meta VALUES ('outside', '1')");
  await expect(failing).rejects.toThrow('no');
  await outside;
  expect([await getMeta('inside'), await getMeta('outside')]).toEqual([null, '1']);
});

import { openDatabaseAsync } from 'expo-sqlite';
import type { RawDatabase } from './database';
import { phone } from './phone.web';

const LONGEST_WAIT = 5000;

/** Fails while a page has the files open: a stream to a file is only given when nobody else writes it. */
async function testFiles() {
  const directory = await (await navigator.storage.getDirectory()).getDirectoryHandle('expo-sqlite', { create: true });
  const tests: Promise<void>[] = [];
  for await (const file of directory.values())
    tests.push((file as FileSystemFileHandle).createWritable().then((stream) => stream.abort()));
  await Promise.all(tests);
}

/** After a reload the page before may still be writing. SQLite does not recover from starting too early. */
async function filesAreFree() {
  for (const start = Date.now(); ; await new Promise((resolve) => setTimeout(resolve, 50))) {
    try {
      return await testFiles();
    } catch (e) {
      if (Date.now() - start > LONGEST_WAIT) throw new Error('the database is open in another tab', { cause: e });
    }
  }
}

let last: Promise<unknown> = filesAreFree(); // the page is busy later on, so this starts with it
last.catch(() => {}); // whoever opens a database gets the failure

async function counted<T>(work: Promise<T>): Promise<T> {
  phone.statements++;
  try {
    return await work;
  } finally {
    phone.statements--;
  }
}

export async function openDatabase(name: string): Promise<RawDatabase> {
  const opening = last.then(() => openDatabaseAsync(name)); // SQLite starts with the first one
  last = opening;
  const db = await counted(opening);
  return {
    exec: (script) => counted(db.execAsync(script)),
    run: (sql, params = []) => counted(db.runAsync(sql, params)),
    all: (sql, params = []) => counted(db.getAllAsync(sql, params)),
  };
}

import { openDatabaseAsync } from 'expo-sqlite';
import type { RawDatabase } from './database';

const LONGEST_WAIT = 5000;

/** Fails while a page has the files open: a stream to a file is only given when nobody else writes it. */
async function testFiles() {
  const directory = await (await navigator.storage.getDirectory()).getDirectoryHandle('expo-sqlite', { create: true });
  for await (const file of directory.values())
    if (file.kind === 'file') await (await (file as FileSystemFileHandle).createWritable()).abort();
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

let last: Promise<unknown> | undefined;

export async function openDatabase(name: string): Promise<RawDatabase> {
  const opening = (last ?? filesAreFree()).then(() => openDatabaseAsync(name)); // SQLite starts with the first one
  last = opening;
  const db = await opening;
  return {
    exec: (script) => db.execAsync(script),
    run: (sql, params = []) => db.runAsync(sql, params),
    all: (sql, params = []) => db.getAllAsync(sql, params),
  };
}

import Sqlite from 'better-sqlite3';
import { phone } from './phone';

export type Param = string | number | null;

/** Real SQLite in memory. The file is the phone's, so it is still there after a restart of the app. */
export async function openDatabase(name: string) {
  phone.databases[name] ??= new Sqlite(':memory:');
  const db = phone.databases[name] as Sqlite.Database;
  if (db.inTransaction) db.exec('ROLLBACK'); // the app was ended in the middle of one
  return {
    exec: async (script: string) => void db.exec(script),
    run: async (sql: string, params: Param[] = []) => ({ changes: db.prepare(sql).run(...params).changes }),
    all: async <T>(sql: string, params: Param[] = []) => db.prepare(sql).all(...params) as T[],
  };
}

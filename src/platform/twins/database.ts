import Sqlite from 'better-sqlite3';
import { phone } from './phone';

export type Param = string | number | null;

const { life } = phone; // modules are loaded anew at each start of the app

/** Real SQLite in memory. The file is the phone's, so it is still there after a restart of the app. */
export async function openDatabase(name: string) {
  const db = await phone.whileAlive(life, () => {
    phone.databases[name] ??= new Sqlite(':memory:');
    const file = phone.databases[name] as Sqlite.Database;
    if (file.inTransaction) file.exec('ROLLBACK'); // the app was ended in the middle of one
    return file;
  });
  const use = <T>(work: () => T) =>
    phone.whileAlive(life, () => {
      try {
        return work();
      } catch (e) {
        throw new Error((e as Error).message); // SQLite's own is no `Error` to the second test file of a process
      }
    });
  return {
    exec: (script: string) => use(() => void db.exec(script)),
    run: (sql: string, params: Param[] = []) => use(() => ({ changes: db.prepare(sql).run(...params).changes })),
    all: <T>(sql: string, params: Param[] = []) => use(() => db.prepare(sql).all(...params) as T[]),
  };
}

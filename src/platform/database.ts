import { openDatabaseAsync } from 'expo-sqlite';

export type Param = string | number | null;

/** One SQLite connection. Whoever uses it keeps its statements in order. */
export type RawDatabase = {
  exec(script: string): Promise<void>;
  run(sql: string, params?: Param[]): Promise<{ changes: number }>;
  all<T>(sql: string, params?: Param[]): Promise<T[]>;
};

export async function openDatabase(name: string): Promise<RawDatabase> {
  const db = await openDatabaseAsync(name);
  return {
    exec: (script) => db.execAsync(script),
    run: (sql, params = []) => db.runAsync(sql, params),
    all: (sql, params = []) => db.getAllAsync(sql, params),
  };
}

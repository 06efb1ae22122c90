import { create } from 'zustand';
import { getMeta, setMeta } from '@/core/db';
import { currentScope, inScope } from '@/core/scope';
import { useAuthStore } from '@/core/session';
import { timeLimit } from '@/core/timeLimit';

const LONGEST = 15_000; // the screens that open meanwhile wait for the same answer

const resets = new Set<() => void>();
let owner = currentScope();

useAuthStore.subscribe(() => {
  const scope = currentScope();
  if (!scope || scope === owner) return; // signed out, or another user of the same company
  if (owner) for (const reset of resets) reset();
  owner = scope;
});

/** What the till remembers belongs to one company: when another one signs in on the phone, `reset` is called. */
export const onOtherCompany = (reset: () => void) => void resets.add(reset);

/** For work that takes a while: the check it gives fails once another company has signed in. */
export function sameCompany() {
  const before = owner;
  return () => {
    if (owner !== before) throw new Error('another company has signed in');
  };
}

/** What this company has stored as JSON under a key of the local database; null when there is nothing readable. */
export async function readStored<T>(key: string): Promise<T | null> {
  const text = await inScope((tx) => getMeta(key, tx));
  try {
    return text ? JSON.parse(text) : null;
  } catch {
    return null;
  }
}
export const writeStored = (key: string, value: unknown) => inScope((tx) => setMeta(key, JSON.stringify(value), tx));

/** Something of the server that the till also needs offline: kept in memory and in the local database. */
export function remembered<T>(key: string, ask: (signal: AbortSignal) => Promise<T>) {
  const useCopy = create<{ data: T | null }>()(() => ({ data: null }));
  let running: Promise<T | null> | null = null;
  onOtherCompany(() => {
    running = null;
    useCopy.setState({ data: null });
  });

  async function renew(): Promise<T | null> {
    const scope = currentScope();
    const none = () => useCopy.getState().data === null;
    const put = (data: T | null) => {
      if (currentScope() === scope) useCopy.setState({ data });
    };
    const stored =
      none() &&
      readStored<T>(key).then(
        (data) => none() && put(data),
        () => {}, // the phone's own copy is only a help
      );
    try {
      const data = await timeLimit(LONGEST, ask);
      put(data);
      if (currentScope() === scope) await writeStored(key, data).catch(() => {});
    } catch {
      await stored;
    }
    return useCopy.getState().data;
  }
  /** Asks the server; until it answers, the last copy counts. Screens that open together share one request. */
  const load = () => {
    const mine = running ?? renew();
    running = mine;
    return mine.finally(() => {
      if (running === mine) running = null;
    });
  };
  return { load, useCopy };
}

import { getMeta, setMeta } from './db';
import { currentScope, inScope } from './scope';
import { useAuthStore } from './session';

const resets = new Set<() => void>();
let owner = currentScope();

useAuthStore.subscribe(() => {
  const scope = currentScope();
  if (!scope || scope === owner) return; // signed out, or another user of the same company
  if (owner) for (const reset of resets) reset();
  owner = scope;
});

/** What is remembered belongs to one company: when another one signs in on the phone, `reset` is called. */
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
export const dropStored = (key: string) => inScope((tx) => tx.run('DELETE FROM meta WHERE key = ?', key));

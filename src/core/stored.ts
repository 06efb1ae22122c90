import { getMeta, setMeta } from './db';
import { currentScope, inScope } from './scope';
import { useServerStore } from './server';
import { useAuthStore } from './session';

/** Calls `reset` when another one signs in than the one before, however long after: not at each new token. */
function turns(who: () => string | null) {
  const resets = new Set<() => void>();
  const now = { owner: who() };
  useAuthStore.subscribe(() => {
    const next = who();
    if (!next || next === now.owner) return;
    if (now.owner) for (const reset of resets) reset();
    now.owner = next;
  });
  useServerStore.subscribe(() => {
    now.owner ??= who(); // at the start the session may be read before the server's address
  });
  const same = () => {
    const before = now.owner;
    return () => {
      if (now.owner !== before) throw new Error('somebody else has signed in');
    };
  };
  return { same, onOther: (reset: () => void) => void resets.add(reset) };
}
const company = turns(currentScope);
const user = turns(() => {
  const [scope, person] = [currentScope(), useAuthStore.getState().claims?.sub];
  return scope && person ? `${scope}|${person}` : null;
});

/** What is remembered belongs to one company: when another one signs in on the phone, `reset` is called. */
export const onOtherCompany = company.onOther;
/** The same for what belongs to a person: another user of the same company counts too. */
export const onOtherUser = user.onOther;

/** For work that takes a while: the check it gives fails once another company has signed in. */
export const sameCompany = company.same;
/** The same for another user. */
export const sameUser = user.same;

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

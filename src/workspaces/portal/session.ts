import { ApiError, isRefusal } from '@/core/api';
import { changePortalPassword, fetchPortalMe, type PortalMe, portalLogin, usePortalStore } from '@/core/portal';

const portal = usePortalStore.getState;

let reading: { token: string | null; me: Promise<PortalMe> } | null = null;

/** Reads who is signed in, once at a time. What arrives after another sign-in is dropped. */
export function loadMe(): Promise<PortalMe> {
  const { token } = portal();
  if (reading?.token === token) return reading.me;
  const read = async () => {
    try {
      const me = await fetchPortalMe();
      if (portal().token === token) portal().setMe(me);
      return me;
    } finally {
      if (reading === mine) reading = null;
    }
  };
  const mine = { token, me: read() };
  reading = mine;
  return mine.me;
}

/** The new password of a try that may have changed it though nobody was told. The form keeps it while it is open. */
export type Tried = { password: string | null };

/**
 * Changes the password and goes on with a session of the new one. After a lost answer nobody knows which of the two counts,
 * and the server would call the old one wrong: so the new one is tried first.
 */
export async function changePassword(tried: Tried, current: string, next: string): Promise<void> {
  const me = portal().me ?? (await loadMe().catch(() => null)); // without the phone number there is no signing in
  const signIn = async (password: string) => {
    if (!me) return false;
    const { access_token } = await portalLogin(me.phone, password);
    await portal().setToken(access_token);
    return true;
  };
  const opens = (password: string) =>
    signIn(password).catch((e) => {
      if (e instanceof ApiError && e.status === 401) return false;
      throw e;
    });

  const changed = tried.password !== null && (await opens(tried.password)) ? tried.password : null;
  let isIn = changed === next;
  if (!isIn) {
    const isFirst = tried.password === null;
    tried.password = next;
    try {
      await changePortalPassword(changed ?? current, next);
    } catch (e) {
      if (isFirst && isRefusal(e)) tried.password = null;
      else isIn = await opens(next).catch(() => false);
      if (!isIn) throw e;
    }
    if (!isIn) await signIn(next);
  }
  if (me) await loadMe();
}

import { create } from 'zustand';
import { deleteItem, getItem, setItem } from '@/platform/secureStore';
import { queue } from './queue';
import { clearReadCache } from './readCache';

const ACCESS = 'kesta_access_token';
const REFRESH = 'kesta_refresh_token';

/** Who is signed in, as the access token says it. The server decides every right; this only shapes the screens. */
export type Claims = { sub: string; tid: string; role: string; perms?: string[] };

export function decodeJwt(token: string): Claims | null {
  try {
    const payload = token.split('.')[1].replace(/-/g, '+').replace(/_/g, '/');
    return JSON.parse(atob(payload.padEnd(Math.ceil(payload.length / 4) * 4, '=')));
  } catch {
    return null;
  }
}

type Tokens = { accessToken: string | null; refreshToken: string | null };
type AuthState = Tokens & {
  claims: Claims | null;
  hydrated: boolean;
  notice: string | null;
  restore: () => Promise<void>;
  /** `instead` names the refresh token that the new pair replaces; the pair is dropped when another one is held by now. */
  setSession: (accessToken: string, refreshToken: string, instead?: string) => Promise<boolean>;
  /** The phone forgets the session, whatever happens next; until `clear` the app still has it for what is left to do. */
  leave: () => Promise<void>;
  /**
   * True when a session has ended here. `ended` names the access token whose session is over; nothing happens when another
   * one is held by now.
   */
  clear: (notice?: string | null, ended?: string | null) => Promise<boolean>;
};

// One after another: a sign-out that overtakes the storing of a token would leave half a session on the phone.
const inTurn = queue();

const said = (claims: Claims | null) => JSON.stringify(claims && [claims.sub, claims.tid, claims.role, claims.perms]);

/** A renewed token mostly says the same. The claims then stay the same object, and no menu is drawn anew. */
function held(accessToken: string | null, refreshToken: string | null, before: Claims | null = null) {
  const claims = accessToken === null ? null : decodeJwt(accessToken);
  return { accessToken, refreshToken, claims: said(claims) === said(before) ? before : claims };
}

let leaving = false;
const forget = () => Promise.all([deleteItem(ACCESS), deleteItem(REFRESH)]);

/** A value that the phone cannot read any more counts as none. */
const readable = (key: string) => getItem(key).catch(() => null);

export const useAuthStore = create<AuthState>()((set, get) => ({
  ...held(null, null),
  hydrated: false,
  notice: null,
  restore: () =>
    inTurn(async () => {
      const [accessToken, refreshToken] = await Promise.all([readable(ACCESS), readable(REFRESH)]);
      set({ ...held(accessToken, refreshToken), hydrated: true });
    }),
  setSession: (accessToken, refreshToken, instead) =>
    inTurn(async () => {
      if (instead !== undefined && get().refreshToken !== instead) return false;
      leaving &&= instead !== undefined;
      if (!leaving) {
        await setItem(REFRESH, refreshToken); // first: an app ended in between can still renew its session
        await setItem(ACCESS, accessToken);
      }
      set({ ...held(accessToken, refreshToken, get().claims), notice: null });
      return true;
    }),
  leave: () =>
    inTurn(async () => {
      leaving = true;
      await forget();
    }),
  clear: (notice, ended) =>
    inTurn(async () => {
      const { accessToken } = get();
      if (ended !== undefined && accessToken !== ended) return false;
      await Promise.all([forget(), clearReadCache()]);
      leaving = false;
      set({ ...held(null, null), notice: notice ?? null });
      return accessToken !== null;
    }),
}));

/** True when the user holds at least one of the permissions; "*" holds all. */
export function hasPerm(claims: Claims | null, ...codes: string[]): boolean {
  if (codes.length === 0) return true;
  const perms = claims?.perms ?? [];
  return perms.includes('*') || codes.some((code) => perms.includes(code));
}

export const canUsePos = (claims: Claims | null) => hasPerm(claims, 'pos.use');

export const canManage = (claims: Claims | null) =>
  claims?.role === 'owner' ||
  claims?.role === 'manager' ||
  hasPerm(claims, 'reports.view', 'dashboard.view', 'inventory.view');

export const isExpeditor = (claims: Claims | null) => claims?.role === 'expeditor';

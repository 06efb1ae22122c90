import { post } from './api';
import { clearSession } from './clearSession';
import { unregisterForPush } from './push';
import { useAuthStore } from './session';
import { drainAll } from './sync';
import { SIGN_OUT_LIMIT, timeLimit, within } from './timeLimit';
import { workspaceCalls } from './workspaceCalls';

export type StaffTokens = { access_token: string; refresh_token: string };
type MfaRequest = { mfa_required: true; mfa_token: string };

// Without a token: a 401 of these calls is a wrong password, not an ended session.
const ask = <T>(path: string, body: object) => post<T>(path, body, { auth: false });

export const loginWithPassword = (email: string, password: string) =>
  ask<StaffTokens | MfaRequest>('/auth/login', { email, password });
export const loginMfa = (mfa_token: string, code: string) => ask<StaffTokens>('/auth/login/mfa', { mfa_token, code });
export const requestOtp = (phone: string) => ask<{ challenge_id: string }>('/auth/otp/request', { phone });
export const verifyOtp = (challenge_id: string, code: string) =>
  ask<StaffTokens>('/auth/otp/verify', { challenge_id, code });

const tellServer = (path: string, body: object) =>
  timeLimit(SIGN_OUT_LIMIT, (signal) => post(path, body, { signal })).catch(
    () => {}, // the phone signs out also where the server cannot be reached
  );

/** False when the call itself had to renew an expired session: the new one is then still open. */
async function endSession() {
  const { refreshToken } = useAuthStore.getState();
  await tellServer('/auth/logout', { refresh_token: refreshToken });
  return useAuthStore.getState().refreshToken === refreshToken;
}

/** Signs the member of staff out: his unsent work, push, the courier's tracking and shift, the server's session. */
export async function logout() {
  // First: the app may be ended before a silent server is given up.
  await useAuthStore
    .getState()
    .leave()
    .catch(() => {});
  await Promise.all([within(SIGN_OUT_LIMIT, drainAll()).catch(() => {}), unregisterForPush()]);
  if (await workspaceCalls.isTracking()) {
    await workspaceCalls.stopTracking();
    await tellServer('/courier/shift', { on: false });
  }
  if (!(await endSession())) await endSession();
  await clearSession();
}

import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';

export type MfaSetup = { secret: string; otpauth_uri: string };
type Status = { mfa_enabled?: boolean };

export const fetchMfaStatus = (signal?: AbortSignal) => api<Status>('/auth/me', { signal });
export const startMfaSetup = () => post<MfaSetup>('/auth/mfa/setup');

/** After a lost answer the status decides: who takes it for off deletes the key that he needs to sign in. */
const switchMfa = changesState({
  kind: 'mfa',
  of: (_: 'verify' | 'disable') => 'own',
  decides: true,
  read: (_, signal) => fetchMfaStatus(signal),
  reached: (status, step) => (status?.mfa_enabled === true) === (step === 'verify'),
  send: (step, signal, proof: object | undefined) => post<void>(`/auth/mfa/${step}`, proof, { signal }),
});
export const verifyMfa = (secret: string, code: string) => switchMfa('verify', { secret, code });
export const disableMfa = (password: string, code: string) => switchMfa('disable', { password, code });

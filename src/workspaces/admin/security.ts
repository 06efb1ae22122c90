import { api } from '@/core/api';

export type MfaSetup = { secret: string; otpauth_uri: string };

const post = <T>(path: string, body?: object) =>
  api<T>(path, { method: 'POST', ...(body && { body: JSON.stringify(body) }) });

export const fetchMfaStatus = () => api<{ mfa_enabled?: boolean }>('/auth/me');
export const startMfaSetup = () => post<MfaSetup>('/auth/mfa/setup');
export const verifyMfa = (secret: string, code: string) => post<unknown>('/auth/mfa/verify', { secret, code });
export const disableMfa = (password: string, code: string) => post<unknown>('/auth/mfa/disable', { password, code });

import { api, post } from '@/core/api';

export type MfaSetup = { secret: string; otpauth_uri: string };

export const fetchMfaStatus = () => api<{ mfa_enabled?: boolean }>('/auth/me');
export const startMfaSetup = () => post<MfaSetup>('/auth/mfa/setup');
export const verifyMfa = (secret: string, code: string) => post('/auth/mfa/verify', { secret, code });
export const disableMfa = (password: string, code: string) => post('/auth/mfa/disable', { password, code });

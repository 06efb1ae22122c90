import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { ApiError } from '@/core/api';
import { signInPhone } from '@/core/phone';
import { portalLogin, portalOtpRequest, portalOtpVerify, usePortalStore } from '@/core/portal';
import { useAuthStore } from '@/core/session';
import { loginMfa, loginWithPassword, requestOtp, type StaffTokens, verifyOtp } from '@/core/signIn';
import type { TextKey } from '@/i18n/keys';

export type Audience = 'staff' | 'customer';
type Method = 'email' | 'phone'; // "email" also stands for a customer's phone and password

export type LoginForm = {
  audience: Audience;
  method: Method;
  phone: string;
  email: string;
  password: string;
  challenge: string | null;
  code: string;
  mfaToken: string | null;
  mfaCode: string;
};

const START: LoginForm = {
  audience: 'staff',
  method: 'email',
  phone: '+994',
  email: '',
  password: '',
  challenge: null,
  code: '',
  mfaToken: null,
  mfaCode: '',
};

const onlyDigits = (text: string) => text.replace(/\D/g, '');
export const fullPhone = (text: string) => `+${onlyDigits(signInPhone(text))}`;

const UNKNOWN = [400, 401, 404, 422];
/**
 * Who was entered without the country's code is known to the server only as he types it himself. Any other refusal, such as
 * of too many tries, is about him.
 */
const orAsTyped = <T>(phone: string, typed: string, ask: (phone: string) => Promise<T>): Promise<T> =>
  ask(phone).catch((e) => {
    if (phone === typed || !(e instanceof ApiError && UNKNOWN.includes(e.status))) throw e;
    return ask(typed);
  });

export function canSubmit(f: LoginForm) {
  const phoneValid = onlyDigits(f.phone).length >= 9;
  if (f.mfaToken) return f.mfaCode.length === 6;
  if (f.method === 'phone') return phoneValid && (f.challenge === null || f.code.trim().length >= 4);
  return (f.audience === 'staff' ? f.email.trim() !== '' : phoneValid) && f.password !== '';
}

/** The key of a text, which follows the language, or the server's own words. */
type SignInFault = TextKey | { said: string };

const codeOf = (e: unknown) => (e instanceof ApiError ? e.code : undefined);

/** Whose sign-in a step belongs to. An answer for somebody else's address or number opens no further field. */
const about = (f: LoginForm) => [f.audience, f.method, f.email, f.password, fullPhone(f.phone)].join('\n');

/** The steps of the login screen: password, code by phone, two-step code. */
export function useLogin() {
  const router = useRouter();
  const [form, setForm] = useState(START);
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<SignInFault | null>(null);
  const running = useRef(false);
  const set = (change: Partial<LoginForm>) => setForm((f) => ({ ...f, ...change }));
  const goOn = (change: Partial<LoginForm>) => setForm((f) => (about(f) === about(form) ? { ...f, ...change } : f));

  // A staff session and a portal session never stand together: each sign-in ends the other one first.
  const enterAsStaff = async ({ access_token, refresh_token }: StaffTokens) => {
    await usePortalStore.getState().clear();
    await useAuthStore.getState().setSession(access_token, refresh_token);
    router.replace('/');
  };
  const enterAsCustomer = async ({ access_token }: { access_token: string }) => {
    await useAuthStore.getState().clear();
    await usePortalStore.getState().setToken(access_token); // the layout then opens the portal
  };

  /** Each step answers true when the user is in, false when the screen goes on with its next field. */
  const withPassword = async () => {
    if (form.audience === 'customer') {
      const ask = (phone: string) => portalLogin(phone, form.password);
      await enterAsCustomer(await orAsTyped(signInPhone(form.phone), form.phone.trim(), ask));
      return true;
    }
    const answer = await loginWithPassword(form.email.trim(), form.password);
    if ('mfa_token' in answer && answer.mfa_required) {
      goOn({ mfaToken: answer.mfa_token, mfaCode: '' });
      return false;
    }
    await enterAsStaff(answer as StaffTokens);
    return true;
  };

  const withPhone = async () => {
    const customer = form.audience === 'customer';
    if (form.challenge === null) {
      const ask = customer ? portalOtpRequest : requestOtp;
      const { challenge_id } = await orAsTyped(fullPhone(form.phone), `+${onlyDigits(form.phone)}`, ask);
      goOn({ challenge: challenge_id });
      return false;
    }
    const code = form.code.trim();
    if (customer) await enterAsCustomer(await portalOtpVerify(form.challenge, code));
    else await enterAsStaff(await verifyOtp(form.challenge, code));
    return true;
  };

  const withMfa = async () => {
    await enterAsStaff(await loginMfa(form.mfaToken as string, form.mfaCode));
    return true;
  };

  const explain = (e: unknown): SignInFault => {
    if (form.mfaToken) {
      set({ mfaToken: null, mfaCode: '' });
      if (codeOf(e) === 'invalid_mfa') return 'mobile.login.mfa_failed';
    } else if (form.method === 'phone' && codeOf(e) === 'mfa_required') {
      set({ method: 'email', challenge: null, code: '' });
      return 'mobile.login.mfa_use_email';
    } else if (form.method === 'email' && form.audience === 'customer' && e instanceof ApiError && e.status === 401) {
      return 'portal.bad_login';
    }
    return e instanceof ApiError ? { said: e.message } : 'mobile.login.signin_error';
  };

  const submit = async () => {
    if (running.current || !canSubmit(form)) return;
    running.current = true;
    setBusy(true);
    setError(null);
    let entered = false;
    try {
      entered = await (form.mfaToken ? withMfa() : form.method === 'phone' ? withPhone() : withPassword());
    } catch (e) {
      setError(explain(e));
    }
    running.current = false;
    if (!entered) setBusy(false); // busy stays until the screen goes
  };

  /** Another audience or method starts its steps anew. */
  const choose = (change: Pick<Partial<LoginForm>, 'audience' | 'method'>) => {
    set({ ...change, challenge: null, code: '' });
    setError(null);
  };

  return { form, set, busy, error, submit, choose };
}

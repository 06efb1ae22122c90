import { create } from 'zustand';
import { suggestedApiBase } from '@/platform/device';
import { getItem, setItem } from '@/platform/secureStore';
import { timeLimit } from './timeLimit';

const KEY = 'kesta_server_base_url';
const HEALTH = '/healthz';
const PROBE_TIMEOUT = 10_000;

/** What the connect screen offers while no address is stored. */
export const SUGGESTED_API_BASE = suggestedApiBase;

type ServerState = {
  baseUrl: string | null;
  hydrated: boolean;
  restore: () => Promise<void>;
  setBaseUrl: (url: string) => Promise<void>;
};

/** The address of the company's own server. */
export const useServerStore = create<ServerState>()((set) => ({
  baseUrl: null,
  hydrated: false,
  restore: async () => {
    const baseUrl = await getItem(KEY).catch(() => null); // an unreadable address counts as none
    set({ baseUrl, hydrated: true });
  },
  setBaseUrl: async (baseUrl) => {
    await setItem(KEY, baseUrl);
    set({ baseUrl });
  },
}));

export const getStoredBaseUrl = () => useServerStore.getState().baseUrl;

export function getApiBase(): string {
  const base = getStoredBaseUrl();
  if (!base) throw new Error('No ERP instance configured — connect to a server first');
  return base;
}

/** The full address of a server path. Without the leading "/" the path could name another host. */
export function serverUrl(path: string): string {
  if (!path.startsWith('/')) throw new Error(`not a server path: "${path}"`);
  return getApiBase() + path;
}

/** The company's own site: beside it, under "/api", its server answers. */
export const siteOf = (apiBase: string) => apiBase.replace(/\/api\/?$/, '').replace(/\/$/, '');

export class InstanceUrlError extends Error {
  constructor(
    readonly code: 'invalid_url' | 'unreachable' | 'not_an_instance',
    message: string,
  ) {
    super(message);
    this.name = 'InstanceUrlError';
  }
}

/** What a person types, as a clean address: scheme, host and path without a "/" at the end. */
export function normalizeInstanceUrl(text: string): string {
  const typed = text.trim();
  if (!typed) throw new InstanceUrlError('invalid_url', 'Enter a server address');
  let url: URL | undefined;
  try {
    url = new URL(/^https?:\/\//i.test(typed) ? typed : `https://${typed}`);
  } catch {
    // refused below
  }
  if (!url?.host || !/^https?:$/.test(url.protocol)) {
    throw new InstanceUrlError('invalid_url', "That doesn't look like a valid address");
  }
  return `${url.protocol}//${url.host}${url.pathname.replace(/\/+$/, '')}`;
}

/** The answer as text; null when none came in time. */
const get = (url: string, headers?: Record<string, string>) =>
  timeLimit(PROBE_TIMEOUT, async (signal) => {
    const response = await fetch(url, { headers, signal });
    return { ok: response.ok, url: response.url, text: await response.text() };
  }).catch(() => null);

/**
 * The address of the company's server, if it is under this one: that at which the check ended. A server that leads from
 * http to https would get the password unprotected at the first address, and a POST arrives there as a GET.
 */
async function instanceAt(base: string): Promise<string | null> {
  const answer = await get(base + HEALTH, { Accept: 'application/json' });
  if (!answer?.ok) return null;
  try {
    if (typeof JSON.parse(answer.text)?.status !== 'string') return null;
  } catch {
    return null;
  }
  const [end] = answer.url.split(/[?#]/, 1);
  const unprotected = end.startsWith('http:') && base.startsWith('https:');
  return end.endsWith(HEALTH) && !unprotected ? end.slice(0, -HEALTH.length) : base;
}

/** Finds the company's server under the typed address, or under "/api" of it. */
export async function resolveInstanceUrl(text: string): Promise<string> {
  const typed = normalizeInstanceUrl(text);
  let answered = false;
  for (const base of /\/api$/i.test(typed) ? [typed] : [typed, `${typed}/api`]) {
    const found = await instanceAt(base);
    if (found) return found;
    answered ||= (await get(base + HEALTH)) !== null;
  }
  throw answered
    ? new InstanceUrlError('not_an_instance', "Reached that server, but it isn't a Tarquen ERP instance")
    : new InstanceUrlError('unreachable', "Couldn't reach that server");
}

/** Companies can share a host and differ in the path; "/api" at its end says nothing. */
const companyOf = ({ host, pathname }: URL) => host + pathname.replace(/(\/api)?\/*$/i, '');

/** True when what was meant for the old address would reach another server, or travel unprotected. */
export function leavesServer(from: string, to: string) {
  const [old, next] = [new URL(from), new URL(to)];
  return companyOf(old) !== companyOf(next) || (old.protocol === 'https:' && next.protocol === 'http:');
}

/** The address as people know it: host, and port where it is not the usual one. */
export function displayHost(url: string): string {
  try {
    return new URL(url).host;
  } catch {
    return url;
  }
}

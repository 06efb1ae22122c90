import { i18n } from '@/i18n/i18n';
import { appVersion } from '@/platform/device';
import { clearSession } from './clearSession';
import { keptOffline, readCached, writeCached } from './readCache';
import { getApiBase, getStoredBaseUrl, serverUrl } from './server';
import { useAuthStore } from './session';
import { timeLimit, within } from './timeLimit';

export type ErrorDetail = string | { loc?: (string | number)[]; msg?: string }[] | Record<string, unknown> | null;

/** The server refused the call; `message` is the text to show. */
export class ApiError extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly body: string = message,
    readonly detail: ErrorDetail = null,
  ) {
    super(message);
    this.name = 'ApiError';
  }

  /** The machine-readable reason, when the server gave one. */
  get code(): string | undefined {
    return detailCode(this.detail);
  }
}

export function detailCode(detail: ErrorDetail): string | undefined {
  const code = detail && typeof detail === 'object' && !Array.isArray(detail) ? detail.code : undefined;
  return typeof code === 'string' ? code : undefined;
}

const filled = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined);

/** A gateway or a Wi-Fi answers with a page: the server has not seen the call. */
export const isPage = (body: string) => /^\s*</.test(body);

export function parseError(body: string, statusText: string, status: number): { message: string; detail: ErrorDetail } {
  const fallback = statusText || `HTTP ${status}`;
  if (!body || isPage(body)) return { message: fallback, detail: null };
  let detail: ErrorDetail;
  try {
    detail = JSON.parse(body)?.detail ?? null;
  } catch {
    return { message: body, detail: null };
  }
  if (typeof detail === 'string') return { message: detail, detail };
  if (Array.isArray(detail)) {
    const issues = detail.map((issue) => [[issue?.loc ?? []].flat().join('.'), issue?.msg].filter(Boolean).join(': '));
    return { message: issues.filter(Boolean).join('; ') || fallback, detail };
  }
  const reason = detail && typeof detail === 'object' ? (filled(detail.message) ?? filled(detail.code)) : undefined;
  return { message: reason ?? fallback, detail };
}

export const MAX_PAGE = 2000;
const MAX_PAGES = 25;
/** A photo or a workbook takes its time on a bad line. */
const limitOf = (body: ApiOptions['body']) =>
  typeof body === 'object' ? 10 * READ_TIMEOUT : READ_TIMEOUT + (body?.length ?? 0) / 10;
const REFRESH_TIMEOUT = 30_000;
const READ_TIMEOUT = 60_000; // until the answer begins; the phone itself would wait for ever
const LONGEST_BODY = 90_000; // a whole list on a slow line
const REPLACED = 'session_replaced';
const REPLACED_NOTICE = 'mobile.login.session_replaced';

export type ApiOptions = Omit<RequestInit, 'headers' | 'body'> & {
  headers?: Record<string, string>;
  body?: string | FormData;
  /** False: no token is sent, and a 401 is only an error. */
  auth?: boolean;
};

/** The server gave no answer, or one that nobody can read. The message is for the user, the cause for the developer. */
export class NoAnswerError extends Error {
  constructor(cause: unknown) {
    super(i18n.t('mobile.common.no_connection'), { cause });
    this.name = '';
  }
}

/** What an answer without success means. One of a gateway that can't reach the server, in its place, is none. */
export function refusalOf({ status, statusText }: Response, text: string): ApiError | NoAnswerError {
  const { message, detail } = parseError(text, statusText, status);
  const refusal = new ApiError(status, message, text, detail);
  return [502, 503, 504].includes(status) && detail === null ? new NoAnswerError(refusal) : refusal;
}

const held = () => useAuthStore.getState();

/** Whose session a call belongs to: it is repeated only for the same user of the same company on the same server. */
const owner = () => `${getApiBase()}|${held().claims?.tid}|${held().claims?.sub}`;

function headersOf({ headers = {}, body }: ApiOptions, token: string | null) {
  const sent: Record<string, string> = { ...headers };
  if (body && !(body instanceof FormData)) sent['Content-Type'] ??= 'application/json';
  if (i18n.language) sent['Accept-Language'] ??= i18n.language;
  sent['X-Client-Channel'] = 'mobile';
  if (appVersion) sent['X-App-Version'] = appVersion;
  if (token) sent.Authorization = `Bearer ${token}`;
  return sent;
}

let ahead = 0;
/** By how many milliseconds the phone's clock is ahead of the server's, as the last answer told. */
export const clockAhead = () => Math.max(0, ahead);
/** What the server's clock says, for the age of what it has booked. */
export const serverNow = () => Date.now() - ahead;

/** A connection can also break while the answer comes in, or fall silent for ever. */
export async function bodyOf(response: Response): Promise<string> {
  const text = await within(LONGEST_BODY, response.text()).catch((e): never => {
    throw new NoAnswerError(e);
  });
  if (text === null) throw new NoAnswerError('the answer broke off');
  return text;
}

/** An answer that breaks off, or the page of a Wi-Fi that wants a sign-in first, is none. */
export function parseAnswer<T>(text: string): T {
  try {
    return JSON.parse(text);
  } catch (e) {
    throw new NoAnswerError(e);
  }
}

/** The request itself, with an end to the waiting. */
export function request(url: string, init: Omit<RequestInit, 'body'> & Pick<ApiOptions, 'body'>): Promise<Response> {
  const ask = (signal = init.signal) => fetch(url, { ...init, signal });
  return init.signal ? ask() : timeLimit(limitOf(init.body), ask);
}

/** Every call of the staff side to the company's server. Gives the parsed answer, nothing for a 204. */
export async function api<T = unknown>(path: string, options: ApiOptions = {}): Promise<T> {
  return call<T>(path, options, strict || (!!options.signal && looks.has(options.signal)));
}

/** The writes of a client of the server. Each sends its body as JSON, and none without one. */
export function writes(call: typeof api) {
  const by =
    (method: string) =>
    <T = unknown>(path: string, body?: unknown, options?: ApiOptions) =>
      call<T>(path, { ...options, method, body: body === undefined ? undefined : JSON.stringify(body) });
  return { post: by('POST'), put: by('PUT'), patch: by('PATCH'), del: by('DELETE') };
}

/** `post<Sale>('/sales', input)`: the way to write to the company's server. */
export const { post, put, patch, del } = writes(api);

/** Deletes a record. One that is gone was deleted before: by a try whose answer was lost, or by a colleague. */
export const deleteRecord = (path: string) =>
  del<void>(path).catch((e) => {
    if (!(e instanceof ApiError && e.status === 404)) throw e;
  });

let strict = false;
const looks = new WeakSet<AbortSignal>();
/**
 * The server's own word: a copy that the phone has kept proves nothing. This holds for what `read` asks before it waits for
 * anything, and for all that it asks with the signal.
 */
export function fromServer<T>(read: () => Promise<T>, signal?: AbortSignal): Promise<T> {
  if (signal) looks.add(signal);
  strict = true;
  try {
    return read();
  } finally {
    strict = false;
  }
}

async function call<T>(path: string, options: ApiOptions, own: boolean, repeated = false): Promise<T> {
  const { auth = true, headers, ...init } = options;
  const token = auth ? held().accessToken : null;
  const reads = (options.method ?? 'GET').toUpperCase() === 'GET';
  const key = reads ? keptKey(path) : null;
  /** What the phone has kept serves in place of an answer that does not come. */
  const instead = async (failure: unknown): Promise<T> => {
    const copy = key && !own && (await kept<T>(key));
    if (copy) return copy.value;
    throw failure;
  };

  const url = getStoredBaseUrl() === null ? null : serverUrl(path);
  const sender = url && owner();
  let response: Response;
  try {
    response = await request(url ?? getApiBase(), { ...init, headers: headersOf(options, token) });
  } catch (e) {
    return instead(url ? new NoAnswerError(e) : e);
  }

  const told = Date.parse(response.headers.get('Date') ?? '');
  if (told) ahead = Date.now() - told;

  if (response.ok) {
    if (response.status === 204) return undefined as T;
    try {
      const text = await bodyOf(response);
      const value = parseAnswer<T>(text);
      if (key && owner() === sender) writeCached(key, text); // the caller does not wait for the copy
      return value;
    } catch (e) {
      return instead(e);
    }
  }

  const text = await bodyOf(response);
  const refusal = refusalOf(response, text);
  if (refusal instanceof NoAnswerError) return instead(refusal);
  if (response.status !== 401 || !auth || isAboutPass(refusal)) throw refusal;

  if (held().accessToken === token) {
    if (token === null) throw refusal;
    if (refusal.code === REPLACED) {
      await clearSession(REPLACED_NOTICE, token);
      throw refusal;
    }
    if (repeated) throw refusal;
    const renewed = await refreshSession();
    if (renewed === 'refused') await clearSession(null, token);
    if (renewed === 'failed' && held().accessToken === token) return instead(new NoAnswerError(refusal));
    if (renewed !== 'renewed') throw refusal;
  }
  // By now another token is held: renewed by this call or by another one, or another user's.
  if (repeated || held().accessToken === null || owner() !== sender) throw refusal;
  return call<T>(path, options, own, true);
}

// ---------------------------------------------------------------- what the phone has kept

const keptTimes = new WeakMap<object, string>();

const keptKey = (path: string) => {
  const user = held().claims?.sub;
  return user && keptOffline(path) ? `${user}|${path}` : null;
};

async function kept<T>(key: string): Promise<{ value: T } | null> {
  const copy = await readCached(key);
  if (!copy) return null;
  try {
    const value = JSON.parse(copy.body);
    if (value && typeof value === 'object') keptTimes.set(value, copy.at);
    return { value };
  } catch {
    return null;
  }
}

/** The last answer to a read, for a screen that opens before the server answers. */
export async function keptAnswer<T extends object>(path: string): Promise<T | null> {
  const key = keptKey(path);
  return (key && (await kept<T>(key))?.value) || null;
}

/** When an answer came that the phone has kept; nothing for one straight from the server. */
export const keptSince = (answer: object) => keptTimes.get(answer);

type Outcome = 'renewed' | 'refused' | 'failed';
let refreshing: Promise<Outcome> | null = null;

/** Renews the staff session; all calls that wait for it share one attempt. Bad coverage is no refusal. */
export function refreshSession(): Promise<Outcome> {
  refreshing ??= refresh()
    .catch((): Outcome => 'failed')
    .finally(() => {
      refreshing = null;
    });
  return refreshing;
}

async function refresh(): Promise<Outcome> {
  const { accessToken, refreshToken } = held();
  if (!refreshToken) return 'refused';
  const base = getApiBase();
  const { response, text } = await timeLimit(REFRESH_TIMEOUT, async (signal) => {
    const response = await fetch(`${base}/auth/refresh`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', 'X-Client-Channel': 'mobile' },
      body: JSON.stringify({ refresh_token: refreshToken }),
      signal,
    });
    return { response, text: await response.text() };
  });
  if (response.ok) {
    const { access_token, refresh_token } = JSON.parse(text);
    if (getApiBase() !== base) return 'failed';
    return (await held().setSession(access_token, refresh_token, refreshToken)) ? 'renewed' : 'failed';
  }
  const { detail } = parseError(text, response.statusText, response.status);
  if (detailCode(detail) === REPLACED) await clearSession(REPLACED_NOTICE, accessToken);
  const { status } = response;
  return status >= 400 && status < 500 && status !== 408 && status !== 429 && !isPage(text) ? 'refused' : 'failed';
}

/** A 401 may also be about the operator who works at a terminal, while the terminal's own session is as good as ever. */
export const isAboutPass = ({ code = '' }: ApiError) => code.startsWith('operator_pass_');

/**
 * The server has judged the call and won't take it: sending it again would change nothing. An ended session judges nothing,
 * and of a gateway's pages only the one that finds the call too large.
 */
export const isRefusal = (e: unknown): e is ApiError =>
  e instanceof ApiError &&
  e.status >= 400 &&
  e.status < 500 &&
  (![401, 408, 429].includes(e.status) || (e.status === 401 && isAboutPass(e))) &&
  (!isPage(e.body) || e.status === 413);

export type PageResult<T> = { items: T[]; has_more?: boolean; total?: number; counters?: Record<string, number> };

const goesOn = ({ items, has_more, total }: PageResult<unknown>, read: number, limit: number) =>
  items.length > 0 && (has_more ?? (typeof total === 'number' ? read < total : items.length >= limit));

/** A page of a list. Where the server doesn't say how long it is, `total` has no end as long as there is more. */
export async function fetchPage<T, A extends PageResult<T> = PageResult<T>>(path: string, offset: number, limit = 100) {
  const answer = await api<A>(`${path}?limit=${limit}&offset=${offset}`);
  const read = offset + answer.items.length;
  return { ...answer, total: answer.total ?? (goesOn(answer, read, limit) ? Number.POSITIVE_INFINITY : read) };
}

/** A whole list, page by page; `keep` turns each page into what is kept of it as it arrives. */
export async function fetchAllPages<T, K = T>(
  path: string,
  limit = MAX_PAGE,
  keep: (items: T[]) => K[] = (items) => items as unknown as K[],
): Promise<K[]> {
  const all: K[] = [];
  let read = 0;
  const joined = path + (path.includes('?') ? '&' : '?');
  for (let page = 0; page < MAX_PAGES; page++) {
    const answer = await api<PageResult<T>>(`${joined}limit=${limit}&offset=${page * limit}`);
    all.push(...keep(answer.items));
    read += answer.items.length;
    if (!goesOn(answer, read, limit)) break;
  }
  return all;
}

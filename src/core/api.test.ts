import { BASE, signInAs, startCompany } from 'demo/testing';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, setOnline } from '@/platform/twins/phone';
import { ApiError, api, fetchAllPages, fromServer, isRefusal, parseError } from './api';
import { getStoredBaseUrl, normalizeInstanceUrl, resolveInstanceUrl, useServerStore } from './server';
import { useAuthStore } from './session';

let company: ReturnType<typeof startCompany>;
const session = () => useAuthStore.getState();
const NO_ANSWER = 'Serverə qoşulmaq olmadı. İnterneti yoxlayın.';
const sent = () => (globalThis.fetch as jest.Mock).mock.calls.map(([url]) => String(url).replace(BASE, ''));

newPhone();
beforeAll(initI18n);
beforeEach(async () => {
  setOnline(true);
  company = startCompany();
  globalThis.fetch = jest.fn(globalThis.fetch);
  await session().clear();
  await signInAs(company, 'agent');
});

test('many calls with an expired token renew it once and all succeed', async () => {
  const { claims } = session();
  company.sessions.expire();
  const answers = await Promise.all(
    ['/auth/me', '/mobile/home', '/categories', '/auth/me', '/brands'].map((path) => api(path)),
  );
  expect(answers.every(Boolean)).toBe(true);
  expect(sent().filter((path) => path === '/auth/refresh')).toHaveLength(1);
  expect(session().claims).toBe(claims); // the same rights: no menu is drawn anew
});

test('a call that is refused again with the new token fails, and the session stays', async () => {
  company.faults.next({ kind: 'status', status: 401, match: 'GET /categories', times: 9 });
  await expect(api('/categories')).rejects.toMatchObject({ status: 401 });
  expect(sent()).toEqual(['/categories', '/auth/refresh', '/categories']);
  expect(session().accessToken).not.toBeNull();
});

test('a dead spot during the renewal keeps the session', async () => {
  company.sessions.expire();
  company.faults.next({ kind: 'dead', match: 'POST /auth/refresh' });
  await expect(api('/categories')).rejects.toThrow(NO_ANSWER);
  expect(session().accessToken).not.toBeNull();
  await expect(api('/categories')).resolves.toBeTruthy();
});

test('a session taken over on another phone ends here, with the reason', async () => {
  company.sessions.replace();
  await expect(api('/categories')).rejects.toMatchObject({ status: 401 });
  expect(session()).toMatchObject({ accessToken: null, notice: 'mobile.login.session_replaced' });
  await expect(api('/me/notifications')).rejects.toMatchObject({ status: 401 }); // a late poll
  expect(session().notice).toBe('mobile.login.session_replaced');
});

test('a call is never repeated for another user', async () => {
  company.sessions.expire();
  company.faults.next({ kind: 'delay', ms: 30, match: 'POST /me/push-devices' });
  const call = api('/me/push-devices', { method: 'POST', body: '{"token":"t"}' });
  await signInAs(company, 'cashier');
  await expect(call).rejects.toMatchObject({ status: 401 });
  expect(sent().filter((path) => path === '/me/push-devices')).toHaveLength(1);
});

test('a late renewal does not bring back a session that has ended', async () => {
  company.sessions.expire();
  company.faults.next({ kind: 'delay', ms: 30, match: 'POST /auth/refresh' });
  const call = api('/categories').catch((e) => e);
  await new Promise((resolve) => setTimeout(resolve, 10));
  await session().clear();
  expect(await call).toBeInstanceOf(ApiError);
  expect(session().accessToken).toBeNull();
  expect(phone.store).not.toHaveProperty('kesta_access_token');
});

test('kept answers come from the phone while the server is out of reach, to their own user only', async () => {
  const home = await api('/mobile/home');
  await new Promise((resolve) => setTimeout(resolve, 5));
  company.faults.next({ kind: 'html', times: 2 }); // a Wi-Fi's own page is no answer, and is not kept
  expect(await api('/mobile/home')).toEqual(home);
  await expect(api('/categories')).rejects.toThrow(NO_ANSWER);
  company.sessions.expire();
  company.faults.next({ kind: 'dead', match: 'POST /auth/refresh' });
  expect(await api('/mobile/home')).toEqual(home);
  setOnline(false);
  expect(await api('/mobile/home')).toEqual(home);
  await expect(api('/categories')).rejects.toThrow(NO_ANSWER);
  setOnline(true);
  await signInAs(company, 'cashier');
  setOnline(false);
  await expect(api('/mobile/home')).rejects.toThrow();
});

test('a gateway without its server is no answer either; an error of the server itself is one', async () => {
  const home = await api('/mobile/home');
  await new Promise((resolve) => setTimeout(resolve, 5));
  jest.mocked(globalThis.fetch).mockResolvedValueOnce(new Response('<html>', { status: 502 }));
  expect(await api('/mobile/home')).toEqual(home);
  jest.mocked(globalThis.fetch).mockResolvedValueOnce(new Response('upstream error', { status: 503 }));
  await expect(api('/categories')).rejects.toThrow(NO_ANSWER); // not in the gateway's words
  for (const status of [500, 503]) {
    company.faults.next({ kind: 'status', status });
    await expect(api('/mobile/home')).rejects.toMatchObject({ status });
  }
});

test("a copy on the phone is not the server's own word", async () => {
  await api('/mobile/home');
  await new Promise((resolve) => setTimeout(resolve, 5));
  setOnline(false);
  const [other, own] = [api('/mobile/home'), fromServer(() => api('/mobile/home'))];
  await expect(own).rejects.toThrow();
  await expect(other).resolves.toBeDefined();
});

test("a gateway's page is no refusal, but when it finds the call too large", () => {
  const page = (status: number) => isRefusal(new ApiError(status, '', '<html></html>'));
  expect([page(403), page(413), isRefusal(new ApiError(403, 'Olmaz'))]).toEqual([false, true, true]);
});

test('an answer that breaks off on its way is told like a missing one', async () => {
  const body = new ReadableStream({ start: (stream) => stream.error(new TypeError('terminated')) });
  jest.mocked(globalThis.fetch).mockResolvedValueOnce(new Response(body));
  await expect(api('/categories')).rejects.toThrow(NO_ANSWER);
});

test('a read that nobody answers ends after a minute; an answer that has begun may take its time', async () => {
  const home = await api('/mobile/home');
  await new Promise((resolve) => setTimeout(resolve, 5));
  company.faults.next({ kind: 'hang', times: 2 });
  jest.useFakeTimers();
  const answers = Promise.allSettled([api('/mobile/home'), api('/categories')]);
  await jest.advanceTimersByTimeAsync(60_000);
  jest.useRealTimers();
  expect(await answers).toMatchObject([{ value: home }, { reason: { message: NO_ANSWER } }]);
});

test('a list is read to its last page', async () => {
  expect(await fetchAllPages('/products', 25)).toHaveLength(company.tables.products.length);
  expect(sent()).toContain('/products?limit=25&offset=50');
});

test.each([
  ['', 'Bad Gateway', 502, 'Bad Gateway'],
  ['', '', 500, 'HTTP 500'],
  ['plain words', 'x', 400, 'plain words'],
  ['\n<!DOCTYPE html><html>', 'Bad Gateway', 502, 'Bad Gateway'],
  ['{"detail":"Not enough"}', 'x', 400, 'Not enough'],
  ['{"detail":[{"loc":["body","phone"],"msg":"missing"},{"msg":"second"}]}', 'x', 422, 'body.phone: missing; second'],
  ['{"detail":[null,{"loc":"phone","msg":"missing"}]}', 'x', 422, 'phone: missing'],
  ['{"detail":[]}', 'Unprocessable', 422, 'Unprocessable'],
  ['{"detail":{"code":"over_limit","message":""}}', 'x', 409, 'over_limit'],
  ['{"other":1}', 'x', 409, 'x'],
])('the error body %j reads as %j', (body, statusText, status, message) => {
  expect(parseError(body, statusText, status).message).toBe(message);
});

test.each([
  [' erp.company.az ', 'https://erp.company.az'],
  ['HTTP://ERP.Company.AZ:8080/Office/', 'http://erp.company.az:8080/Office'],
  ['https://user:secret@erp.company.az:443/api/?q=1#top', 'https://erp.company.az/api'],
])('the typed address %j is %j', (typed, address) => expect(normalizeInstanceUrl(typed)).toBe(address));

test('a server is found under /api, and told from a stranger and from nothing', async () => {
  globalThis.fetch = jest.fn(async (url) =>
    String(url) === 'https://erp.company.az/api/healthz'
      ? Response.json({ status: 'ok' })
      : new Response('<html>', { status: 200 }),
  );
  expect(await resolveInstanceUrl('erp.company.az')).toBe('https://erp.company.az/api');
  await expect(resolveInstanceUrl('other.az')).rejects.toMatchObject({ code: 'not_an_instance' });
  setOnline(false);
  startCompany();
  await expect(resolveInstanceUrl('erp.company.az')).rejects.toMatchObject({ code: 'unreachable' });
  await expect(resolveInstanceUrl('  ')).rejects.toMatchObject({ code: 'invalid_url' });
});

test.each([
  ['http://erp.az', 'https://www.erp.az/healthz', 'https://www.erp.az'],
  ['https://erp.az', 'http://erp.az/healthz', 'https://erp.az'], // the password never goes out unprotected
  ['http://erp.az', 'https://erp.az/login', 'http://erp.az'],
])('%s that leads to %s is stored as %s', async (typed, url, stored) => {
  globalThis.fetch = async () => Object.defineProperty(Response.json({ status: 'ok' }), 'url', { value: url });
  expect(await resolveInstanceUrl(typed)).toBe(stored);
});

test('an unreadable secure store does not hold up the start', async () => {
  phone.storeFails = true;
  await Promise.all([session().restore(), useServerStore.getState().restore()]);
  expect([session().hydrated, session().accessToken, getStoredBaseUrl()]).toEqual([true, null, null]);
});

import { fetchPortalMe, portalLogin, usePortalStore } from '@/core/portal';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { phone } from '@/platform/twins/phone';
import type { Company } from './company';
import { createCompany } from './createCompany';
import { PASSWORD, PORTAL_PEOPLE } from './people';

export const BASE = 'http://company.test/api';

const started: Company['faults'][] = [];

// A fault that no call has met proves nothing. A test that starts the app anew reads this module again, too late for a hook.
if (!expect.getState().currentTestName)
  afterEach(() => {
    expect(started.flatMap((faults) => faults.end())).toEqual([]);
  });

/** The demo company as the server of this test: every request of the app goes to it, without a network. */
export function startCompany(options?: Parameters<typeof createCompany>[0]): Company {
  const company = createCompany({ products: 60, ...options });
  started.push(company.faults);
  routeTo(company);
  return company;
}

/** Sends the app's requests to a company that is running already. */
export function routeTo(company: Company) {
  globalThis.fetch = async (input, init) => {
    const request = new Request(input as string, init);
    const { life } = phone;
    const sent = phone.online ? company.fetch(request) : Promise.reject(new Error('offline'));
    const answer = sent.finally(() => phone.whileAlive(life, () => {}));
    const aborted = new Promise<never>((_, reject) => {
      request.signal.addEventListener('abort', () => reject(new Error('aborted')));
    });
    return Promise.race([answer, aborted]).catch((e) => {
      throw new TypeError('Network request failed', { cause: e });
    });
  };
}

/** Signs one of the company's people in, as the login screen does. */
export async function signInAs(company: Company, key: string) {
  const person = company.people.find((p) => p.key === key);
  if (!person) throw new Error(`nobody called "${key}"`);
  const { access_token, refresh_token } = company.sessions.open(person);
  await useServerStore.getState().setBaseUrl(BASE);
  await useAuthStore.getState().setSession(access_token, refresh_token);
  return person;
}

/** The same for a trade customer's person in the portal, with his rights known. */
export async function signInAsCustomer(key: string) {
  const person = PORTAL_PEOPLE.find((one) => one.key === key);
  if (!person) throw new Error(`no customer called "${key}"`);
  await useServerStore.getState().setBaseUrl(BASE);
  const { clear, setToken, setMe } = usePortalStore.getState();
  await clear();
  await setToken((await portalLogin(person.phone, PASSWORD)).access_token);
  setMe(await fetchPortalMe());
  return person;
}

/**
 * The next write to a path that ends so is booked without an answer (as "dead" it isn't), and from then on nobody can look
 * whether it is: `losesAnswer(company, '/expenses', 'GET /finance/expenses')`.
 */
export function losesAnswer(
  company: Company,
  path: string,
  look: string,
  match = `POST ${path}`,
  kind: 'drop' | 'dead' = 'drop',
) {
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (String(input).endsWith(path) && (init?.method ?? 'GET') !== 'GET') {
      globalThis.fetch = send;
      company.faults.next({ kind, match });
      company.faults.next({ kind: 'status', match: look, times: 9 });
    }
    return send(input, init);
  };
}

/** The next write never arrives; meanwhile a colleague's is booked, which differs from it by `change`. */
export function colleagueBooks(company: Company, change: object) {
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method !== 'POST') return fetch(request);
    company.fetch = fetch;
    const body = JSON.stringify({ ...(await request.json()), ...change });
    await fetch(new Request(request.url, { method: 'POST', headers: request.headers, body }));
    throw new Error('no answer');
  };
}

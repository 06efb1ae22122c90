import { setTimeout as delay } from 'node:timers/promises';
import { type Browser, type BrowserContext, chromium, type Page, type Request } from 'playwright-core';
import { CODE, PASSWORD, PEOPLE, PORTAL_PEOPLE } from '../demo/people';
import takeAway from '../scripts/lacking.js';
import { findChromium } from '../scripts/tools.mjs';

export type Phone = {
  context: BrowserContext;
  page: Page;
  /** What the console complained of, and errors that nobody caught. */
  complaints: string[];
};

export type PhoneOptions = {
  base: string;
  /** One of the demo company's people by its key, or "none" for nobody. */
  as?: string;
  lang?: string;
  width?: number;
  height?: number;
  /** A demo company of its own, by any name. */
  company?: string;
};

export const launch = () =>
  chromium.launch({
    executablePath: findChromium(),
    args: [
      '--disable-quic',
      '--no-first-run',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      // Whoever listens for errors makes the browser read the whole app a second time, to say in which line they are.
      '--js-flags=--no-enable-lazy-source-positions',
    ],
  });

/** What the app keeps on the phone of somebody who has signed in. */
export async function signIn(post: (path: string, data: object) => Promise<any>, as: string) {
  if (as === 'none') return {};
  const customer = PORTAL_PEOPLE.find((p) => p.key === as);
  if (customer) {
    const { access_token } = await post('/portal/auth/login', { phone: customer.phone, password: PASSWORD });
    return { kesta_portal_token: access_token };
  }
  const person = PEOPLE.find((p) => p.key === as);
  if (!person) {
    const keys = [...PEOPLE, ...PORTAL_PEOPLE].map((p) => p.key);
    throw new Error(`There is nobody called "${as}", only: none, ${keys.join(', ')}`);
  }
  let session = await post('/auth/login', { email: person.email, password: PASSWORD });
  if (session.mfa_token) session = await post('/auth/login/mfa', { mfa_token: session.mfa_token, code: CODE });
  return { kesta_access_token: session.access_token, kesta_refresh_token: session.refresh_token };
}

const waiting = new WeakMap<Page, Set<Request>>();

/** A phone with a page on which the app starts as if this person had signed in before. */
export async function openPhone(browser: Browser, options: PhoneOptions): Promise<Phone> {
  const { base, as = 'owner', lang = 'az', width = 360, height = 740, company } = options;
  const context = await browser.newContext({
    viewport: { width, height },
    deviceScaleFactor: 2,
    locale: lang,
    timezoneId: 'Asia/Baku',
    hasTouch: true,
    geolocation: { latitude: 40.4093, longitude: 49.8671 },
    permissions: ['geolocation'],
  });
  context.setDefaultTimeout(60_000); // on a busy machine everything takes its time
  if (company) await context.addCookies([{ name: 'company', value: company, url: base }]);
  const post = async (path: string, data: object) => {
    const answer = await context.request.post(`${base}/api${path}`, { data });
    if (!answer.ok()) throw new Error(`${as} could not sign in: ${await answer.text()}`);
    return answer.json();
  };
  const kept = {
    tarquen_lang: lang,
    kesta_server_base_url: `${base}/api`,
    ...(await signIn(post, as)),
  };
  await context.addInitScript(`(${takeAway})()`);
  await context.addInitScript((values) => {
    if (localStorage.getItem('tarquen_lang')) return; // a reload keeps what the app has stored since
    for (const [key, value] of Object.entries(values)) localStorage.setItem(key, value);
  }, kept);

  const page = await context.newPage();
  const complaints: string[] = [];
  page.on('pageerror', (error) => complaints.push(`uncaught: ${error.stack ?? error}`));
  page.on('console', (message) => {
    if (['error', 'warning'].includes(message.type())) complaints.push(`${message.type()}: ${message.text()}`);
  });
  const requests = new Set<Request>();
  waiting.set(page, requests);
  page.on('request', (request) => requests.add(request));
  page.on('requestfinished', (request) => requests.delete(request));
  page.on('requestfailed', (request) => requests.delete(request));
  return { context, page, complaints };
}

/** Waits until the page stands still: nothing is loading and its texts don't change. False when it never does. */
export async function settled(page: Page, longest = 15_000): Promise<boolean> {
  let last = '';
  for (const start = Date.now(); Date.now() - start < longest; await delay(60)) {
    const text = await page
      .evaluate(() => {
        const busy = document.querySelector('[role=progressbar]:not([aria-valuenow])') || window.phone?.statements > 0;
        return busy ? '' : document.body.innerText.trim();
      })
      .catch(() => ''); // the page is going elsewhere
    if (text !== '' && text === last && waiting.get(page)?.size === 0) return true;
    last = text;
  }
  return false;
}

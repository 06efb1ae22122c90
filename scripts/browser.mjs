// A phone-sized page of the app, signed in to the demo company.
import { chromium } from 'playwright-core';
import { findChromium } from './tools.mjs';

export const launch = () =>
  chromium.launch({
    executablePath: findChromium(),
    args: [
      '--disable-quic',
      '--no-first-run',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
    ],
  });

/**
 * Opens a page for a person; the app starts as if this person had signed in on this phone before.
 * @param {import('playwright-core').Browser} browser
 * @param {{ base: string, as?: string, lang?: string, width?: number, height?: number, company?: string }} options
 */
export async function openPhone(browser, { base, as = 'owner', lang = 'az', width = 360, height = 740, company }) {
  const context = await browser.newContext({
    viewport: { width, height },
    deviceScaleFactor: 2,
    locale: lang,
    timezoneId: 'Asia/Baku',
    hasTouch: true,
    geolocation: { latitude: 40.4093, longitude: 49.8671 },
    permissions: ['geolocation'],
  });
  if (company) await context.addCookies([{ name: 'company', value: company, url: base }]);
  const stored = { tarquen_lang: lang, kesta_server_base_url: `${base}/api` };
  const post = async (path, data) => {
    const answer = await context.request.post(`${base}/api${path}`, { data });
    if (!answer.ok()) throw new Error(`${as} could not sign in: ${await answer.text()}`);
    return answer.json();
  };
  if (as.startsWith('customer')) {
    const phones = { '': '+994552223344', '-editor': '+994554445566', '-admin': '+994553334455' };
    const phone = phones[as.slice('customer'.length)];
    stored.kesta_portal_token = (await post('/portal/auth/login', { phone, password: 'tarquen' })).access_token;
  } else if (as !== 'none') {
    let session = await post('/auth/login', { email: `${as}@tarquen.example`, password: 'tarquen' });
    if (session.mfa_token) session = await post('/auth/login/mfa', { mfa_token: session.mfa_token, code: '123456' });
    Object.assign(stored, { kesta_access_token: session.access_token, kesta_refresh_token: session.refresh_token });
  }
  await context.addInitScript((values) => {
    if (sessionStorage.getItem('started')) return; // a reload keeps what the app has stored since
    sessionStorage.setItem('started', '1');
    for (const [key, value] of Object.entries(values)) localStorage.setItem(key, value);
  }, stored);
  const page = await context.newPage();
  const complaints = [];
  page.on('pageerror', (error) => complaints.push(`uncaught: ${error.stack ?? error}`));
  page.on('console', (message) => {
    if (['error', 'warning'].includes(message.type())) complaints.push(`${message.type()}: ${message.text()}`);
  });
  return { context, page, complaints };
}

/**
 * Waits until the page stands still: nothing loads any more and the texts don't change.
 * @param {import('playwright-core').Page} page
 */
export async function settled(page) {
  await page
    .waitForFunction(
      () => {
        const text = document.body.innerText;
        const busy = document.querySelector('[role=progressbar]') !== null || text.trim() === '';
        const still = !busy && window.lastText === text;
        window.lastText = text;
        return still;
      },
      null,
      { timeout: 12_000, polling: 120 },
    )
    .catch(() => {});
}

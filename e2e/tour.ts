import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { out } from '../scripts/tools.mjs';
import { openPhone, type Phone, settled } from './phone';
import { addressOf, broken, pathOf, personAt, routes } from './screens';

/** Something to try; it gives the faults that it found. */
export type Job = { name: string; run: (hand: Hand) => Promise<string[]> };
/** Who works through the jobs. The phone of the last screen serves the next one too: a new one takes five times as long. */
export type Hand = { phone?: Phone; owner?: string };

const pictures = join(out, 'tour');

async function look({ page, complaints }: Phone, base: string, route: string, picture: string): Promise<string[]> {
  const faults: string[] = [];
  const address = addressOf(route);
  const answers: Promise<unknown>[] = [];
  let missing = false;
  page.removeAllListeners('response');
  page.on('response', (response) => {
    const { pathname } = new URL(response.url());
    if (response.status() < 400) return;
    missing ||= response.status() === 404;
    const found = response.text().then((text) => {
      if (response.status() >= 500 || text.includes('is not served')) faults.push(`${pathname} answers ${text}`);
    });
    answers.push(found.catch(() => {}));
  });
  complaints.length = 0;

  await page.goto(base + address);
  if (!(await settled(page, 40_000))) faults.push('it never comes to rest, or stays empty');
  await page.screenshot({ path: picture, type: 'jpeg', quality: 70 });
  await Promise.all(answers);

  if (missing && (await page.getByText('Tapılmadı', { exact: true }).count())) faults.push('its record is not there');
  const { pathname } = new URL(page.url());
  if (pathname !== pathOf(route, address)) faults.push(`it goes on to ${pathname}`);
  const files = [route, `${route}/index`]; // a header without a title is empty, or says the name of the screen's file
  for (const text of await page.getByRole('heading').allInnerTexts())
    if (files.some((file) => file.endsWith(text.trim()))) faults.push(`its header has no title, but "${text}"`);
  for (const word of broken(await page.evaluate(() => document.body.innerText))) faults.push(`it says "${word}"`);
  const errors = complaints.filter((text) => /^(uncaught|error):(?! Failed to load resource)/.test(text));
  return [...faults, ...errors.map((text) => text.split('\n')[0])];
}

const LANGS = ['az', 'ru', 'en'];

/** Every screen, in a language that changes from screen to screen, or in all of them. */
export function tour(browser: Browser, base: string, all: boolean): Job[] {
  mkdirSync(pictures, { recursive: true });
  const visits = routes().flatMap((route, i) =>
    (all ? LANGS : [LANGS[i % LANGS.length]]).map((lang) => {
      const as = personAt(route);
      return { route, lang, as, owner: `${as} ${lang}` };
    }),
  );
  visits.sort((a, b) => a.owner.localeCompare(b.owner));
  return visits.map(({ route, lang, as, owner }) => ({
    name: `${route} ${lang}`,
    run: async (hand) => {
      if (hand.owner !== owner) {
        await hand.phone?.context.close();
        hand.phone = await openPhone(browser, { base, as, lang });
        hand.owner = owner;
      }
      const picture = join(pictures, `${route.replace(/[^\w]+/g, '-').slice(1) || 'home'}-${lang}.jpg`);
      const faults = await look(hand.phone!, base, route, picture);
      if (faults.length > 0) hand.owner = undefined; // nothing of it shall reach the next screen
      return faults;
    },
  }));
}

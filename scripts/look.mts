// A picture of any screen at phone size, with what the console complained of.
//
//   npm run look -- /account --as cashier --lang ru
//   npm run look -- "/manage/purchasing/vendors/[id]"     a record of the demo company
//   npm run look -- /pos --steps "press:Axtarış; type:Ad və ya barkod=çay; wait:çay; scroll:600" --size 360x1600 --out pos.png
//
// Steps: press:NAME, type:FIELD=TEXT, wait:TEXT, scroll:POINTS, key:NAME, back:
// The people are those of the demo company by the names of their addresses (`npm start` prints them), customer,
// customer-editor, customer-admin, or none. BASE is the address of another server than the shared development server.
import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, openSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { parseArgs, stripVTControlCharacters } from 'node:util';
import type { Page } from 'playwright-core';
import { launch, openPhone, settled } from '../e2e/phone';
import { alone, freePort, isRunning, out, stop } from './tools.mjs';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    as: { type: 'string', default: 'owner' },
    lang: { type: 'string', default: 'az' },
    steps: { type: 'string', default: '' },
    size: { type: 'string', default: '360x740' },
    out: { type: 'string' },
    company: { type: 'string' },
  },
});
const [asked = '/', ...others] = positionals;
if (others.length > 0) stop('One address at a time.');
const route = asked.includes('[') ? (await import('../e2e/screens')).addressOf(asked) : asked;

/** The development server of this folder: the one that runs, or one that ends when nobody has looked for a while. */
const developmentServer = () =>
  alone('dev', async () => {
    const note = join(out, 'dev.json');
    const running = () => {
      const server = existsSync(note) && JSON.parse(readFileSync(note, 'utf8'));
      return server && isRunning(server.pid) ? (server.base as string) : null;
    };
    if (!running()) {
      console.log('Starting the development server…');
      const log = openSync(join(out, 'dev.log'), 'w');
      const env = { ...process.env, PORT: String(await freePort(8300)) };
      const stdio = ['ignore', log, log] as const;
      spawn('node', ['scripts/start.mjs', 'dev', '--idle', '30'], { detached: true, stdio: [...stdio], env }).unref();
    }
    for (let tries = 0; tries < 600; tries++) {
      const base = running();
      if (base && (await fetch(base).catch(() => null))?.ok) return base;
      await delay(100);
    }
    return stop(`The development server did not start: see ${join(out, 'dev.log')}`);
  });

/** What a finger would find: by its whole name rather than by a part of it, in the topmost sheet rather than below. */
async function named(page: Page, name: string) {
  const sheet = page.getByRole('dialog').or(page.getByRole('alertdialog')).last();
  const top = (await sheet.count()) ? sheet : page;
  for (const exact of [true, false]) {
    for (const role of ['button', 'tab', 'radio', 'checkbox', 'switch', 'link', 'option', 'menuitem'] as const) {
      const found = top.getByRole(role, { name, exact }).first();
      if (await found.count()) return found;
    }
  }
  return top.getByText(name).first();
}

const STEPS: Record<string, (page: Page, what: string) => Promise<unknown>> = {
  press: async (page, name) => (await named(page, name)).click(),
  type: async (page, what) => {
    const [name, ...text] = what.split('=');
    const field = (exact: boolean) =>
      page.getByPlaceholder(name, { exact }).or(page.getByLabel(name, { exact })).and(page.locator('input, textarea'));
    const isThere = (await field(true).count()) > 0;
    await field(isThere).last().fill(text.join('='));
  },
  wait: (page, text) => page.getByText(text).first().waitFor(),
  scroll: async (page, points) => {
    await page.mouse.move(width / 2, height / 2);
    await page.mouse.wheel(0, Number(points));
  },
  key: (page, name) => page.keyboard.press(name),
  back: (page) => page.goBack(),
};

const steps = values.steps.split(';').flatMap((text) => {
  const [, action, what] = /^\s*(\w+):(.*?)\s*$/.exec(text) ?? [];
  if (text.trim() === '') return [];
  return STEPS[action]
    ? { text: text.trim(), act: (page: Page) => STEPS[action](page, what) }
    : stop(`"${text.trim()}" is no step. There are: ${Object.keys(STEPS).join(':, ')}:`);
});
const [width, height] = values.size.split('x').map(Number);

const base = process.env.BASE ?? (await developmentServer());
const browser = await launch();
const { page, complaints } = await openPhone(browser, { base, ...values, width, height }).catch((e) => stop(e.message));
await page.goto(base + route, { timeout: 120_000 }); // the first time, the whole app has to be put together
if (!(await settled(page))) complaints.push('The screen is still loading.');

page.setDefaultTimeout(8000);
for (const { text, act } of steps) {
  try {
    await act(page);
  } catch (e) {
    complaints.push(`"${text}" failed: ${(e as Error).message.slice(0, 600)}`);
    process.exitCode = 1;
    break;
  }
  await settled(page);
}

const name = [asked, values.as, values.lang, steps.at(-1)?.text].filter(Boolean).join('-');
const file = values.out ?? join(out, 'looks', `${name.replace(/[^\p{L}\d]+/gu, '-').replace(/^-|-$/g, '')}.png`);
mkdirSync(dirname(file), { recursive: true });
await page.screenshot({ path: file });
console.log(file);
const { pathname } = new URL(page.url());
if (steps.length === 0 && pathname !== route.split('?')[0]) console.log(`The app went on to ${pathname}`);
const told = new Set(complaints.filter((text) => !text.includes('useNativeDriver'))); // no browser has it
if (told.size > 0) console.log(stripVTControlCharacters([...told].join('\n')).slice(0, 4000));
await browser.close();

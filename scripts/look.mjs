// A picture of any screen at phone size, with what the console complained of.
//
//   npm run look -- /account --as cashier --lang ru
//   npm run look -- /pos --steps "press:Satış; type:Axtar=çay; wait:Cəmi; scroll:600" --size 360x740 --out out/pos.png
//
// The people are those of the demo company (`npm start` prints them), or "none", "customer", "customer-editor", "customer-admin".
import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, openSync, readFileSync, rmdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { launch, openPhone, settled } from './browser.mjs';
import { freePort, out, project, stop } from './tools.mjs';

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
const [route = '/'] = positionals;

const answers = (base) =>
  fetch(`${base}/login`).then(
    (r) => r.ok,
    () => false,
  );

/** The development server that all looks share; the first one starts it. */
async function developmentServer() {
  const note = join(out, 'dev.json');
  const lock = join(out, 'dev.lock');
  for (let tries = 0; tries < 240; tries++) {
    const known = existsSync(note) && JSON.parse(readFileSync(note, 'utf8')).base;
    if (known && (await answers(known))) return known;
    try {
      mkdirSync(lock);
    } catch {
      await new Promise((resolve) => setTimeout(resolve, 500));
      continue;
    }
    try {
      const port = await freePort(8300);
      const log = openSync(join(out, 'dev.log'), 'w');
      const server = spawn('node', ['scripts/start.mjs', '--dev'], {
        cwd: project,
        detached: true,
        stdio: ['ignore', log, log],
        env: { ...process.env, PORT: String(port) },
      });
      server.unref();
      const base = `http://localhost:${port}`;
      for (let i = 0; i < 120 && !(await answers(base)); i++) await new Promise((resolve) => setTimeout(resolve, 500));
      writeFileSync(note, JSON.stringify({ base, pid: server.pid }));
    } finally {
      rmdirSync(lock);
    }
  }
  return stop(`The development server did not start: see ${join(out, 'dev.log')}`);
}

const base = process.env.BASE ?? (await developmentServer());
const [width, height] = values.size.split('x').map(Number);
const browser = await launch();
const { page, complaints } = await openPhone(browser, { base, width, height, ...values });
await page.goto(base + route, { timeout: 90_000 });
await settled(page);

for (const step of values.steps
  .split(';')
  .map((s) => s.trim())
  .filter(Boolean)) {
  const [, action, what] =
    /^(\w+):(.*)$/.exec(step) ?? stop(`"${step}" is no step: press:, type:FIELD=TEXT, wait:, scroll:, back: or key:`);
  try {
    if (action === 'press') {
      const named = page
        .getByRole('button', { name: what })
        .or(page.getByRole('tab', { name: what }))
        .or(page.getByRole('radio', { name: what }))
        .or(page.getByRole('link', { name: what }));
      await ((await named.count()) ? named.first() : page.getByText(what).first()).click({ timeout: 5000 });
    } else if (action === 'type') {
      const [field, text] = what.split('=');
      await page.getByPlaceholder(field).or(page.getByLabel(field)).first().fill(text, { timeout: 5000 });
    } else if (action === 'wait') await page.getByText(what).first().waitFor({ timeout: 8000 });
    else if (action === 'scroll')
      await page.mouse.move(width / 2, height / 2).then(() => page.mouse.wheel(0, Number(what)));
    else if (action === 'key') await page.keyboard.press(what);
    else if (action === 'back') await page.goBack();
  } catch (e) {
    console.log(`step "${step}" failed: ${String(e.message).split('\n')[0]}`);
  }
  await settled(page);
}

const file =
  values.out ??
  join(
    out,
    'looks',
    `${route.replace(/[^\w]+/g, '-').replace(/^-|-$/g, '') || 'home'}-${values.as}-${values.lang}.png`,
  );
mkdirSync(join(file, '..'), { recursive: true });
await page.screenshot({ path: file });
console.log(file);
if (new URL(page.url()).pathname !== route.split('?')[0])
  console.log(`the app went on to ${new URL(page.url()).pathname}`);
if (complaints.length) console.log([...new Set(complaints)].join('\n').slice(0, 4000));
await browser.close();

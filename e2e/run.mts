// The tour of all screens and the main roads, in a real browser against the built app and its demo company.
//   BASE=http://localhost:8080 npx tsx e2e/run.mts [tour|roads] [part of a name]
import { mkdirSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { launch, openPhone, settled } from '../scripts/browser.mjs';
import { EXAMPLES, PEOPLE_OF } from './examples';
import type { Road } from './road';

const base = process.env.BASE ?? 'http://localhost:8080';
const [only, part = ''] = process.argv.slice(2);
const root = join(import.meta.dirname, '..');
const pictures = join(root, 'out/tour');
mkdirSync(pictures, { recursive: true });

type Job = { name: string; run: () => Promise<string[]> };

function routes(dir = join(root, 'src/app'), at = ''): string[] {
  return readdirSync(dir, { withFileTypes: true }).flatMap((entry) => {
    if (entry.isDirectory())
      return routes(join(dir, entry.name), /^\(.*\)$/.test(entry.name) ? at : `${at}/${entry.name}`);
    const name = entry.name.replace(/\.tsx?$/, '');
    if (name.startsWith('_') || name.startsWith('+')) return [];
    return [name === 'index' ? at || '/' : `${at}/${name}`];
  });
}

const SECTION =
  /\b(?:mobile|common|modules|portal|nav|inventory|customers|crm|so|pos|rbac|archive|catalog|brands)\.[a-z_]+(?:\.[\w-]+)*\b/;
const BROKEN = /\bundefined\b|\bNaN\b|\[object Object\]|Unmatched Route/;

const browser = await launch();

function visit(route: string, lang: string): Job {
  const path = route.includes('[') ? EXAMPLES[route] : route;
  const as = PEOPLE_OF.find(([prefix]) => route === prefix || route.startsWith(`${prefix}/`))?.[1] ?? 'owner';
  return {
    name: `${lang} ${route}`,
    run: async () => {
      if (!path) return [`e2e/examples.ts has no address for ${route}`];
      const { context, page, complaints } = await openPhone(browser, { base, as, lang });
      try {
        await page.goto(base + path);
        await settled(page);
        const text: string = await page.evaluate(() => document.body.innerText);
        await page.screenshot({ path: join(pictures, `${route.replace(/[^\w]+/g, '-')}-${lang}.png`) });
        const faults = complaints.filter((c: string) => c.startsWith('uncaught'));
        const now = new URL(page.url()).pathname;
        if (now !== path.split('?')[0]) faults.push(`it went on to ${now}`);
        if (text.trim() === '') faults.push('the screen is empty');
        for (const found of [text.match(SECTION)?.[0], text.match(BROKEN)?.[0]])
          if (found) faults.push(`the screen says "${found}"`);
        return faults;
      } finally {
        await context.close();
      }
    },
  };
}

async function roads(): Promise<Job[]> {
  const files = readdirSync(join(import.meta.dirname, 'roads')).filter((f) => f.endsWith('.ts'));
  const all = await Promise.all(
    files.map(async (file) => [file, (await import(`./roads/${file}`)).default as Record<string, Road>] as const),
  );
  return all.flatMap(([file, steps]) =>
    Object.entries(steps).map(([title, road]) => ({
      name: `${file.replace('.ts', '')}: ${title}`,
      run: async () => {
        const company = `${file}-${title}`.replace(/[^\w]+/g, '-'); // a company of its own, so that roads don't disturb each other
        const opened: { context: { close(): Promise<void> }; page: { screenshot(o: object): Promise<unknown> } }[] = [];
        try {
          await road({
            base,
            open: async (options = {}) => {
              const phone = await openPhone(browser, { base, company, ...options });
              phone.page.setDefaultTimeout(10_000);
              opened.push(phone);
              return phone;
            },
            settled,
          });
          return [];
        } catch (e) {
          await opened.at(-1)?.page.screenshot({ path: join(pictures, `road-${company}.png`) });
          return [`${(e as Error).message}\n    picture: out/tour/road-${company}.png`];
        } finally {
          await Promise.all(opened.map(({ context }) => context.close()));
        }
      },
    })),
  );
}

const jobs = [
  ...(only === 'tour' ? [] : await roads()),
  ...(only === 'roads' ? [] : ['az', 'ru', 'en'].flatMap((lang) => routes().map((route) => visit(route, lang)))),
].filter((job) => job.name.includes(part));

let failed = 0;
const queue = [...jobs];
await Promise.all(
  Array.from({ length: 6 }, async () => {
    for (let job = queue.shift(); job; job = queue.shift()) {
      const faults = await job.run().catch((e) => [String(e.message ?? e)]);
      if (faults.length === 0) continue;
      failed++;
      console.log(`FAILED ${job.name}\n  ${[...new Set(faults)].join('\n  ').slice(0, 1500)}`);
    }
  }),
);
await browser.close();
console.log(`browser: ${jobs.length - failed} passed, ${failed} failed`);
process.exitCode = failed > 0 || jobs.length === 0 ? 1 : 0;

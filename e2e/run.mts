// The tour of all screens and the main roads, in a real browser against the built app and its demo company.
//   npm run browser               all of them
//   npm run browser -- /portal    those with this in their name
// BASE is the address of a server that runs already, in place of the built app.
import { readdirSync, rmSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { build, out, project, serve, stop } from '../scripts/tools.mjs';
import { launch, openPhone, type Phone, settled } from './phone';
import type { Road } from './road';
import { type Hand, type Job, tour } from './tour';

async function builtApp() {
  const { ok, output, dir } = await build('web');
  return ok ? serve(dir) : stop(output);
}
const base = process.env.BASE ?? (await builtApp());
const browser = await launch();

/** A road has phones and a company of its own, so that roads don't disturb each other. */
const roadJob = (name: string, road: Road): Job => ({
  name,
  run: async () => {
    const company = name.replace(/[^\w]+/g, '-');
    const phones: Phone[] = [];
    const open: Parameters<Road>[0]['open'] = async (options) => {
      const phone = await openPhone(browser, { base, company, ...options });
      phones.push(phone);
      return phone;
    };
    try {
      await road({ base, open, settled });
      return [];
    } catch (e) {
      const picture = join(out, `road-${company}.png`);
      await phones.at(-1)?.page.screenshot({ path: picture });
      return [`${(e as Error).stack}\npicture: ${picture}`];
    } finally {
      await Promise.all(phones.map(({ context }) => context.close()));
    }
  },
});

const files = readdirSync(join(project, 'e2e/roads'));
const roads = await Promise.all(
  files.map(async (file) => {
    const all: Record<string, Road> = (await import(`./roads/${file}`)).default;
    return Object.entries(all).map(([title, road]) => roadJob(`${file.replace('.ts', '')}: ${title}`, road));
  }),
);

const [part = ''] = process.argv.slice(2);
if (!part) rmSync(join(out, 'tour'), { recursive: true, force: true });
const jobs = [...roads.flat(), ...tour(browser, base)].filter((job) => job.name.includes(part));
const queue = [...jobs];
let failed = 0;
async function work(hand: Hand) {
  for (let job = queue.shift(); job; job = queue.shift()) {
    const faults = await job.run(hand).catch((e) => [String(e.message ?? e)]);
    if (faults.length === 0) continue;
    failed++;
    console.log(`FAILED ${job.name}\n${[...new Set(faults)].join('\n').slice(0, 1500).replace(/^/gm, '  ')}`);
  }
}
await Promise.all(Array.from({ length: Math.max(2, availableParallelism() - 2) }, () => work({})));
await browser.close();
if (failed > 0) console.log('"npm run look -- /a/route" shows a screen with the places of its errors.');
console.log(`${jobs.length - failed} passed, ${failed} failed`);
process.exit(failed > 0 || jobs.length === 0 ? 1 : 0);

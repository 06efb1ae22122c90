// The tour of all screens and the main roads, in a real browser against the built app and its demo company.
//   npm run browser               all of them, each screen in one language
//   npm run browser -- --all      each screen in all three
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

let pictures = 0;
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
      const picture = join(out, `road-${company}-${++pictures}.png`); // a second try keeps that of the first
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

const all = process.argv.includes('--all');
const [part = ''] = process.argv.slice(2).filter((word) => word !== '--all');
if (!part) rmSync(join(out, 'tour'), { recursive: true, force: true });
const jobs = [...roads.flat(), ...tour(browser, base, all)].filter((job) => job.name.includes(part));
const failures = new Map<Job, string>();
async function work(queue: Job[], hand: Hand) {
  for (let job = queue.shift(); job; job = queue.shift()) {
    const faults = await job.run(hand).catch((e) => [String(e.message ?? e)]);
    if (faults.length === 0) continue;
    failures.set(job, [...new Set(faults)].join('\n').slice(0, 1500).replace(/^/gm, '  '));
  }
}
const queue = [...jobs];
await Promise.all(Array.from({ length: Math.max(2, availableParallelism() - 2) }, () => work(queue, {})));

// What fails beside the others and passes by itself is unsteady: it counts, but has to be mended.
for (const [job, fault] of [...failures]) {
  failures.delete(job);
  await work([job], {});
  console.log(`${failures.has(job) ? 'FAILED' : 'UNSTEADY'} ${job.name}\n${fault}`);
}
await browser.close();
const failed = failures.size;
if (failed > 0) console.log('"npm run look -- /a/route" shows a screen with the places of its errors.');
console.log(`${jobs.length - failed} passed, ${failed} failed`);
process.exit(failed > 0 || jobs.length === 0 ? 1 : 0);

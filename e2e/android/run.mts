// Opens every screen of the Android app, in Node: its bundle with stand-ins for what Android gives (native.js), without
// all that a browser and Node have and a phone has not.
//   npm run android               all of them
//   npm run android -- /portal    those with this in their name
import { createCompany } from '../../demo/createCompany';
import { build, stop } from '../../scripts/tools.mjs';
import { addressOf, broken, pathOf, personAt, routes } from '../screens';
import { startAndroid } from './phone';

const { ok, output, dir } = await build('android');
if (!ok) stop(output);

const [part = ''] = process.argv.slice(2);
const company = createCompany();
const phones: Record<string, ReturnType<typeof startAndroid>> = {};

async function look(route: string): Promise<string[]> {
  const address = addressOf(route);
  const as = personAt(route);
  phones[as] ??= startAndroid(dir, company, as);
  const { path, texts, faults } = await (await phones[as])(address);
  if (texts.length === 0) faults.push('it stays empty');
  if (path !== decodeURI(pathOf(route, address))) faults.push(`it goes on to ${path}`);
  return [...faults, ...broken(texts.join('\n')).map((word) => `it says "${word}"`)];
}

let [passed, failed] = [0, 0];
for (const route of routes().filter((name) => name.includes(part))) {
  const faults = await look(route).catch((e) => [e.message]);
  if (faults.length === 0) {
    passed++;
    continue;
  }
  failed++;
  console.log(`FAILED ${route}\n${[...new Set(faults)].join('\n').replace(/^/gm, '  ')}`);
}
console.log(`${passed} passed, ${failed} failed`);
process.exit(failed > 0 || passed === 0 ? 1 : 0);

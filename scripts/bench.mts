// npm run bench: ratios measured in one run, so that they hold on any machine. Files called *.bench.ts belong to it too.
import { mkdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { launch, openPhone } from '../e2e/phone';
import { bin, build, out, project, run, serve, stop } from './tools.mjs';

function report(what: string, value: number, limit: number, unit = '') {
  const ok = value <= limit;
  if (!ok) process.exitCode = 1;
  console.log(
    `${ok ? 'ok    ' : 'FAILED'} ${what}: ${value.toFixed(unit || Number.isInteger(value) ? 0 : 2)}${unit}, at most ${limit}${unit}`,
  );
}

const units = await run(bin('jest'), ['--testMatch', '**/*.bench.ts', '--runInBand']);
if (!units.ok) process.exitCode = 1;
console.log(units.output.match(/^\s+.*: [\d.]+$/gm)?.join('\n') ?? units.output);

/** Builds an app of the same tools with a single page, and serves it. */
async function smallApp(name: string, page: string): Promise<string> {
  const dir = join(out, name);
  rmSync(dir, { recursive: true, force: true });
  mkdirSync(join(dir, 'src/app'), { recursive: true });
  symlinkSync(join(project, 'node_modules'), join(dir, 'node_modules'));
  const files = {
    'package.json': `{"name":"${name}","version":"1.0.0","main":"expo-router/entry"}`,
    'tsconfig.json': '{"extends":"expo/tsconfig.base","compilerOptions":{"paths":{"@/*":["../../src/*"]}}}',
    'app.json':
      '{"expo":{"name":"small","slug":"small","scheme":"small","web":{"bundler":"metro","output":"single"},"plugins":["expo-router"],"experiments":{"reactCompiler":true}}}',
    'babel.config.js': "module.exports = { presets: ['babel-preset-expo'] };",
    'metro.config.js': `
      const config = require('expo/metro-config').getDefaultConfig(__dirname);
      config.watchFolders = [${JSON.stringify(project)}];
      config.resolver.assetExts.push('wasm');
      config.cacheVersion = __dirname;
      module.exports = config;`,
    'src/app/index.tsx': page,
  };
  for (const [file, text] of Object.entries(files)) writeFileSync(join(dir, file), text);
  const { ok, output } = await run(bin('expo'), ['export', '-p', 'web', '--output-dir', 'dist', dir], { CI: '1' });
  return ok ? serve(join(dir, 'dist')) : stop(output);
}

process.env.PRODUCTS = '20000'; // of the demo company
const app = await build('web');
if (!app.ok) stop(app.output);
const login = await serve(app.dir);
const empty = await smallApp('empty', "import { Text } from 'react-native';\nexport default () => <Text>ready</Text>;");
const list = await smallApp(
  'list',
  `import { DataList } from '@/ui/dataList';
  import { ListRow } from '@/ui/rows';
  const rows = Array.from({ length: 20000 }, (_, i) => ({ id: String(i), name: 'Müştəri ' + i }));
  const Row = (row) => <ListRow avatar={row.name} title={row.name} onPress={() => {}} />;
  export default () => (
    <DataList load={async () => rows} keyExtractor={(row) => row.id} renderItem={Row} searchText={(row) => row.name} />
  );`,
);
const browser = await launch();

/** From nothing to the first text, in ms, with a sixth of the processor's speed. */
async function coldStart(address: string, text: string) {
  const { page, context } = await openPhone(browser, { base: new URL(address).origin, as: 'none' });
  const devtools = await context.newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  const start = performance.now();
  await page.goto(address, { waitUntil: 'commit' });
  await page.getByText(text).first().waitFor();
  const time = performance.now() - start;
  await context.close();
  return time;
}
const times: [login: number, empty: number][] = [];
for (let i = 0; i < 7; i++)
  times.push([await coldStart(`${login}/login`, 'Daxil ol'), await coldStart(empty, 'ready')]);
const median = (which: 0 | 1) => times.map((pair) => pair[which]).sort((a, b) => a - b)[3];
const starts = `${Math.round(median(0))} and ${Math.round(median(1))} ms`;
report(`cold start to the login screen, in times of an empty app (${starts})`, median(0) / median(1), 2.2);

/** How many modules run before the login screen shows: it must not grow with the number of screens. */
async function modulesAtStart() {
  const { page, context } = await openPhone(browser, { base: login, as: 'none' });
  const devtools = await context.newCDPSession(page);
  await devtools.send('Profiler.enable');
  await devtools.send('Profiler.startPreciseCoverage', { callCount: true });
  await page.goto(`${login}/login`);
  await page.getByText('Daxil ol').first().waitFor();
  const { result } = await devtools.send('Profiler.takePreciseCoverage');
  let count = 0;
  for (const { url, functions } of result.filter((script) => script.url.startsWith(login))) {
    const code = await (await fetch(url)).text();
    const runs = functions.map(({ ranges }) => ranges[0]).filter((range) => range.count > 0);
    count += runs.filter(({ startOffset }) => code.slice(startOffset - 4, startOffset) === '__d(').length;
  }
  await context.close();
  return count;
}
report('modules that run before the login screen', await modulesAtStart(), 720);

/** The slowest key, from the press to the next picture on the screen, in ms, while 20,000 rows are searched. */
async function slowestKey(address: string, as: string, text: string | RegExp) {
  const { page, context } = await openPhone(browser, { base: new URL(address).origin, as });
  await page.goto(address);
  await page.getByText(text).first().waitFor();
  await page.getByRole('textbox').focus();
  await page.evaluate(() => {
    Object.assign(window, { keys: [] });
    new PerformanceObserver((list) => {
      for (const { name, duration } of list.getEntries()) if (name === 'keydown') (window as any).keys.push(duration);
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit);
  });
  for (const key of 'mus 12') {
    await page.keyboard.press(key);
    await page.waitForTimeout(150); // as a person types
  }
  const times = await page.evaluate((): number[] => (window as any).keys);
  await context.close();
  return Math.max(0, ...times);
}
for (const [what, address, as, text] of [
  ['a list of 20,000 rows', list, 'none', 'Müştəri 3'],
  ['the catalogue', `${login}/manage/inventory/catalog`, 'owner', /^20\d{3} məhsul/],
] as const) {
  const runs: number[] = [];
  for (let i = 0; i < 3; i++) runs.push(await slowestKey(address, as, text));
  report(`slowest keystroke in ${what}`, runs.sort((a, b) => a - b)[1], 50, ' ms');
}
process.exit();

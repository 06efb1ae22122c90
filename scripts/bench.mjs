// npm run bench: ratios measured in one run, so that they hold on any machine.
import { spawn } from 'node:child_process';
import { mkdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { launch, openPhone } from './browser.mjs';
import { bin, build, freePort, installPackages, out, project, run } from './tools.mjs';

installPackages();
let ok = true;

const core = await run(bin('jest'), ['--testMatch', '**/*.bench.ts', '--runInBand'], { quiet: true });
console.log(core.output.match(/^\s+.*: [\d.]+$/gm)?.join('\n') ?? core.output);
ok &&= core.ok;

/** An app of the same tools with a single page. */
async function smallApp(name, page) {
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
    'metro.config.js': `const config = require('expo/metro-config').getDefaultConfig(__dirname);\nconfig.watchFolders = [${JSON.stringify(project)}];\nconfig.resolver.assetExts.push('wasm');\nconfig.cacheVersion = __dirname;\nmodule.exports = config;`,
    'src/app/index.tsx': page,
  };
  for (const [name, text] of Object.entries(files)) writeFileSync(join(dir, name), text);
  const result = await run(
    'node',
    [join(project, 'node_modules/expo/bin/cli'), 'export', '-p', 'web', '--output-dir', 'dist', dir],
    { quiet: true, env: { CI: '1' } },
  );
  if (!result.ok) throw new Error(result.output);
  return join(dir, 'dist');
}

const EMPTY = "import { Text } from 'react-native';\nexport default () => <Text>ready</Text>;";
const LIST = `
import { DataList } from '@/ui/dataList';
import { ListRow } from '@/ui/rows';
const rows = Array.from({ length: 20000 }, (_, i) => ({ id: String(i), name: 'Müştəri ' + i }));
const Row = (row) => <ListRow avatar={row.name} title={row.name} onPress={() => {}} />;
export default () => (
  <DataList load={async () => rows} keyExtractor={(row) => row.id} renderItem={Row} searchText={(row) => row.name} />
);`;

const [app, empty, list] = [await build('web'), await smallApp('empty', EMPTY), await smallApp('list', LIST)];
const servers = [];
const serve = async (pages) => {
  const port = await freePort(8600 + servers.length * 10);
  servers.push(spawn(bin('tsx'), ['demo/serve.ts', '--quiet', '--port', String(port), '--pages', pages]));
  const base = `http://localhost:${port}`;
  while (
    !(await fetch(`${base}/api/healthz`).then(
      (r) => r.ok,
      () => false,
    ))
  )
    await new Promise((resolve) => setTimeout(resolve, 50));
  return base;
};

const browser = await launch();
async function coldStart(base, path, text) {
  const { page, context } = await openPhone(browser, { base, as: 'none' });
  const devtools = await context.newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  const start = performance.now();
  await page.goto(base + path, { waitUntil: 'commit' });
  await page.getByText(text).first().waitFor();
  const time = performance.now() - start;
  await context.close();
  return time;
}
const bases = [await serve(app.dir), await serve(empty)];
const times = [[], []];
for (let i = 0; i < 7; i++) {
  times[0].push(await coldStart(bases[0], '/login', 'Daxil ol'));
  times[1].push(await coldStart(bases[1], '/', 'ready'));
}
const [login, nothing] = times.map((list) => list.sort((a, b) => a - b)[3]);
console.log(
  `    first screen at a sixth of the speed, in shares of an empty app: ${(login / nothing).toFixed(2)} (${Math.round(login)} and ${Math.round(nothing)} ms)`,
);
ok &&= login / nothing <= 1.3;

/** From each key to the next picture on the screen, in ms, while 20,000 rows are searched. */
async function keystrokes(base) {
  const { page, context } = await openPhone(browser, { base, as: 'none' });
  await page.goto(base);
  await page.getByText('Müştəri 3').waitFor();
  await page.getByRole('textbox').focus();
  await page.evaluate(() => {
    window.keys = [];
    new PerformanceObserver((list) => {
      for (const { name, duration } of list.getEntries()) if (name === 'keydown') window.keys.push(duration);
    }).observe({ type: 'event', durationThreshold: 16 });
  });
  for (const key of 'mus 12') {
    await page.keyboard.press(key);
    await page.waitForTimeout(150);
  }
  const keys = await page.evaluate(() => window.keys);
  await context.close();
  return keys;
}
const slowest = Math.max(0, ...(await keystrokes(await serve(list))));
console.log(`    slowest keystroke in a list of 20,000 rows: ${slowest} ms`);
ok &&= slowest <= 50;

await browser.close();
for (const server of servers) server.kill();
process.exitCode = ok ? 0 : 1;

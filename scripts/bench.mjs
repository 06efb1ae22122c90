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

/** An app of the same tools that shows one line of text. */
async function emptyApp() {
  const dir = join(out, 'empty');
  rmSync(dir, { recursive: true, force: true });
  mkdirSync(join(dir, 'src/app'), { recursive: true });
  symlinkSync(join(project, 'node_modules'), join(dir, 'node_modules'));
  const files = {
    'package.json': '{"name":"empty","version":"1.0.0","main":"expo-router/entry"}',
    'app.json':
      '{"expo":{"name":"empty","slug":"empty","scheme":"empty","web":{"bundler":"metro","output":"single"},"plugins":["expo-router"]}}',
    'babel.config.js': "module.exports = { presets: ['babel-preset-expo'] };",
    'metro.config.js': `const config = require('expo/metro-config').getDefaultConfig(__dirname);\nconfig.watchFolders = [${JSON.stringify(project)}];\nconfig.cacheVersion = __dirname;\nmodule.exports = config;`,
    'src/app/index.tsx': "import { Text } from 'react-native';\nexport default () => <Text>ready</Text>;",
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

const [app, empty] = [await build('web'), await emptyApp()];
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

await browser.close();
for (const server of servers) server.kill();
process.exitCode = ok ? 0 : 1;

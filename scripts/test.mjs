// npm test: everything that can be checked, the fast things first. Its last line counts what was run.
import { spawn } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { bin, build, findChromium, freePort, installPackages, out, run } from './tools.mjs';

const started = Date.now();
let passed = 0;
let failed = 0;
const count = (name, ok, [good, bad] = ok ? [1, 0] : [0, 1]) => {
  passed += good;
  failed += bad || (ok ? 0 : 1);
  console.log(`${ok ? 'ok    ' : 'FAILED'} ${name} (${Math.round((Date.now() - started) / 1000)} s)`);
};

installPackages();
findChromium();
const check = await run('node', ['scripts/check.mjs'], { quiet: true });
console.log(check.output.trim());
count('check', check.ok);

const [jest, web, android] = await Promise.all([
  run(bin('jest'), ['--silent', '--maxWorkers=4'], { quiet: true }),
  build('web'),
  build('android'),
]);
if (!jest.ok) console.log(jest.output);
const tests = /^Tests:.*?(?:(\d+) failed, )?(?:\d+ skipped, )?(\d+) passed/m.exec(jest.output);
count('tests', jest.ok && tests !== null, tests ? [Number(tests[2]), Number(tests[1] ?? 0)] : undefined);
for (const [name, { ok, output }] of [
  ['web bundle', web],
  ['Android bundle', android],
]) {
  if (!ok) console.log(output);
  count(name, ok);
}

if (web.ok) {
  const port = await freePort(8500);
  const server = spawn(bin('tsx'), ['demo/serve.ts', '--quiet', '--port', String(port), '--pages', web.dir], {
    stdio: 'inherit',
  });
  const base = `http://localhost:${port}`;
  for (
    let i = 0;
    i < 100 &&
    !(await fetch(`${base}/api/healthz`).then(
      (r) => r.ok,
      () => false,
    ));
    i++
  ) {
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  const browser = await run(bin('tsx'), ['e2e/run.mts'], { quiet: true, env: { BASE: base } });
  server.kill();
  console.log(browser.output.trim());
  const counted = /browser: (\d+) passed, (\d+) failed/.exec(browser.output);
  count(
    `browser, pictures of ${readdirSync(join(out, 'tour')).length} screens in out/tour`,
    browser.ok,
    counted ? counted.slice(1).map(Number) : undefined,
  );
}

console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed > 0 ? 1 : 0;

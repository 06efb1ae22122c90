// npm test: everything that can be checked, the fast things first. The last line counts what was run.
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { bin, build, findChromium, findLabelReaders, installPackages, out, run } from './tools.mjs';

const started = Date.now();
let [passed, failed] = [0, 0];
function report(name, { ok, output }, counts) {
  const [good, bad] = counts || (ok ? [1, 0] : [0, 1]);
  passed += good;
  failed += bad || (ok ? 0 : 1);
  if (!ok || output.includes('UNSTEADY')) console.log(output.trim());
  console.log(`${ok ? 'ok    ' : 'FAILED'} ${name} (${Math.round((Date.now() - started) / 1000)} s)`);
}

/** Runs a program that opens screens and counts them. */
async function visit(name, program) {
  const result = await run(process.execPath, ['scripts/run.mjs', program]);
  const [, ...counts] = /^(\d+) passed, (\d+) failed$/m.exec(result.output) ?? [];
  report(name, result, counts.length ? counts.map(Number) : undefined);
}

await installPackages();
findChromium();
findLabelReaders();
report('types, lint and format, texts', await run(process.execPath, ['scripts/check.mjs']));

const json = join(out, 'jest.json');
rmSync(json, { force: true });
const jest = run(bin('jest'), ['--silent', '--maxWorkers=4', '--json', `--outputFile=${json}`]).then((result) => {
  const found = existsSync(json) && JSON.parse(readFileSync(json, 'utf8'));
  report('unit tests', result, found && [found.numPassedTests, found.numFailedTests + found.numRuntimeErrorTestSuites]);
});
const android = build('android').then(async (result) => {
  report('Android bundle', result);
  if (result.ok) await visit('all screens of the Android app', 'e2e/android/run.mts');
});
const web = await build('web');
report('web bundle', web);
await Promise.all([jest, android]);

if (web.ok) await visit('all screens and the main roads in a browser', 'e2e/run.mts');

console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed > 0 ? 1 : 0;

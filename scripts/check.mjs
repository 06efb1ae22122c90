// npm run check: types, lint and format, texts. Side by side, in seconds.
import { bin, installPackages, run } from './tools.mjs';

await installPackages();
await run(bin('expo'), ['customize', 'tsconfig.json']); // writes the types of the routes

const CHECKS = {
  types: [bin('tsc'), ['--noEmit', '--pretty', 'false']],
  'lint and format': [bin('biome'), ['check', '--error-on-warnings', '--max-diagnostics=30']],
  texts: [process.execPath, ['scripts/texts.mjs']],
};
const results = await Promise.all(Object.values(CHECKS).map(([command, args]) => run(command, args)));
Object.keys(CHECKS).forEach((name, i) => {
  const { ok, output } = results[i];
  console.log(`${ok ? 'ok    ' : 'FAILED'} ${name}`);
  if (!ok) console.log(output.replace(/^(.{300}).+$/gm, '$1…')); // a wrong key of a text lists thousands of right ones
  if (!ok && name === 'lint and format') console.log('"npm run fix" puts format and imports in order.');
});
process.exitCode = results.every((r) => r.ok) ? 0 : 1;

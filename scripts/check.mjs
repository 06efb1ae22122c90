// npm run check: types, lint and format, texts. Side by side, in seconds.
import { bin, installPackages, run } from './tools.mjs';

installPackages();
await run(bin('expo'), ['customize', 'tsconfig.json'], { quiet: true }); // writes the types of the routes
const results = await Promise.all([
  run(bin('tsc'), ['--noEmit'], { quiet: true }),
  run(bin('biome'), ['check', '.', '--error-on-warnings', '--max-diagnostics=30'], { quiet: true }),
  run('node', ['scripts/texts.mjs'], { quiet: true }),
]);
['types', 'lint and format', 'texts'].forEach((name, i) => {
  const { ok, output } = results[i];
  console.log(`${ok ? 'ok    ' : 'FAILED'} ${name}`);
  if (!ok) console.log(output);
});
process.exitCode = results.every((r) => r.ok) ? 0 : 1;

// npm start: the app and the demo company on one address. npm run dev: the same, with reload on save.
//   PORT=9000 npm start   on this port, else on the first free one from 8080 on
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { setTimeout as delay } from 'node:timers/promises';
import { bin, build, demo, freePort, installPackages, out, portIsFree, start, stop } from './tools.mjs';

const [mode, ...options] = process.argv.slice(2);
const { PORT } = process.env;
if (PORT && !(await portIsFree(Number(PORT)))) stop(`Port ${PORT} is taken: set PORT to another one, or leave it out.`);
await installPackages();

/** Metro behind the demo company's address. */
async function developmentPages(port) {
  const metro = await freePort(port + 1);
  const server = start(bin('expo'), ['start', '--web', '--port', String(metro)], {
    stdio: ['ignore', 'pipe', 'inherit'],
    env: {
      ...process.env,
      BROWSER: 'none',
      CI: '',
      EXPO_NO_DEPENDENCY_VALIDATION: '1',
      SCREENS: 'apart',
      NODE_OPTIONS: `${process.env.NODE_OPTIONS ?? ''} --max-old-space-size=12000`, // it remembers every screen it has built
    },
  });
  createInterface(server.stdout).on('line', (line) => {
    if (!line.includes(`localhost:${metro}`)) console.log(line); // not the address to open
  });
  server.on('exit', (code) => process.exit(code ?? 1));
  while (!(await fetch(`http://127.0.0.1:${metro}/status`).catch(() => null))) await delay(100);
  writeFileSync(join(out, 'dev.json'), JSON.stringify({ base: `http://localhost:${port}`, pid: process.pid }));
  return ['--pages-from', `http://127.0.0.1:${metro}`];
}

async function builtPages() {
  const { ok, output, dir } = await build('web');
  return ok ? ['--pages', dir] : stop(output);
}

const port = Number(PORT) || (await freePort(8080));
const pages = mode === 'dev' ? await developmentPages(port) : await builtPages();
demo(['--port', String(port), ...pages, ...options]).on('exit', (code) => process.exit(code ?? 1));

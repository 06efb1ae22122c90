// npm start: the app and the demo company on one address. npm run dev: the same, with reload on save.
import { spawn } from 'node:child_process';
import { bin, build, freePort, installPackages, keepTogether, portIsFree, stop } from './tools.mjs';

const dev = process.argv.includes('--dev');
const wanted = Number(process.env.PORT ?? 8080);
if (process.env.PORT && !(await portIsFree(wanted))) stop(`Port ${wanted} is taken: set PORT to another one.`);
installPackages();

const port = await freePort(wanted);
const children = [];
let pages;
if (dev) {
  const metro = await freePort(port + 1);
  children.push(
    spawn(bin('expo'), ['start', '--web', '--port', String(metro)], {
      stdio: ['ignore', 'inherit', 'inherit'],
      env: { ...process.env, BROWSER: 'none', CI: '' },
    }),
  );
  pages = ['--pages-from', `http://127.0.0.1:${metro}`];
} else {
  console.log('Building the app…');
  const { ok, output, dir } = await build('web');
  if (!ok) stop(output);
  pages = ['--pages', dir];
}
children.push(spawn(bin('tsx'), ['demo/serve.ts', '--port', String(port), ...pages], { stdio: 'inherit' }));
keepTogether(children);

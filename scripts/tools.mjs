// What the commands of the project share. It runs before anything is installed, so it uses Node alone.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const project = join(dirname(fileURLToPath(import.meta.url)), '..');
export const out = join(project, 'out');
process.chdir(project);
mkdirSync(out, { recursive: true });

export function stop(message) {
  console.error(message);
  process.exit(1);
}

if (Number(process.versions.node.split('.')[0]) < 20)
  stop(`Node ${process.versions.node} is too old: install Node 20 or newer.`);

const hash = (...parts) => createHash('sha1').update(parts.join('\n')).digest('hex');

/** Installs the packages when the lock file has changed since the last time. */
export function installPackages() {
  const mark = join(project, 'node_modules/.installed');
  const wanted = hash(readFileSync('package-lock.json', 'utf8'));
  if (existsSync(mark) && readFileSync(mark, 'utf8') === wanted) return;
  console.log('Installing packages…');
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], { stdio: 'inherit' });
  if (status !== 0)
    stop('The packages could not be installed: check the connection to the package registry and try again.');
  writeFileSync(mark, wanted);
}

const onPath = (names) => names.find((name) => spawnSync('which', [name]).status === 0);

/** The browser of the tests: CHROMIUM, or one on the path, or Debian's, installed where that is allowed. */
export function findChromium() {
  const names = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome'];
  const found = process.env.CHROMIUM ?? onPath(names);
  if (found) return found.startsWith('/') ? found : spawnSync('which', [found], { encoding: 'utf8' }).stdout.trim();
  if (process.getuid?.() === 0 && onPath(['apt-get'])) {
    console.log('Installing Chromium…');
    spawnSync('apt-get', ['update', '-qq'], { stdio: 'ignore' });
    spawnSync('apt-get', ['install', '-y', '-qq', 'chromium'], { stdio: 'ignore' });
    if (onPath(['chromium'])) return findChromium();
  }
  return stop('No Chromium was found: install one, or set CHROMIUM to its full path.');
}

/** Runs a command to its end; `quiet` keeps its output and gives it back. */
export function run(command, args, { quiet = false, env = {} } = {}) {
  return new Promise((resolve) => {
    const child = spawn(command, args, {
      stdio: quiet ? ['ignore', 'pipe', 'pipe'] : 'inherit',
      env: { ...process.env, ...env },
    });
    let output = '';
    child.stdout?.on('data', (data) => (output += data));
    child.stderr?.on('data', (data) => (output += data));
    child.on('close', (code) => resolve({ ok: code === 0, output }));
  });
}

export const bin = (name) => join(project, 'node_modules/.bin', name);

export function portIsFree(port) {
  return new Promise((resolve) => {
    const server = createServer();
    server.once('error', () => resolve(false));
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(true)));
  });
}

export async function freePort(from) {
  for (let port = from; ; port++) if (await portIsFree(port)) return port;
}

function newest(path) {
  if (!existsSync(path)) return 0;
  const { mtimeMs } = statSync(path);
  if (!statSync(path).isDirectory()) return mtimeMs;
  return Math.max(mtimeMs, ...readdirSync(path).map((name) => newest(join(path, name))));
}

/** Builds the app for a platform into out/<platform>, unless nothing has changed since the last build. */
export async function build(platform) {
  const dir = join(out, platform);
  const mark = join(dir, 'built');
  const changed = Math.max(...['src', 'assets', 'app.config.ts', 'metro.config.js', 'package-lock.json'].map(newest));
  if (existsSync(mark) && statSync(mark).mtimeMs > changed) return { ok: true, output: '', dir };
  rmSync(dir, { recursive: true, force: true });
  const result = await run(bin('expo'), ['export', '-p', platform, '--output-dir', dir], {
    quiet: true,
    env: { CI: '1' },
  });
  if (result.ok) writeFileSync(mark, '');
  return { ...result, dir };
}

/** Ends the children together with this process, however it ends. */
export function keepTogether(children) {
  const end = () => {
    for (const child of children) child.kill();
    process.exit();
  };
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, end);
  for (const child of children) child.on('exit', end);
}

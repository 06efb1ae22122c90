// What the project's commands share. It runs before anything is installed, so it uses Node alone.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { dirname, join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';

export const project = join(dirname(fileURLToPath(import.meta.url)), '..');
export const out = join(project, 'out');
process.chdir(project);
mkdirSync(out, { recursive: true });

/** @returns {never} */
export function stop(message) {
  console.error(message);
  process.exit(1);
}

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 20))
  stop(`Node ${process.versions.node} is too old: install Node 20.20 or newer.`);

// ---------------------------------------------------------------- other programs

const children = new Set();
process.on('exit', () => {
  for (const child of children) child.kill();
});
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(1));

/** Starts a program that ends with this one, however this one ends. */
export function start(command, args, options = {}) {
  const child = spawn(command, args, { stdio: ['ignore', 'inherit', 'inherit'], ...options });
  children.add(child);
  child.on('exit', () => children.delete(child));
  return child;
}

/** Runs a program to its end and gives back what it said. */
export function run(command, args, env = {}) {
  return new Promise((resolve) => {
    const child = start(command, args, { stdio: ['ignore', 'pipe', 'pipe'], env: { ...process.env, ...env } });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (data) => (output += data));
    child.on('error', (error) => resolve({ ok: false, output: String(error) }));
    child.on('close', (code) => resolve({ ok: code === 0, output }));
  });
}

export const bin = (name) => join(project, 'node_modules/.bin', name);

export function isRunning(pid) {
  try {
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}

/** Does a work that only one command at a time may do in this folder. */
export async function alone(name, work) {
  const lock = join(out, `${name}.lock`);
  for (;;) {
    try {
      writeFileSync(lock, String(process.pid), { flag: 'wx' });
      break;
    } catch {
      const owner = existsSync(lock) && Number(readFileSync(lock, 'utf8'));
      if (owner && !isRunning(owner)) rmSync(lock, { force: true });
      else await delay(100);
    }
  }
  try {
    return await work();
  } finally {
    rmSync(lock, { force: true });
  }
}

// ---------------------------------------------------------------- what is installed

const hash = (text) => createHash('sha1').update(text).digest('hex');

/** Installs the packages when the lock file has changed since the last time. */
export const installPackages = () =>
  alone('packages', async () => {
    const mark = join(project, 'node_modules/.installed');
    const wanted = hash(readFileSync('package-lock.json', 'utf8'));
    if (existsSync(mark) && readFileSync(mark, 'utf8') === wanted) return;
    console.log('Installing packages…');
    const how = existsSync('node_modules') ? 'install' : 'ci'; // "ci" would start from nothing
    const { ok, output } = await run('npm', [how, '--no-audit', '--no-fund', '--loglevel=error']);
    if (/ENOTFOUND|EAI_AGAIN|ECONNREFUSED|ECONNRESET|ETIMEDOUT/.test(output) && !ok)
      stop('The packages could not be fetched: connect this computer to the internet and try again.');
    if (!ok) stop(`${output}\nThe packages could not be installed: see above.`);
    writeFileSync(mark, hash(readFileSync('package-lock.json', 'utf8')));
  });

const which = (name) => spawnSync('which', [name], { encoding: 'utf8' }).stdout.trim();

/** Installs Debian packages where that is allowed. */
function installDebian(...names) {
  if (process.getuid?.() !== 0 || !which('apt-get')) return;
  console.log(`Installing ${names.join(', ')}…`);
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  spawnSync('apt-get', ['update', '-qq'], { stdio: 'ignore' });
  spawnSync('apt-get', ['install', '-y', '-qq', ...names], { stdio: 'ignore', env });
}

/** The full path of the tests' browser: CHROMIUM, or one on the path, or Debian's, installed where that is allowed. */
export function findChromium() {
  const { CHROMIUM } = process.env;
  const names = CHROMIUM ? [CHROMIUM] : ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome'];
  const find = () => names.map(which).find(Boolean);
  const found = find();
  if (found) return found;
  if (!CHROMIUM) installDebian('chromium');
  return (
    find() ?? stop('No Chromium was found: install it, or set CHROMIUM to the full path of a browser of that kind.')
  );
}

/** The programs that read the labels we print. Without them their tests are left out. */
export function findLabelReaders() {
  if (!['qpdf', 'pdftoppm', 'zbarimg'].every(which)) installDebian('qpdf', 'poppler-utils', 'zbar-tools');
}

// ---------------------------------------------------------------- the app and its server

export function portIsFree(port) {
  return new Promise((resolve) => {
    const server = createServer();
    server.once('error', () => resolve(false));
    server.listen(port, () => server.close(() => resolve(true)));
  });
}

export async function freePort(from) {
  for (let port = from; ; port++) if (await portIsFree(port)) return port;
}

const SOURCES = ['src', 'assets', 'public', 'app.config.ts', 'babel.config.js', 'metro.config.js', 'package-lock.json'];

/** Every file that the app is built from, with its time. */
function sources() {
  const files = SOURCES.flatMap((name) =>
    statSync(name).isDirectory() ? readdirSync(name, { recursive: true }).map((file) => join(name, file)) : name,
  );
  return files
    .filter((file) => !/\.(test|bench)\.tsx?$|\.lock$|\.new$/.test(file))
    .map((file) => [file, statSync(file, { throwIfNoEntry: false })])
    .filter(([, stat]) => stat?.isFile())
    .map(([file, stat]) => `${file} ${stat.mtimeMs}`)
    .join('\n');
}

/**
 * The Android app is built as it goes to Android's own tools, which then compile it for the phone's script engine. That is
 * tried here: the engine knows less of the language than Node.
 */
const AS_SCRIPT = ['--no-minify', '--no-bytecode'];
function compile(dir) {
  const bundles = join(dir, '_expo/static/js/android');
  const compiler = `hermes-compiler/hermesc/${{ darwin: 'osx-bin', win32: 'win64-bin' }[process.platform] ?? 'linux64-bin'}`;
  return run(join('node_modules', compiler, 'hermesc'), [
    ...['-emit-binary', '-O0', '-w', '-out', join(out, 'android.hbc')],
    join(bundles, readdirSync(bundles)[0]),
  ]);
}

/** Builds the app for a platform into out/<platform>, unless nothing has changed since the last build. */
export const build = (platform) =>
  alone(platform, async () => {
    const dir = join(out, platform);
    const mark = join(dir, 'built');
    const wanted = hash(sources());
    if (existsSync(mark) && readFileSync(mark, 'utf8') === wanted) return { ok: true, output: '', dir };
    console.log(platform === 'web' ? 'Building the app…' : 'Building the Android app…');
    const fresh = `${dir}.new`;
    rmSync(fresh, { recursive: true, force: true });
    const options = platform === 'android' ? AS_SCRIPT : [];
    let result = await run(bin('expo'), ['export', '-p', platform, '--output-dir', fresh, ...options], { CI: '1' });
    if (result.ok && platform === 'android') result = await compile(fresh);
    if (result.ok) {
      writeFileSync(join(fresh, 'built'), wanted);
      rmSync(dir, { recursive: true, force: true });
      renameSync(fresh, dir);
    }
    return { ...result, dir };
  });

/** The demo company's server. */
export const demo = (args, options) => start(process.execPath, ['--import', 'tsx', 'demo/serve.ts', ...args], options);

/** Serves a built app with the demo company while this program runs, and gives the address. */
export function serve(pages) {
  const server = demo(['--quiet', '--port', '0', '--pages', pages], { stdio: ['ignore', 'pipe', 'inherit'] });
  return new Promise((resolve, reject) => {
    server.stdout.once('data', (data) => resolve(String(data).trim()));
    server.once('exit', () => reject(new Error('The demo company did not start.')));
  });
}

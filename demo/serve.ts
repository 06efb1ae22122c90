import { watch } from 'node:fs';
import { readFile } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { connect } from 'node:net';
import { extname, join, normalize } from 'node:path';
import type { Duplex } from 'node:stream';
import { parseArgs } from 'node:util';
import { type HttpBindings, serve } from '@hono/node-server';
import { createCompany } from './createCompany';
import { OPERATORS } from './manufacturing/terminal';
import { CODE, COMPANY, PASSWORD, PEOPLE, PORTAL_PEOPLE } from './people';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '8080' },
    pages: { type: 'string' }, // a folder with the built app
    'pages-from': { type: 'string' }, // the address of a development server
    quiet: { type: 'boolean' }, // says the address alone
    idle: { type: 'string' }, // ends when nobody has asked for anything for so many minutes
  },
});

// SQLite in the browser needs memory that its worker shares with the page.
const ISOLATED = { 'Cross-Origin-Opener-Policy': 'same-origin', 'Cross-Origin-Embedder-Policy': 'credentialless' };
const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.wasm': 'application/wasm',
  '.ttf': 'font/ttf',
  '.png': 'image/png',
  '.ico': 'image/x-icon',
  '.wav': 'audio/wav',
};

async function builtPage(dir: string, path: string): Promise<Response> {
  const file = join(dir, normalize(decodeURIComponent(path)));
  const data = extname(file) ? await readFile(file).catch(() => null) : null;
  if (!data && extname(file)) return new Response('Not found', { status: 404 });
  const lasting = path.startsWith('/_expo/') || path.startsWith('/assets/');
  return new Response(data ?? (await readFile(join(dir, 'index.html'))), {
    headers: {
      'Content-Type': TYPES[data ? extname(file) : '.html'] ?? 'application/octet-stream',
      'Cache-Control': lasting ? 'max-age=31536000, immutable' : 'no-cache',
      ...ISOLATED,
    },
  });
}

/** Each screen in a bundle of its own, so that a broken one hides no other: Expo forgets to ask for it on the web. */
const LAZY_SCREENS = '&lazy=true&transform.asyncRoutes=true';

async function developmentPage(from: string, request: Request): Promise<Response> {
  const { pathname, search } = new URL(request.url);
  const headers = new Headers(request.headers);
  headers.delete('host');
  headers.delete('accept-encoding');
  const answer = await fetch(from + pathname + search, {
    method: request.method,
    headers,
    body: request.body,
    duplex: 'half',
  } as RequestInit);
  const sent = new Headers(answer.headers);
  for (const name of ['content-encoding', 'content-length', 'transfer-encoding']) sent.delete(name);
  for (const [name, value] of Object.entries(ISOLATED)) sent.set(name, value);
  const isPage = sent.get('content-type')?.startsWith('text/html');
  const body = isPage ? (await answer.text()).replace('&lazy=true', LAZY_SCREENS) : answer.body;
  return new Response(body, { status: answer.status, headers: sent });
}

/** One company for everybody, or one of its own for a test that names itself in a cookie. PRODUCTS=50000 is a large one. */
const companies = new Map<string, ReturnType<typeof createCompany>>();
let create = createCompany;
function companyOf(request: Request) {
  const name = /company=([\w-]+)/.exec(request.headers.get('Cookie') ?? '')?.[1] ?? '';
  const known = companies.get(name) ?? create({ products: Number(process.env.PRODUCTS ?? 3000) });
  companies.delete(name);
  companies.set(name, known); // the one last asked stands last
  if (companies.size > 24) companies.delete([...companies.keys()].find(Boolean)!); // its test is long over
  return known;
}

/** Goes on with the company as it is written now; while that can't be loaded, with the last one. */
function reload() {
  for (const file of Object.keys(require.cache)) if (file.startsWith(__dirname)) delete require.cache[file];
  try {
    create = require('./createCompany').createCompany;
    companies.clear();
  } catch (e) {
    console.error('The demo company stays as it was:', e);
  }
}
if (values['pages-from']) {
  let saved: NodeJS.Timeout | undefined;
  watch(__dirname, { recursive: true }, () => {
    clearTimeout(saved);
    saved = setTimeout(reload, 200);
  });
}

let lastAsked = Date.now();
if (values.idle) {
  const longest = Number(values.idle) * 60_000;
  setInterval(() => Date.now() - lastAsked > longest && process.exit(), 10_000);
}

async function answer(request: Request, { incoming }: HttpBindings): Promise<Response> {
  lastAsked = Date.now();
  const { pathname } = new URL(request.url);
  if (pathname.startsWith('/api/')) {
    return companyOf(request)
      .fetch(request)
      .catch((e) => {
        if (e.name !== 'Lost') throw e;
        incoming.destroy();
        return new Response(null);
      });
  }
  if (values['pages-from']) return developmentPage(values['pages-from'], request);
  return values.pages ? builtPage(values.pages, pathname) : new Response('Only /api is served here', { status: 404 });
}

const server = serve({ fetch: answer as never, port: Number(values.port) }, ({ port }) => {
  if (values.quiet) return console.log(`http://localhost:${port}`);
  const width = Math.max(...PEOPLE.map((p) => p.email.length));
  const list = PEOPLE.map(({ email, phone, role, company, mfa }) =>
    [`  ${email.padEnd(width)}  ${phone}  ${role}`, company !== COMPANY && company, mfa && 'two-step login']
      .filter(Boolean)
      .join(', '),
  );
  const customers = PORTAL_PEOPLE.map((p) => `  ${p.phone.padEnd(width)}  ${p.portal_role}`);
  console.log(`
Tarquen ERP with its demo company: http://localhost:${port}

Sign in with the password "${PASSWORD}", or by phone with the code ${CODE}:
${list.join('\n')}
As a customer:
${customers.join('\n')}
At the shop floor's terminal, once somebody is signed in on it, operators have a PIN:
${OPERATORS.map(([name, pin]) => `  ${pin}  ${name}`).join('\n')}
`);
});

// The development server tells open pages over a socket that something has changed.
server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
  const from = values['pages-from'];
  if (!from) return socket.destroy();
  const { hostname, port } = new URL(from);
  const metro = connect(Number(port), hostname, () => {
    const headers = Object.entries(request.headers).map(
      ([name, value]) => `${name}: ${name === 'host' ? `${hostname}:${port}` : name === 'origin' ? from : value}`,
    );
    metro.write(`${request.method} ${request.url} HTTP/1.1\r\n${headers.join('\r\n')}\r\n\r\n`);
    metro.write(head);
    metro.pipe(socket).pipe(metro);
  });
  metro.on('error', () => socket.destroy());
  socket.on('error', () => metro.destroy());
});

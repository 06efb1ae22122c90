import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setImmediate as turn } from 'node:timers/promises';
import { createContext, runInContext } from 'node:vm';
import Sqlite from 'better-sqlite3';
import type { Company } from '../../demo/company';
import takeAway from '../../scripts/lacking.js';
import { project } from '../../scripts/tools.mjs';
import { signIn } from '../phone';

/** What `native.js` gives back. Its clock stands still until it is told to step on. */
type Native = {
  now(): number;
  step(until: number): boolean;
  open(address: string): void;
  close(): void;
  texts(): { text: string; inside: boolean }[];
  router: { getRouteInfo(): { pathname: string } };
};

export type Visit = { path: string; texts: string[]; faults: string[] };

const BASE = 'http://company.example/api';
const STUBS = join(project, 'e2e/android/native.js');
const QUIET = 500; // of the phone's milliseconds in which nothing may be due any more
const LONGEST = 20_000;

/** The Android app as if this person had signed in before, with the company in the same process. */
export async function startAndroid(dir: string, company: Company, as: string) {
  let faults: string[] = [];
  const fault = (text: string) => void faults.push(text.split('\n').slice(0, 4).join('\n'));
  const post = async (path: string, data: object) => {
    const headers = { 'Content-Type': 'application/json' };
    const body = JSON.stringify(data);
    return (await company.fetch(new Request(BASE + path, { method: 'POST', headers, body }))).json();
  };

  let asked = 0;
  const host = {
    fault,
    kept: { tarquen_lang: 'az', kesta_server_base_url: BASE, ...(await signIn(post, as)) },
    openDatabase: () => new Sqlite(':memory:'),
    async fetch(url: string, method: string, headers: [string, string][], body: Uint8Array<ArrayBuffer> | null) {
      asked++;
      try {
        const answer = await company.fetch(new Request(url, { method, headers, body }));
        const text = await answer.text();
        if (answer.status >= 500 || text.includes('is not served')) fault(`${method} ${url} answers ${text}`);
        return { status: answer.status, statusText: answer.statusText, headers: [...answer.headers], text };
      } finally {
        asked--;
      }
    },
  };
  process.on('unhandledRejection', (e) => fault(`unhandled: ${(e as Error)?.stack ?? e}`));

  const context = createContext({ host, TextEncoder, btoa, atob });
  runInContext(`(${takeAway})()`, context);
  const phone: Native = runInContext(readFileSync(STUBS, 'utf8'), context, { filename: STUBS });
  const bundles = join(dir, '_expo/static/js/android');
  const [bundle] = readdirSync(bundles);
  runInContext(readFileSync(join(bundles, bundle), 'utf8'), context, { filename: bundle });

  /** Lets the app work until it waits for nothing but the user. */
  async function rest() {
    const latest = phone.now() + LONGEST;
    let until = phone.now() + QUIET;
    for (;;) {
      await turn();
      if (asked > 0) until = phone.now() + QUIET;
      else if (!phone.step(until)) return;
      if (phone.now() > latest) return fault('it never comes to rest');
    }
  }

  /** Starts the app anew with a link to this address. */
  return async function visit(address: string): Promise<Visit> {
    faults = [];
    phone.open(address);
    await rest();
    const texts = phone.texts();
    for (const { text, inside } of texts) if (!inside) fault(`"${text}" stands outside a Text`);
    const { pathname } = phone.router.getRouteInfo();
    phone.close();
    await rest();
    return { path: pathname, texts: texts.map(({ text }) => text), faults };
  };
}

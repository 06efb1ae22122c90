import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCompany } from '../demo/createCompany';
import { project } from '../scripts/tools.mjs';
import { ADDRESSES, LEADS_TO, PEOPLE_OF } from './examples';

const { tables } = createCompany();

/** The routes that the files in src/app stand for. */
export function routes(dir = join(project, 'src/app'), at = ''): string[] {
  return readdirSync(dir, { withFileTypes: true }).flatMap((entry) => {
    const name = entry.name.replace(/\.tsx$/, '');
    if (entry.isDirectory()) return routes(join(dir, name), name.startsWith('(') ? at : `${at}/${name}`);
    if (/^[_+]/.test(name)) return [];
    return [name === 'index' ? at || '/' : `${at}/${name}`];
  });
}

/** A route with a record of the demo company in place of its brackets. */
export function addressOf(route: string): string {
  if (ADDRESSES[route]) return ADDRESSES[route](tables);
  return route.replace(/([\w-]+)\/\[\w+\]/g, (_, folder: string) => {
    const table = folder.replace(/-(\w)/g, (_, letter) => letter.toUpperCase());
    const record = tables[table]?.[0];
    if (!record) throw new Error(`the demo company has no "${table}": give ${route} an address in e2e/examples.ts`);
    return `${folder}/${record.id}`;
  });
}

const texts = join(project, 'src/i18n/az');
const sections = readdirSync(texts, { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith('.json'));
const names = sections.map((file) => file.replace('.json', '').replace('/', '\\.'));
const KEY = new RegExp(`(?<![\\w.@/-])(?:${names.join('|')})\\.[a-z]\\w*(?:\\.\\w+)*`, 'g');
const FILE = /\.(?:pdf|xlsx|csv|jpg|png|xml|txt)$/;
const permissions = new Set(Object.keys(JSON.parse(readFileSync(join(texts, 'rbac.json'), 'utf8')).perm));

/** Who looks at a route. */
export const personAt = (route: string) =>
  PEOPLE_OF.find(([prefix]) => `${route}/`.startsWith(`${prefix}/`))?.[1] ?? 'owner';

/** The path that an address of a route ends at. */
export const pathOf = (route: string, address: string) => (LEADS_TO[route] ?? address).split('?')[0];

/** What no user should ever read. */
export function broken(text: string): string[] {
  const keys = (text.match(KEY) ?? []).filter((word) => !permissions.has(word) && !FILE.test(word));
  return [...keys, ...(text.match(/\b(?:undefined|NaN|Invalid Date)\b|\[object \w+\]|{{\w*/g) ?? [])];
}

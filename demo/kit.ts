import { createHash } from 'node:crypto';
import type { Context, Hono } from 'hono';
import type { Person } from './people';

/** A record as the server keeps and sends it. */
export type Row = { id: string } & Record<string, any>;
export type Env = { Variables: { person?: Person } };
export type App = Hono<Env>;
export type Ctx = Context<Env>;

// ---------------------------------------------------------------- refusals

export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly detail: unknown,
  ) {
    super(`refused with ${status}`);
  }
}

export function refuse(status: number, code: string, message?: string, extra: object = {}): never {
  throw new Refusal(status, { code, ...(message && { message }), ...extra });
}

export const notFound = (): never => {
  throw new Refusal(404, 'Tapılmadı');
};

/** The signed-in member of staff, who must hold one of the permissions. */
export function need(c: Ctx, ...perms: string[]): Person {
  const person = c.get('person');
  if (!person) throw new Refusal(401, { code: 'not_signed_in' });
  if (perms.length > 0 && !may(person, ...perms)) refuse(403, 'forbidden', 'Bu əməliyyata icazəniz yoxdur.');
  return person;
}

export const may = (person: Person, ...perms: string[]) =>
  person.perms.includes('*') || perms.some((perm) => person.perms.includes(perm));

// ---------------------------------------------------------------- ids, days, amounts

/** A lower-case UUID made from a name: the same one at every start. */
export function uuid(name: string): string {
  const hex = createHash('sha1').update(name).digest('hex');
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-a${hex.slice(17, 20)}-${hex.slice(20, 32)}`;
}

const BAKU = 4 * 3_600_000;
/** The day in Baku, `n` days from today. */
export const day = (n = 0) => new Date(Date.now() + BAKU + n * 86_400_000).toISOString().slice(0, 10);
/** An instant, `n` days from today at a time on the Baku clock. */
export const at = (n: number, time = '12:00') => new Date(`${day(n)}T${time}:00+04:00`).toISOString();
export const now = () => new Date().toISOString();

/** An amount as decimal text, as many answers carry it. */
export const dec = (n: number, digits = 2) => n.toFixed(digits);
export const round2 = (n: number) => Math.round(n * 100) / 100;

/** Numbers that look random and are the same at every start. */
export function dice(seed: number) {
  let state = seed;
  return (below: number) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff;
    return (state >> 8) % below;
  };
}

// ---------------------------------------------------------------- lists and resources

const LETTERS: Record<string, string> = { ə: 'e', ı: 'i', ö: 'o', ü: 'u', ğ: 'g', ş: 's', ç: 'c' };
export const fold = (text: unknown) =>
  String(text ?? '')
    .toLocaleLowerCase('az')
    .replace(/[əıöüğşç]/g, (letter) => LETTERS[letter]);

export function search<R extends Row>(rows: readonly R[], q: string | undefined, fields: readonly string[]): R[] {
  const words = fold(q).split(/\s+/).filter(Boolean);
  if (words.length === 0) return [...rows];
  return rows.filter((row) => {
    const text = fields.map((field) => fold(row[field])).join(' ');
    return words.every((word) => text.includes(word));
  });
}

export function page<R>(c: Ctx, rows: readonly R[], more: object = {}) {
  const limit = Math.min(Number(c.req.query('limit') ?? 50), 2000);
  const offset = Number(c.req.query('offset') ?? 0);
  const items = rows.slice(offset, offset + limit);
  return c.json({ items, total: rows.length, has_more: offset + items.length < rows.length, ...more });
}

export const find = <R extends Row>(rows: readonly R[], id: string | undefined): R =>
  rows.find((row) => row.id === id) ?? notFound();

export const body = async (c: Ctx): Promise<Record<string, any>> => (await c.req.json().catch(() => ({}))) ?? {};

type Rules = {
  /** The fields that `q` searches. */
  search?: string[];
  /** Query parameters that must equal the field of the same name. */
  filters?: string[];
  read?: string[];
  write?: string[];
  /** A bare list in place of pages. */
  bare?: boolean;
  /** What a record looks like in an answer. */
  show?: (row: Row, c: Ctx) => unknown;
  /** Checks and completes the fields of a new or a changed record. */
  check?: (fields: Record<string, any>, old: Row | null, c: Ctx) => Record<string, any>;
};

/** List, record, create, change and delete of one resource. Routes of fixed names under the path come first. */
export function resource(app: App, path: string, rows: Row[], rules: Rules = {}) {
  const {
    search: fields = ['name'],
    filters = [],
    read = [],
    write = [],
    bare,
    show = (row) => row,
    check = (f) => f,
  } = rules;
  app.get(path, (c) => {
    need(c, ...read, ...(read.length ? write : []));
    const wanted = filters.filter((name) => c.req.query(name));
    const found = search(rows, c.req.query('q'), fields).filter((row) =>
      wanted.every((name) => String(row[name]) === c.req.query(name)),
    );
    const shown = found.map((row) => show(row, c));
    return bare ? c.json(shown) : page(c, shown);
  });
  app.get(`${path}/:id`, (c) => {
    need(c, ...read, ...(read.length ? write : []));
    return c.json(show(find(rows, c.req.param('id')), c) as object);
  });
  app.post(path, async (c) => {
    need(c, ...write);
    const sent = await body(c);
    const row: Row = { id: crypto.randomUUID(), created_at: now(), ...check(sent, null, c) };
    rows.unshift(row);
    return c.json(show(row, c) as object, 201);
  });
  const change = async (c: Ctx) => {
    need(c, ...write);
    const row = find(rows, c.req.param('id'));
    Object.assign(row, check(await body(c), row, c));
    return c.json(show(row, c) as object);
  };
  app.put(`${path}/:id`, change);
  app.patch(`${path}/:id`, change);
  app.delete(`${path}/:id`, (c) => {
    need(c, ...write);
    rows.splice(rows.indexOf(find(rows, c.req.param('id'))), 1);
    return c.body(null, 204);
  });
}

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

/** Refuses with a code that a screen has a text for; `extra` is what that text needs (`items`, `balance`…). */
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

/** Refuses a document of a coming day, and one of an earlier day without the right to it. */
export function mustDate(person: Person, date: string, perm: string) {
  if (date > day()) refuse(422, 'future_date', 'Tarix gələcəkdə ola bilməz.');
  if (date < day() && !may(person, perm)) {
    refuse(403, 'backdate_forbidden', 'Keçmiş tarixlə sənəd yaratmaq icazəniz yoxdur.');
  }
}

/** Refuses what can only be done to a record in one of these states. */
export function mustBe(row: Row, ...statuses: string[]) {
  if (!statuses.includes(row.status)) refuse(409, 'wrong_status', 'Sənədin statusu buna icazə vermir.');
}

// ---------------------------------------------------------------- ids, days, amounts

/** A lower-case UUID made from a name, such as `uuid('customer 3')`: the same one at every start. */
export function uuid(name: string): string {
  const hex = createHash('sha1').update(name).digest('hex');
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-a${hex.slice(17, 20)}-${hex.slice(20, 32)}`;
}

const BAKU = 4 * 3_600_000;
/** The day in Baku, `n` days from today. */
export const day = (n = 0) => new Date(Date.now() + BAKU + n * 86_400_000).toISOString().slice(0, 10);
/** The day in Baku on which an instant lies; the empty text for nothing. */
export const dayOf = (instant: string | null | undefined) =>
  instant ? new Date(Date.parse(instant) + BAKU).toISOString().slice(0, 10) : '';
/** An instant, `n` days from today at a time on the Baku clock. */
export const at = (n: number, time = '12:00') => new Date(`${day(n)}T${time}:00+04:00`).toISOString();
export const now = () => new Date().toISOString();
/** An instant that has been: the same, but never later than now. */
export const past = (n: number, time?: string) => [at(n, time), now()].sort()[0];

/** When a document of a day was written: now for today's. */
export const timeOf = (date?: string | null) => (date && date !== day() ? `${date}T08:00:00.000Z` : now());

/** An amount as decimal text, as many answers carry it. */
export const dec = (n: number | string, digits = 2) => Number(n).toFixed(digits);
/** To the qəpik; half a one goes up, also where the number can't hold it exactly. */
export const round2 = (n: number) => Math.round(Number((n * 100).toFixed(6))) / 100;
export const sum = <R>(rows: readonly R[], of: (row: R) => unknown) =>
  rows.reduce((total, row) => total + Number(of(row)), 0);

/** The rows by what they have in common, in the order of their first ones. */
export function groups<R>(rows: readonly R[], keyOf: (row: R) => string): [key: string, rows: R[]][] {
  const found = new Map<string, R[]>();
  for (const row of rows) {
    const key = keyOf(row);
    const known = found.get(key);
    if (known) known.push(row);
    else found.set(key, [row]);
  }
  return [...found];
}

/** The next number of a kind of documents: "SF-2301" after "SF-2300". */
export const nextNo = (rows: readonly Row[], prefix: string) =>
  `${prefix}-${1 + rows.reduce((top, row) => Math.max(top, Number(String(row.doc_no).split('-')[1]) || 0), 1000)}`;

/** Numbers that look random and are the same at every start. */
export function dice(seed: number) {
  let state = seed;
  return (below: number) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff;
    return (state >> 8) % below;
  };
}

/**
 * A large table whose rows are made when somebody first asks for them, so that the company starts quickly. Read it as
 * `tables.name` inside the endpoints: taken out of `tables` before, it is made at the start after all.
 */
export function later(tables: Record<string, Row[]>, name: string, make: () => Row[]) {
  const put = (value: Row[]) =>
    Object.defineProperty(tables, name, { value, configurable: true, enumerable: true, writable: true });
  Object.defineProperty(tables, name, {
    configurable: true,
    enumerable: true,
    get: () => {
      const rows = make();
      put(rows);
      return rows;
    },
    set: put,
  });
}

// ---------------------------------------------------------------- lists

const LETTERS: Record<string, string> = { ə: 'e', ı: 'i', ö: 'o', ü: 'u', ğ: 'g', ş: 's', ç: 'c' };
export const fold = (text: unknown) =>
  String(text ?? '')
    .replace(/İ/g, 'i')
    .toLowerCase()
    .replace(/[əıöüğşç]/g, (letter) => LETTERS[letter]);

export function search<R extends Row>(rows: readonly R[], q: string | undefined, fields: readonly string[]): R[] {
  const words = fold(q).split(/\s+/).filter(Boolean);
  if (words.length === 0) return [...rows];
  return rows.filter((row) => {
    const text = fold(fields.map((field) => row[field] ?? '').join('\n'));
    return words.every((word) => text.includes(word));
  });
}

type Choice = {
  /** The fields in which `q` is searched. */
  search?: string[];
  /** Query parameters that must equal the field of the same name; "all" lets every row pass. */
  filters?: string[];
  /** The field that `date_from` and `date_to` are about. */
  date?: string;
  /** Only active rows, unless `include_inactive` is asked for. */
  activeOnly?: boolean;
};

/** The rows that the query of a list asks for. */
export function choose<R extends Row>(c: Ctx, rows: readonly R[], choice: Choice): R[] {
  const { search: fields = ['name'], filters = [], date, activeOnly } = choice;
  const { q, date_from, date_to, include_inactive, ...query } = c.req.query();
  const wanted = filters.filter((name) => query[name] && query[name] !== 'all');
  return search(rows, q, fields).filter(
    (row) =>
      wanted.every((name) => String(row[name]) === query[name]) &&
      (!activeOnly || row.active || include_inactive === 'true') &&
      (!date || !date_from || String(row[date]).slice(0, 10) >= date_from) &&
      (!date || !date_to || String(row[date]).slice(0, 10) <= date_to),
  );
}

/** The rows between `offset` and `limit`. */
export function slice<R>(c: Ctx, rows: readonly R[], usual = 50): R[] {
  const offset = Number(c.req.query('offset')) || 0;
  return rows.slice(offset, offset + Math.min(Number(c.req.query('limit')) || usual, 2000));
}

/** One page of a list. */
export function page<R>(c: Ctx, rows: readonly R[], more: object = {}, show: (row: R) => unknown = (row) => row) {
  const items = slice(c, rows).map(show);
  const has_more = (Number(c.req.query('offset')) || 0) + items.length < rows.length;
  return c.json({ items, total: rows.length, has_more, ...more });
}

export const find = <R extends Row>(rows: readonly R[], id: string | undefined): R =>
  rows.find((row) => row.id === id) ?? notFound();

export const body = async (c: Ctx): Promise<Record<string, any>> => (await c.req.json().catch(() => ({}))) ?? {};

/** Success without an answer. */
export const done = (c: Ctx) => c.body(null, 204);

// ---------------------------------------------------------------- resources

type Fields = Record<string, any>;

type Rules = Choice & {
  /** The permissions of which a reader needs one; who may write may read. */
  read?: string[];
  write?: string[];
  /** The whole list in place of pages. */
  bare?: boolean;
  /** What a page tells besides its rows: counters, totals over all that was found. */
  more?: (found: Row[], c: Ctx) => object;
  /** What a record looks like in an answer. */
  show?: (row: Row, c: Ctx) => unknown;
  /** The fields that a new record can't do without. */
  required?: string[];
  /** Checks and completes the fields of a new or a changed record. */
  check?: (fields: Fields, old: Row | null, c: Ctx) => Fields;
  /** The beginning of the numbers that new documents get. */
  number?: string;
  /** May refuse to delete a record. */
  remove?: (row: Row, c: Ctx) => void;
  /** What POST on `path/:id/name` does: gives the fields that change. */
  actions?: Record<string, (row: Row, sent: Fields, c: Ctx) => Fields>;
};

/**
 * List, record, create, change, delete and the further actions of one resource:
 *
 *   resource(app, '/inventory/write-offs', tables.writeOffs, {
 *     read: ['stock.read'], write: ['inventory.writeoff.create'],
 *     search: ['doc_no', 'note'], filters: ['status', 'location_id'], date: 'doc_date', number: 'SL',
 *     actions: { post: (row) => (mustBe(row, 'draft'), { status: 'posted', posted_at: now() }) },
 *   });
 *
 * What is special under the same path ("/inventory/write-offs/report") is written out before it, and so is what lies below
 * a record ("/suppliers/:id/notes").
 */
export function resource(app: App, path: string, rows: Row[], rules: Rules = {}) {
  const { read = [], write = [], required = [], show = (row) => row, check = (fields) => fields, number } = rules;
  const readers = read.length > 0 ? [...read, ...write] : [];
  const shown = (c: Ctx, row: Row, status: 200 | 201 = 200) => c.json(show(row, c) as object, status);
  const filled = (fields: Fields) => {
    const issues = required
      .filter((name) => String(fields[name] ?? '').trim() === '')
      .map((name) => ({ loc: ['body', name], msg: 'doldurulmalıdır' }));
    if (issues.length > 0) throw new Refusal(422, issues);
    return fields;
  };

  app.get(path, (c) => {
    need(c, ...readers);
    const found = choose(c, rows, rules);
    if (rules.bare) return c.json(found.map((row) => show(row, c)));
    return page(c, found, rules.more?.(found, c), (row) => show(row, c));
  });
  app.get(`${path}/:id`, (c) => {
    need(c, ...readers);
    return shown(c, find(rows, c.req.param('id')));
  });
  app.post(path, async (c) => {
    need(c, ...write);
    const fields = check(filled(await body(c)), null, c);
    const row = {
      id: crypto.randomUUID(),
      ...(number && { doc_no: nextNo(rows, number) }),
      created_at: now(),
      ...fields,
    };
    rows.unshift(row);
    return shown(c, row, 201);
  });
  app.on(['PUT', 'PATCH'], `${path}/:id`, async (c) => {
    need(c, ...write);
    const row = find(rows, c.req.param('id'));
    const sent = await body(c);
    filled({ ...row, ...sent });
    return shown(c, Object.assign(row, check(sent, row, c), { id: row.id, updated_at: now() }));
  });
  app.delete(`${path}/:id`, (c) => {
    need(c, ...write);
    const row = find(rows, c.req.param('id'));
    rules.remove?.(row, c);
    rows.splice(rows.indexOf(row), 1);
    return done(c);
  });
  for (const [name, act] of Object.entries(rules.actions ?? {})) {
    app.post(`${path}/:id/${name}`, async (c) => {
      need(c, ...write);
      const row = find(rows, c.req.param('id'));
      return shown(c, Object.assign(row, act(row, await body(c), c)));
    });
  }
}

import type { Amount } from '@/core/amount';
import { api, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { businessToday } from '@/ui/days';
import { joined } from '@/ui/format';

export type CountStatus = 'draft' | 'posted' | 'cancelled';

export type StockCount = {
  id: string;
  doc_no?: string | null;
  status: CountStatus;
  count_date: string;
  location_id: string;
  location_name: string | null;
  counter_name: string | null;
  zone: string | null;
  /** Where in the zone. */
  count_place: string | null;
  /** Can hold counter, zone and place: see `parseCountNote`. */
  note: string | null;
  created_at: string;
  /** Not in the list. */
  lines?: CountLine[];
};

export type CountLine = {
  product_id: string;
  product_name: string | null;
  unit: string | null;
  barcode: string | null;
  /** What the server has at the place. */
  system_qty: Amount | null;
  /** Null while it is not counted. */
  counted_qty: Amount | null;
  /** Why the two differ. */
  reason: string | null;
};
export type CountLineInput = { product_id: string; counted_qty: number | null; reason: string | null };

const PATH = '/stock-counts';
const one = (id: string) => `${PATH}/${pathId(id)}`;

export const listCounts = async (status?: CountStatus, limit = 50, signal?: AbortSignal) =>
  (await api<PageResult<StockCount>>(`${PATH}${query({ limit, offset: 0, status_filter: status })}`, { signal })).items;
export const getCount = (id: string, signal?: AbortSignal) => api<StockCount>(one(id), { signal });

const LABELS = { counterName: 'Counter', zone: 'Zone', countPlace: 'Place', note: 'Note' } as const;
export type CountNoteFields = { -readonly [name in keyof typeof LABELS]?: string };
const NAMES = Object.keys(LABELS) as (keyof CountNoteFields)[];
const BETWEEN = ' · ';

/** Reads "Counter: Leyla · Zone: A", the way in which a count without fields of its own keeps them. */
export function parseCountNote(note: string | null | undefined): CountNoteFields {
  if (!note) return {};
  const fields: CountNoteFields = {};
  for (const piece of note.split(BETWEEN)) {
    const [, label, value] = /^([^:\n]+): *([^\n]*)$/.exec(piece) ?? [];
    const name = NAMES.find((one) => LABELS[one] === label?.trim());
    if (name) fields[name] = value.trim();
  }
  return Object.keys(fields).length > 0 ? fields : { note };
}

type NewCount = Pick<StockCount, 'count_date' | 'location_id' | 'counter_name' | 'zone' | 'count_place' | 'note'>;
const create = createsRecord({
  kind: 'stock_count',
  forOne: true,
  of: (body: NewCount) => body.location_id,
  list: (_, signal) => listCounts('draft', 50, signal),
  same: (row, body) =>
    row.location_id === body.location_id &&
    row.counter_name === body.counter_name &&
    (row.zone || null) === (body.zone || null) &&
    (row.count_place || null) === (body.count_place || null),
  name: ({ doc_no, location_name }) => joined(doc_no, location_name),
  send: (body, signal) => post<StockCount>(PATH, body, { signal }),
});

/** A plain text is the note. Without a date the count is today's. */
export function createCount(location_id: string, about: string | (CountNoteFields & { countDate?: string }) = {}) {
  const { countDate, counterName, zone, countPlace, note } = typeof about === 'string' ? { note: about } : about;
  return create({
    count_date: countDate || businessToday(),
    location_id,
    counter_name: counterName ?? null,
    zone: zone ?? null,
    count_place: countPlace ?? null,
    note: note ?? null,
  });
}

/** The server keeps exactly these lines. `header` is the count as answered last: each save says again what it holds. */
export const saveCountLines = (id: string, lines: CountLineInput[], header?: StockCount, countDate?: string) =>
  put<StockCount>(one(id), {
    ...(header && {
      note: header.note ?? null,
      counter_name: header.counter_name ?? null,
      zone: header.zone ?? null,
      count_place: header.count_place ?? null,
    }),
    ...(countDate && { count_date: countDate }),
    lines,
  });

const STATES = { post: 'posted', cancel: 'cancelled' } as const;
const close = changesState({
  kind: 'stock_count_end',
  decides: true,
  of: ({ id }: { id: string; action: keyof typeof STATES }) => id,
  read: getCount,
  reached: (count, { action }) => count?.status === STATES[action],
  send: ({ id, action }, signal) => post<StockCount>(`${one(id)}/${action}`, undefined, { signal }),
  limit: 60_000, // thousands of lines are booked
});
export const postCount = async (id: string) => (await close({ id, action: 'post' })) as StockCount;
export const cancelCount = async (id: string) => (await close({ id, action: 'cancel' })) as StockCount;

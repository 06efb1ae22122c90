import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';

export type RestaurantCountLine = {
  id: string;
  product_name: string | null;
  unit: string | null;
  system_qty: Amount;
  /** Null until it is counted. */
  counted_qty: Amount | null;
  variance: Amount;
};
export type RestaurantCount = {
  id: string;
  doc_no: string | null;
  /** "draft" or "posted". */
  status: string;
  count_date: string | null;
  /** Nobody sees what the system expects until it is posted. */
  blind: boolean;
  /** Only of a count that was read by itself. */
  lines: RestaurantCountLine[];
};

const PATH = '/restaurant/counts';
const at = (id: string, act = '') => `${PATH}/${pathId(id)}${act}`;
export const fetchCounts = (restaurant_id: string, signal?: AbortSignal) =>
  api<RestaurantCount[]>(PATH + query({ restaurant_id }), { signal });
export const fetchCount = (id: string, signal?: AbortSignal) => api<RestaurantCount>(at(id), { signal });

/** Two that were started at once would be counted side by side: a new draft is the one. */
export const createCount = createsRecord({
  kind: 'restaurant_count',
  of: (restaurant_id: string) => restaurant_id,
  list: fetchCounts,
  same: ({ status, blind }) => status === 'draft' && blind,
  send: (restaurant_id, signal) => post<RestaurantCount>(PATH, { restaurant_id, blind: true }, { signal }),
});

export type Counted = { id: string; counted_qty: string };
/** Only the lines that are given change. It says the same when it is sent again, so a lost answer does no harm. */
export const saveCount = (id: string, lines: readonly Counted[]) => put<RestaurantCount>(at(id), { lines });

const posting = changesState({
  kind: 'restaurant_count_posting',
  decides: true,
  of: ({ id }: { id: string; lines: readonly Counted[] }) => id,
  read: fetchCount,
  reached: (there, { lines }) =>
    there?.status === 'posted' &&
    lines.every((sent) =>
      there.lines.some((line) => line.id === sent.id && Number(line.counted_qty) === Number(sent.counted_qty)),
    ),
  send: ({ id }, signal) => post<RestaurantCount>(at(id, '/post'), {}, { signal }),
});
/** `lines` are the quantities that the user has seen: they are saved already. */
export const postCount = (id: string, lines: readonly Counted[]) => posting({ id, lines }) as Promise<RestaurantCount>;

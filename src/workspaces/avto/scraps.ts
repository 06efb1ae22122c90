import type { Amount } from '@/core/amount';
import { api, patch, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import type { PaidFrom } from './costs';
import { type AvtoLifetime, type AvtoVehicle, vehiclePath } from './vehicles';

// What becomes of a car that is not sold again: its papers, the metal, and the used parts.

export const SCRAP_DOCS = ['deregistered', 'plates_returned', 'metal_act'] as const;
export type ScrapDoc = (typeof SCRAP_DOCS)[number];
export const PART_CONDITIONS = ['A', 'B', 'C'] as const;
export type PartCondition = (typeof PART_CONDITIONS)[number];

export type AvtoScrap = {
  status: 'open' | 'closed';
  reason: string;
  final_km: number | null;
  documents: Partial<Record<ScrapDoc, boolean>>;
  metal_amount: Amount;
  metal_kg: Amount | null;
};
export type AvtoScrapPart = {
  /** Of its card among the dealership's parts. */
  product_id: string;
  name: string;
  condition: PartCondition | null;
  price: Amount;
  in_stock: Amount;
  /** False for one that no longer counts, such as one taken out of the case. */
  active: boolean;
};
export type AvtoScrapView = {
  vehicle: Pick<AvtoVehicle, 'id' | 'make' | 'model' | 'year' | 'vin' | 'plate' | 'stage'>;
  /** Null while the car is not being scrapped. */
  scrap: AvtoScrap | null;
  parts: AvtoScrapPart[];
  lifetime: AvtoLifetime | null;
};

const pathOf = (id: string, end = '') => vehiclePath(id, `/scrap${end}`);
export const fetchScrap = (id: string, signal?: AbortSignal) => api<AvtoScrapView>(pathOf(id), { signal });

export type NewScrap = {
  reason: string;
  final_km: number | null;
  /** Of a car that the dealership had sold. */
  buy_price: string | null;
  buy_paid_account: PaidFrom;
};
/** Who may see what the car has cost can tell his own buy-back from a colleague's. */
const isBoughtFor = (price: string | null, lifetime: AvtoLifetime | null) =>
  !Number(price) ||
  !lifetime ||
  lifetime.lines.some(({ kind, amount }) => kind === 'buy_back' && Number(amount) === -Number(price));
const start = changesState({
  kind: 'avto_scrap',
  decides: true,
  of: ({ id }: { id: string; body: NewScrap }) => id,
  read: fetchScrap,
  reached: (there, { body: { reason, final_km, buy_price } }) =>
    !!there?.scrap && sameFields(there.scrap, { reason, final_km }) && isBoughtFor(buy_price, there.lifetime),
  send: ({ id, body }, signal) => post<AvtoScrapView>(pathOf(id), body, { signal }),
});
export const startScrap = (id: string, body: NewScrap) => start({ id, body });

export type Metal = { metal_amount: string; metal_kg: string | null };
/** It may be sent again. */
export const patchScrap = (id: string, change: Metal | { documents: Partial<Record<ScrapDoc, boolean>> }) =>
  patch<AvtoScrapView>(pathOf(id), change);

const close = changesState({
  kind: 'avto_scrap_close',
  decides: true,
  of: (id: string) => id,
  read: fetchScrap,
  reached: (there) => there?.scrap?.status === 'closed',
  send: (id, signal) => post<AvtoScrapView>(pathOf(id, '/close'), {}, { signal }),
});
export const closeScrap = (id: string) => close(id);

export type NewScrapPart = { name: string; condition: PartCondition; price: string; oem: string | null };
const add = createsRecord({
  kind: 'avto_scrap_part',
  of: ({ id }: { id: string; body: NewScrapPart }) => id,
  list: async (id, signal) =>
    (await fetchScrap(id, signal)).parts.map((part) => ({ ...part, id: part.product_id, amount: part.price })),
  same: (there, { body: { name, price, condition } }) => sameFields(there, { name, price, condition }),
  send: ({ id, body }, signal) => post<unknown>(pathOf(id, '/parts'), body, { signal }),
});
export const addScrapPart = (id: string, body: NewScrapPart) => add({ id, body });

type Removed = { id: string; car: string };
const remove = changesState({
  kind: 'avto_scrap_part_removed',
  decides: false,
  of: (part: Removed) => part,
  read: async ({ id, car }, signal) =>
    (await fetchScrap(car, signal)).parts.some((part) => part.product_id === id && part.active),
  reached: (isThere) => !isThere,
  send: ({ id, car }, signal) => api<AvtoScrapView>(pathOf(car, `/parts/${pathId(id)}`), { method: 'DELETE', signal }),
});
export const removeScrapPart = (car: string, product: string) => remove({ id: product, car });

export type AvtoUsedPart = {
  id: string;
  name: string;
  condition: PartCondition | null;
  /** The car that it was taken from. */
  vehicle: { make: string; model: string; year: number | null; vin_tail: string } | null;
  in_stock: Amount;
  price: Amount;
};
export const fetchUsedParts = (q = '') => api<{ rows: AvtoUsedPart[] }>(`/avto/used-parts${query({ q: q.trim() })}`);

import type { Amount } from '@/core/amount';
import { api, del, patch, post, put } from '@/core/api';
import { changesState, createsRecord, sameGoods, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { filledOf, sameFields } from '@/core/sameFields';
import { pressedForm } from '@/core/sendOnce';
import { fetchPurchaseOrder, fetchPurchaseOrders } from '@/workspaces/purchasing/orders';

// The parts of the dealership: products of the catalogue with numbers, the cars that they fit, and what can replace them.

export const PART_UNITS = ['pcs', 'set', 'l'] as const;
export const NUMBER_KINDS = ['manufacturer', 'oem', 'cross', 'old'] as const;
export type NumberKind = (typeof NUMBER_KINDS)[number];
export type PartKind = 'oem' | 'aftermarket' | 'used';
export type PartNumber = { id: string; number: string; kind: NumberKind; brand: string | null };
/** Without a model it fits all of the make. */
export type PartFitment = {
  id: string;
  make: string;
  model: string | null;
  year_from: number | null;
  year_to: number | null;
  engine: string | null;
};

type Shared = {
  id: string;
  name: string;
  part_brand: string | null;
  part_kind: PartKind | null;
  unit: string;
  barcode: string | null;
  numbers: PartNumber[];
};
export type AvtoPartRow = Shared & {
  main_number: string | null;
  oem_number: string | null;
  bin: string | null;
  /** Free, in all places. */
  available: Amount;
  on_hand_total: Amount;
  prices: { retail: Amount };
  /** The same for parts that can replace each other, in a search with analogues. */
  group?: string | null;
  relation?: 'analogue' | 'replacement' | 'replaced' | null;
};
export type PartStock = {
  location_id: string;
  location: string;
  on_hand: Amount;
  reserved: Amount;
  available: Amount;
  bin: string | null;
};
export type AvtoPart = Shared & {
  category: string | null;
  note: string | null;
  preferred_supplier: { id: string; name?: string } | null;
  service_price: Amount | null;
  wholesale_price: Amount | null;
  /** The last two only for who may see them. */
  prices: { retail: Amount; service: Amount; wholesale: Amount; cost?: Amount | null; margin_pct?: Amount | null };
  stock: PartStock[];
  reserved: Amount;
  on_order: Amount;
  min_qty: Amount | null;
  max_qty: Amount | null;
  fitment: PartFitment[];
  related: AvtoPartRow[];
};

const total = (amounts: readonly Amount[]) =>
  String(Number(amounts.reduce<number>((sum, n) => sum + Number(n), 0).toFixed(3)));
/** The row of a part whose card is open, as the search would show it. */
export function rowOf(part: AvtoPart): AvtoPartRow {
  const { id, name, unit, barcode, part_brand, part_kind, numbers, prices, stock } = part;
  const numberOf = (kind: NumberKind) => numbers.find((one) => one.kind === kind)?.number ?? null;
  return {
    ...{ id, name, unit, barcode, part_brand, part_kind, numbers, prices },
    main_number: numberOf('manufacturer') ?? numberOf('oem'),
    oem_number: numberOf('oem'),
    available: total(stock.map((line) => line.available)),
    on_hand_total: total(stock.map((line) => line.on_hand)),
    bin: stock[0]?.bin ?? null,
  };
}

const PATH = '/avto/parts';
const partPath = (id: string) => `${PATH}/${pathId(id)}`;
const asked = (text: string) => `?q=${encodeURIComponent(text)}`;

// ---------------------------------------------------------------- reading

export type FoundCar = { make: string; model: string; year: number | null; engine?: string | null };
export type PartsAnswer = {
  rows: AvtoPartRow[];
  /** The car that was recognised. */
  vehicle?: FoundCar | null;
  /** Where the dealership keeps its parts. */
  location_id?: string | null;
};
type PartsQuestion = {
  q?: string;
  vehicle_q?: string /** False: only what matches by itself. */;
  with_analogues?: boolean;
};
/** At most 80; there are no further pages. */
export const searchParts = (
  { q = '', vehicle_q = '', with_analogues = true }: PartsQuestion = {},
  signal?: AbortSignal,
) => {
  const asks = { q: q.trim(), vehicle_q: vehicle_q.trim(), with_analogues: with_analogues ? null : false, limit: 80 };
  return api<PartsAnswer>(PATH + query(asks), { signal });
};
export const fetchPart = (id: string, signal?: AbortSignal) => api<AvtoPart>(partPath(id), { signal });
export const checkFit = (id: string, text: string) =>
  api<{ vehicle: FoundCar | null; fits: boolean }>(`${partPath(id)}/fits${asked(text)}`);

export type PartMovement = { at: string; reason: string; location: string | null; note: string | null; delta: Amount };
export const fetchPartMovements = (id: string) => api<PartMovement[]>(`${partPath(id)}/movements`);
export type PartSale = {
  at: string;
  doc_no: string;
  customer: string | null;
  qty: Amount;
  unit_price: Amount;
  total: Amount;
};
export const fetchPartSales = (id: string, signal?: AbortSignal) =>
  api<PartSale[]>(`${partPath(id)}/sales`, { signal });

// ---------------------------------------------------------------- the part itself

/** As typed, with a point; null for nothing. */
type Typed = string | null;
export type PartInput = {
  name: string;
  part_brand: string | null;
  part_kind: PartKind | null;
  unit: string;
  barcode: string | null;
  sale_price: Typed;
  service_price: Typed;
  wholesale_price: Typed;
  min_qty: Typed;
  max_qty: Typed;
  preferred_supplier_id: string | null;
  note: string | null;
};
export type NewPart = PartInput & {
  cost_price: Typed;
  numbers: Omit<PartNumber, 'id'>[];
  fitment: Omit<PartFitment, 'id'>[];
};
const create = createsRecord({
  kind: 'avto_part',
  // The search gives no more than 80 parts: a common name may not find the new one.
  of: ({ name, barcode, numbers }: NewPart) => ({ id: 'new', q: barcode ?? numbers[0]?.number ?? name }),
  list: async ({ q }, signal) => (await searchParts({ q, with_analogues: false }, signal)).rows,
  same: (row, { name, part_brand, part_kind, unit, barcode }) =>
    sameFields(row, { name, part_brand, part_kind, unit, ...filledOf({ barcode }) }),
  send: (body, signal) => post<AvtoPart>(PATH, body, { signal }),
});
export const patchPart = (id: string, body: PartInput) => patch<unknown>(partPath(id), body);
/** A part that is there, also by a lost answer, gets the numbers and cars that it lacks. */
const save = savesRecord(create, async (id, { cost_price: _, numbers, fitment, ...body }) => {
  if (numbers.length + fitment.length > 0) {
    const there = await fetchPart(id);
    const lacks = (rows: readonly object[], sent: object) => !rows.some((row) => sameFields(row, sent));
    for (const one of numbers) if (lacks(there.numbers, one)) await addPartNumber(id, one);
    for (const one of fitment) if (lacks(there.fitment, one)) await addPartFitment(id, one);
  }
  await patchPart(id, body);
  return { id };
});

const bin = changesState({
  kind: 'avto_part_bin',
  decides: false,
  of: ({ id }: { id: string; location_id: string; bin: string | null }) => id,
  read: fetchPart,
  reached: (part, { location_id, bin }) =>
    (part?.stock.find((line) => line.location_id === location_id)?.bin || null) === bin,
  send: ({ id, ...body }, signal) => put<AvtoPart>(`${partPath(id)}/bin`, body, { signal }),
});
export const setBin = (id: string, location_id: string, to: string | null) => bin({ id, location_id, bin: to });

/** The lists on a part's card: each write answers the part as it is now. */
const belongings = <R extends { id: string }>(name: 'numbers' | 'fitment', of: (part: AvtoPart) => readonly R[]) => ({
  add: createsRecord({
    kind: `avto_part_${name}`,
    of: (input: { id: string; body: Omit<R, 'id'> }) => input.id,
    list: async (id, signal) => of(await fetchPart(id, signal)),
    same: (row, { body }) => sameFields(row, body),
    name: (row) =>
      Object.values({ ...row, id: null, kind: null })
        .filter(Boolean)
        .join(' '),
    send: ({ id, body }, signal) => post<AvtoPart>(`${partPath(id)}/${name}`, body, { signal }),
  }),
  remove: changesState({
    kind: `avto_part_${name}_delete`,
    decides: false,
    of: ({ id, row }: { id: string; row: string }) => ({ id: row, part: id }),
    read: ({ part }, signal) => fetchPart(part, signal),
    reached: (part, { row }) => !part || !of(part).some((one) => one.id === row),
    send: ({ id, row }, signal) => del<AvtoPart>(`${partPath(id)}/${name}/${pathId(row)}`, undefined, { signal }),
  }),
});
const numbers = belongings('numbers', (part): readonly PartNumber[] => part.numbers);
const fitment = belongings('fitment', (part): readonly PartFitment[] => part.fitment);
export const addPartNumber = (id: string, body: Omit<PartNumber, 'id'>) => numbers.add({ id, body });
export const deletePartNumber = (id: string, row: string) => numbers.remove({ id, row });
export const addPartFitment = (id: string, body: Omit<PartFitment, 'id'>) => fitment.add({ id, body });
export const deletePartFitment = (id: string, row: string) => fitment.remove({ id, row });

const tries = new WeakMap<object, readonly NewPart[]>(); // by form: a new part, as each press has sent it
/** Takes away what the part has only from a try whose answer was lost. */
async function correct(id: string, part: NewPart, earlier: readonly NewPart[]) {
  const isIn = (rows: readonly object[], row: object) => rows.some((one) => sameFields(row, one));
  const wrong = (list: 'numbers' | 'fitment') => (row: object) =>
    !isIn(part[list], row) && earlier.some((one) => isIn(one[list], row));
  const there = await fetchPart(id);
  for (const row of there.numbers.filter(wrong('numbers'))) await deletePartNumber(id, row.id);
  for (const row of there.fitment.filter(wrong('fitment'))) await deletePartFitment(id, row.id);
}
/** Without an id a new one. */
export async function savePart(id: string | null | undefined, part: NewPart) {
  const form = pressedForm() ?? {};
  const earlier = tries.get(form) ?? [];
  if (!id) tries.set(form, [...earlier, part]);
  const saved = await save(id, part);
  if (earlier.length > 0) await correct(saved.id, part, earlier).catch(() => {}); // saved it is, and its card shows the rest
  return saved;
}

type Link = { id: string; other: string; kind?: 'analogue' | 'supersession' };
const link = (
  kind: string,
  /** `there`: how the two are related by now. */
  reached: (there: readonly AvtoPartRow[], link: Link) => boolean,
  send: (link: Link, signal: AbortSignal) => Promise<unknown>,
) =>
  changesState({
    kind,
    decides: false,
    of: ({ id }: Link) => id,
    read: fetchPart,
    reached: (part, sent) =>
      reached(
        (part?.related ?? []).filter(({ id }) => id === sent.other),
        sent,
      ),
    send,
  });
const tie = link(
  'avto_part_link',
  (there, { kind }) =>
    there.some(({ relation }) => ((relation ?? 'analogue') === 'analogue') === (kind === 'analogue')),
  ({ id, other, kind }, signal) => post<void>(`${partPath(id)}/links`, { other_product_id: other, kind }, { signal }),
);
const untie = link(
  'avto_part_unlink',
  (there) => there.length === 0,
  ({ id, other }, signal) => del<AvtoPart>(`${partPath(id)}/links/${pathId(other)}`, undefined, { signal }),
);
export const addPartLink = (id: string, other: string, kind: 'analogue' | 'supersession') => tie({ id, other, kind });
export const deletePartLink = (id: string, other: string) => untie({ id, other });

/** Takes a file with the fields `dry_run` and, when one is chosen, `supplier_id`: see `uploadFile`. */
export const PARTS_IMPORT_PATH = `${PATH}/import`;
export type PartsImport = {
  dry_run: boolean;
  rows: number;
  created: number;
  updated: number;
  skipped: number;
  columns: string[];
};

// ---------------------------------------------------------------- selling

export type PartsCustomer = {
  id: string;
  name: string;
  phone: string | null;
  tier: string | null;
  discount_pct: Amount;
};
export const findPartsCustomers = (text: string) => api<PartsCustomer[]>(`${PATH}/customers${asked(text)}`);

export type CounterSale = {
  /** Made on the phone: the server knows the sale again by it. */
  id: string;
  customer_id: string | null;
  payment: 'cash' | 'card' | 'credit';
  lines: { product_id: string; qty: string }[];
};
export type CounterReceipt = { doc_no: string; grand_total: Amount; discount_pct: Amount; pdf_path: string };
/** A refusal with the code "reserved_stock" tells in `lines` how much of what is free. */
export const counterSale = (sale: CounterSale, signal?: AbortSignal) =>
  post<CounterReceipt>(`${PATH}/counter-sale`, sale, { signal });

// ---------------------------------------------------------------- ordering

export type ProposalRow = {
  product_id: string;
  name: string;
  number: string | null;
  stock: Amount;
  reserved: Amount;
  min_qty: Amount | null;
  max_qty: Amount | null;
  on_order: Amount;
  proposal: Amount;
  supplier_id: string | null;
  supplier_name: string | null;
  last_cost: Amount | null;
  reason: 'special' | 'below_min' | 'enough';
  work_orders: string[];
};
export type Proposal = {
  rows: ProposalRow[];
  kpis: {
    stock_value: Amount;
    turnover: Amount;
    dead_stock_value: Amount;
    dead_stock_days: number;
    dead_stock_items: number;
    fill_rate_pct: Amount;
  };
};
export const fetchProposal = (all = false) =>
  api<Proposal>(`${PATH}/proposal${query({ show_all: all }, { dropFalse: true })}`);

export type OrderLine = { product_id: string; qty: string; supplier_id: string; unit_cost: Amount | null };
export type DraftOrder = { doc_no: string /** How many. */; lines: number };
const order = createsRecord({
  kind: 'avto_parts_order',
  decides: true,
  of: (_: { lines: OrderLine[] }) => 'new',
  list: (_, signal) => fetchPurchaseOrders(signal),
  same: async ({ id }, { lines }, signal) => {
    const there = await fetchPurchaseOrder(id, signal);
    const theirs = lines.filter((line) => line.supplier_id === there.supplier_id);
    return theirs.length > 0 && sameGoods(there.lines, theirs);
  },
  send: (body, signal) => post<DraftOrder[]>(`${PATH}/proposal/create-pos`, body, { signal }),
});
/** Makes a draft for each supplier. After a lost answer it names none: they are found by one of them. */
export const createPurchaseOrders = async (lines: OrderLine[]): Promise<DraftOrder[]> => {
  const made = await order({ lines });
  return Array.isArray(made) ? made : [];
};

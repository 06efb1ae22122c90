import type { Amount } from '@/core/amount';
import { api, patch, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { timeLimit } from '@/core/timeLimit';
import { uploadLimit, uploadPart } from '@/core/upload';
import type { FilePart } from '@/platform/files';
import type { AvtoCost, PaidFrom } from './costs';
import { type DocType, type Drive, type Fuel, type Gearbox, type PurchaseCurrency, STAGES, type Stage } from './stages';

const PATH = '/avto/vehicles';
export const vehiclePath = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;

/** `code`: "customs_long" with `days`, "eta_passed" with `eta`, any other with the paper that is missing. */
export type AvtoAlert = { code: string; days?: number; eta?: string; doc?: DocType };

export type CarShipment = {
  id: string;
  ref: string;
  eta: string | null;
  route_from: string | null;
  route_to: string | null;
  departure_date: string | null;
};

/** A car as the lists have it. */
export type AvtoCar = {
  id: string;
  vin: string;
  /** The VIN's last characters. */
  vin_tail: string;
  make: string;
  model: string;
  year: number | null;
  colour: string | null;
  mileage_km: number | null;
  plate: string | null;
  stock_no: string | null;
  source_country: string | null;
  source_seller: string | null;
  list_price: Amount | null;
  /** The lowest price that needs no approval. */
  min_price: Amount | null;
  sold_price: Amount | null;
  landed_cost: Amount | null;
  margin: Amount | null;
  stage: Stage;
  stage_at: string | null;
  days_in_stage: number;
  days_in_stock: number;
  shipment: CarShipment | null;
  alerts: AvtoAlert[];
  cover_photo_id: string | null;
};

export type CarFile = { id: string; kind: 'photo' | 'document' };
export type CarDocument = { doc_type: DocType; received: boolean; required_for_sale: boolean };

export type AvtoVehicle = AvtoCar & {
  trim: string | null;
  generation: string | null;
  engine: string | null;
  fuel: Fuel | null;
  gearbox: Gearbox | null;
  drive: Drive | null;
  location: string | null;
  origin: 'purchase' | 'customer';
  lot_no: string | null;
  purchase_date: string | null;
  note: string | null;
  warranty_months: number | null;
  warranty_km: number | null;
  /** When it reached each stage that it has been in. */
  timeline: Partial<Record<Stage, string>>;
  /** What keeps it from being put on sale. */
  sale_blockers: string[];
  /** Null for who may not see them. */
  costs?: AvtoCost[] | null;
  documents: CarDocument[];
  files: CarFile[];
};

export type CarFilter = { q?: string; stages?: readonly Stage[] };
export const fetchVehicles = ({ q = '', stages = [] }: CarFilter = {}, signal?: AbortSignal) =>
  api<AvtoCar[]>(PATH + query({ q: q.trim(), stage: stages }), { signal });
/** With the cars that are closed: all of all years. */
export const fetchAllVehicles = (signal?: AbortSignal) => api<AvtoCar[]>(`${PATH}?include_closed=true`, { signal });
export const fetchVehicle = (id: string, signal?: AbortSignal) => api<AvtoVehicle>(vehiclePath(id), { signal });

export type AvtoVehicleEvent = {
  id: string;
  kind: string;
  from_stage: Stage | null;
  to_stage: Stage | null;
  /** A document's type; of a cost its type, after "removed" where it was taken away, then further words. */
  message: string | null;
  at: string;
  actor: string | null;
};
export const fetchVehicleEvents = (id: string, signal?: AbortSignal) =>
  api<AvtoVehicleEvent[]>(vehiclePath(id, '/events'), { signal });

export type AvtoLifetime = {
  lines: {
    kind: string;
    /** Less than 0 for a cost. */
    amount: Amount;
    /** Visits, of the kind "service". */
    count: number | null;
    year?: number | null;
    ref?: string | null;
    /** What the kind "parts_metal" is made of. */
    parts?: Amount | null;
    metal?: Amount | null;
  }[];
  total: Amount;
};
/** What the car has brought and cost in all its years. */
export const fetchLifetime = (id: string, signal?: AbortSignal) =>
  api<AvtoLifetime>(vehiclePath(id, '/lifetime'), { signal });

// ---------------------------------------------------------------- a new or a changed car

export type AvtoVinDecode = {
  decoded: boolean;
  vin: string;
  make: string | null;
  model: string | null;
  trim: string | null;
  engine: string | null;
  year: number | null;
  fuel: Fuel | null;
  gearbox: Gearbox | null;
  drive: Drive | null;
  existing_vehicle_id: string | null;
};
export const decodeVin = (vin: string, signal?: AbortSignal) =>
  api<AvtoVinDecode>(`/avto/vin/${pathId(vin)}`, { signal });

export type CarFields = {
  make: string;
  model: string;
  trim: string | null;
  generation: string | null;
  engine: string | null;
  colour: string | null;
  plate: string | null;
  location: string | null;
  source_country: string | null;
  source_seller: string | null;
  lot_no: string | null;
  note: string | null;
  year: number | null;
  mileage_km: number | null;
  warranty_months: number | null;
  warranty_km: number | null;
  list_price: string | null;
  min_price: string | null;
  fuel: Fuel | null;
  gearbox: Gearbox | null;
  drive: Drive | null;
  purchase_date: string | null;
};
export type NewCar = CarFields & {
  vin: string;
  origin: 'purchase' | 'customer';
  purchase_price?: string | null;
  auction_fee?: string | null;
  currency?: PurchaseCurrency;
  rate?: string | null;
  paid_account?: PaidFrom;
};

const DECODER = 5000;
/** The car with this VIN. A decoder that doesn't know the VIN, or doesn't answer, keeps no car from being saved. */
async function idOf(vin: string, signal: AbortSignal) {
  try {
    return (await timeLimit(DECODER, (stop) => decodeVin(vin, stop))).existing_vehicle_id;
  } catch {
    const found = await fetchVehicles({ q: vin, stages: STAGES }, signal);
    return found.find((car) => car.vin === vin)?.id;
  }
}

/** A car with this VIN is there once only. */
export const createVehicle = createsRecord({
  kind: 'avto_vehicle',
  forOne: true,
  of: ({ vin }: NewCar) => vin,
  list: async (vin, signal) => {
    const id = await idOf(vin, signal);
    return id ? [await fetchVehicle(id, signal)] : [];
  },
  same: (there, sent) => {
    const { make, model, list_price, min_price, purchase_price, auction_fee } = sent;
    const isThere = (cost_type: string, amount: string | null | undefined) =>
      !Number(amount) ||
      !there.costs ||
      there.costs.some((cost) => sameFields(cost, { cost_type, amount, currency: sent.currency }));
    return (
      sameFields(there, { make, model, list_price, min_price }) &&
      isThere('price', purchase_price) &&
      isThere('auction', auction_fee)
    );
  },
  name: ({ make, model, vin }) => `${make} ${model} · ${vin}`,
  send: (body, signal) => post<AvtoVehicle>(PATH, body, { signal }),
});
export const patchVehicle = (id: string, changes: Partial<CarFields>) => patch<unknown>(vehiclePath(id), changes);

// ---------------------------------------------------------------- stages and files

type Move = { id: string; stage: Stage; note: string | null };
const move = changesState({
  kind: 'avto_stage',
  decides: false,
  of: ({ id }: Move) => id,
  read: fetchVehicle,
  reached: (there, { stage }) => there?.stage === stage,
  send: ({ id, stage, note }, signal) => post<unknown>(vehiclePath(id, '/stage'), { stage, note }, { signal }),
});
export const moveStage = (id: string, stage: Stage, note?: string | null) => move({ id, stage, note: note || null });

type Upload = { id: string; file: FilePart; kind: CarFile['kind']; doc_type?: DocType; size?: number };
const upload = createsRecord({
  kind: 'avto_file',
  of: ({ id, doc_type }: Upload) => ({ id, doc_type }),
  list: async ({ id, doc_type }, signal) => {
    const { files, documents } = await fetchVehicle(id, signal);
    const isMissing = documents.some((paper) => paper.doc_type === doc_type && !paper.received);
    return isMissing ? [] : files; // what has come meanwhile is another paper
  },
  same: ({ kind }, sent) => kind === sent.kind,
  name: () => '',
  send: ({ id, file, kind, doc_type }) =>
    uploadPart<AvtoVehicle>(vehiclePath(id, '/files'), file, 'file', { kind, ...(doc_type && { doc_type }) }),
  limit: ({ size }) => uploadLimit(size),
});
/** Gives the car with its new file, or after a lost answer the file alone. */
export const uploadVehicleFile = (
  id: string,
  { uri, name, type, size }: FilePart & { size?: number },
  kind: CarFile['kind'],
  docType?: DocType | null,
) =>
  upload({ id, file: { uri, name, type }, kind, size, ...(kind === 'document' && docType && { doc_type: docType }) });

/** Where a picture of the car lies. */
export const vehicleFilePath = (id: string, file: string) => vehiclePath(id, `/files/${pathId(file)}`);

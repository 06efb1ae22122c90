import type { Amount } from '@/core/amount';
import { api, del, patch, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { uploadPart } from '@/core/upload';
import type { FilePart } from '@/platform/files';

// The work orders of the workshop, with their jobs, parts, photos and the act of reception.

const WO_STAGES = [
  'received',
  'diagnosis',
  'approval',
  'in_work',
  'paused',
  'waiting_parts',
  'ready',
  'delivered',
  'cancelled',
] as const;
export type WoStage = (typeof WO_STAGES)[number];
/** Nothing more is done with the car. */
export const isWorkOver = (stage: string) => ['ready', 'delivered', 'cancelled'].includes(stage);

export type AvtoServiceCar = {
  id: string;
  vin: string;
  make: string;
  model: string;
  year: number | null;
  plate: string | null;
};
export type AvtoCarLookupRow = AvtoServiceCar & {
  mileage_km: number | null;
  /** Earlier ones. */
  visits: number;
  owner: { id: string; name: string; phone: string | null } | null;
};

export type WorkStatus = 'queued' | 'running' | 'paused' | 'waiting_parts' | 'done';
export type JobUrgency = 'normal' | 'urgent' | 'recommended';
export type AvtoServiceJob = {
  id: string;
  name: string;
  /** 0 is no norm. */
  norm_hours: Amount;
  amount: Amount | null;
  mechanic_id: string | null;
  mechanic_name: string | null;
  /** What the customer says to it: "approved", "pending" or another code. */
  approval: string;
  urgency: JobUrgency;
  /** It repeats earlier work. */
  comeback: boolean;
  work_status: WorkStatus;
  running_since: string | null;
  /** Up to the moment of the answer. */
  actual_seconds: number;
};
export type AvtoWorkOrderPart = {
  id: string;
  name: string;
  qty: Amount;
  issued_qty: Amount;
  unit_price: Amount;
  note: string | null;
};
export const isIssued = ({ qty, issued_qty }: AvtoWorkOrderPart) => Number(issued_qty) >= Number(qty);

export type InspectionStatus = 'green' | 'yellow' | 'red' | 'none';
export type AvtoInspectionItem = {
  id: string;
  item: string;
  status: InspectionStatus;
  value: string | null;
  photo_ids: string[];
};
/** Where on the view of the car from above, in percent of its width and height. */
export type AvtoDamageMark = { n: number; x: number; y: number; note: string; photo_ids?: string[] };
export type ContactChannel = 'whatsapp' | 'sms' | 'call';
export type AvtoReception = {
  fuel_pct: number | null;
  spare_wheel: boolean;
  keys_count: number;
  contact_channel: ContactChannel;
  items_left: string | null;
  promised_at: string | null;
  damages: AvtoDamageMark[];
  signed_name: string | null;
  signed_at: string | null;
  signature_id: string | null;
};

export type AvtoWorkOrder = {
  id: string;
  wo_no: string;
  stage: WoStage;
  /** Who pays: "customer", "warranty" or another code. */
  kind: string;
  vehicle: AvtoServiceCar | null;
  customer: { name: string; phone: string | null } | null;
  mileage_km: number | null;
  bay_name: string | null;
  planned_start: string | null;
  complaint: string | null;
  previous_visits: number;
  comeback: boolean;
  /** The page on which the customer approves the estimate: see `siteUrl`. */
  approval_path: string | null;
  approval_sent_at: string | null;
  approved_at: string | null;
  jobs: AvtoServiceJob[];
  parts: AvtoWorkOrderPart[];
  inspection: AvtoInspectionItem[];
  reception: AvtoReception | null;
  totals: { labour: Amount; parts: Amount; total: Amount };
};
export type AvtoWorkOrderRow = Pick<
  AvtoWorkOrder,
  'id' | 'wo_no' | 'stage' | 'kind' | 'vehicle' | 'bay_name' | 'planned_start' | 'comeback'
> & {
  customer_name: string | null;
  jobs_done: number;
  jobs_total: number;
  norm_hours: Amount;
  approval_pending: boolean;
};

const PATH = '/avto/service';
const ORDERS = `${PATH}/orders`;
const orderPath = (id: string) => `${ORDERS}/${pathId(id)}`;

/** Without stages the server gives those that are open. */
export const fetchOrders = (
  { q = '', stages = [] }: { q?: string; stages?: readonly WoStage[] } = {},
  signal?: AbortSignal,
) => api<AvtoWorkOrderRow[]>(ORDERS + query({ q: q.trim(), stage: stages }), { signal });
export const fetchOrder = (id: string, signal?: AbortSignal) => readOrder(orderPath(id), signal);

const asked = new WeakMap<object, number>();
/** Reads an order, and notes when it was asked for. */
export async function readOrder(path: string, signal?: AbortSignal) {
  const at = Date.now();
  const order = await api<AvtoWorkOrder>(path, { signal });
  asked.set(order.inspection, at);
  return order;
}
/** When the order with this checklist was asked for: what the phone has sent since, it may not know yet. */
export const askedAt = (inspection: readonly AvtoInspectionItem[]) => asked.get(inspection) ?? 0;

/** What an action answers: the order as it is now, or something else. The card reads the order again in any case. */
type Acted = AvtoWorkOrder | undefined;

// ---------------------------------------------------------------- the order itself

export type AvtoReceptionRequest = {
  kind: 'customer' | 'warranty';
  /** A known car; `vin`, `make`, `model` and `year` are null then. */
  vehicle_id: string | null;
  vin: string | null;
  make: string | null;
  model: string | null;
  year: number | null;
  plate: string | null;
  customer_id: string | null;
  customer_name: string | null;
  customer_phone: string | null;
  booking_id: string | null;
  source: 'booking' | 'walk_in';
  mileage_km: number | null;
  complaint: string | null;
  damages: AvtoDamageMark[];
  bay_id: string | null;
  planned_start: string | null;
  job_type_ids: string[];
} & Pick<AvtoReception, 'fuel_pct' | 'items_left' | 'spare_wheel' | 'keys_count' | 'promised_at' | 'contact_channel'>;
type ReceptionWrite = {
  /** The VIN or plate of the car, to find its orders by. */ car: string;
  body: AvtoReceptionRequest;
};

const sameInstant = (a: string | null | undefined, b: string | null | undefined) =>
  (a ? Date.parse(a) : null) === (b ? Date.parse(b) : null);

export const createReception = createsRecord({
  kind: 'avto_reception',
  forOne: true,
  of: ({ car }: ReceptionWrite) => car,
  list: (car, signal) => fetchOrders({ q: car }, signal),
  same: async (row, { body }, signal) => {
    if (row.kind !== body.kind || !sameInstant(row.planned_start, body.planned_start)) return false;
    const { complaint, mileage_km, customer, reception } = await fetchOrder(row.id, signal);
    const { fuel_pct, items_left, spare_wheel, keys_count, damages } = body;
    // A colleague may have taken in the same car for the same booking, with another act.
    return (
      sameFields(
        { complaint, mileage_km, name: customer?.name },
        { complaint: body.complaint, mileage_km: body.mileage_km, name: body.customer_name },
      ) &&
      sameFields(reception ?? {}, { fuel_pct, items_left, spare_wheel, keys_count }) &&
      (reception?.damages ?? damages).length === damages.length
    );
  },
  name: (row) => row.wo_no,
  send: ({ body }, signal) => post<AvtoWorkOrder>(ORDERS, body, { signal }),
});

type Move = { order: string; stage: WoStage };
const moves = (kind: string, decides: boolean) =>
  changesState({
    kind,
    decides,
    of: ({ order }: Move) => order,
    read: fetchOrder,
    reached: (order, { stage }) => order?.stage === stage,
    send: ({ order, stage }, signal) => post<Acted>(`${orderPath(order)}/stage`, { stage }, { signal }),
  });
const moveOn = moves('avto_order_stage', false);
const close = moves('avto_order_close', true); // with it the bill is made
export const moveOrder = (order: string, stage: WoStage) =>
  (stage === 'delivered' || stage === 'cancelled' ? close : moveOn)({ order, stage });

const send = changesState({
  kind: 'avto_estimate',
  decides: true,
  of: ({ order }: { order: string; before: string | null }) => order,
  read: fetchOrder,
  reached: (order, { before }) => (order?.approval_sent_at ?? '') > (before ?? ''),
  send: ({ order }, signal) => post<Acted>(`${orderPath(order)}/estimate/send`, {}, { signal }),
});
/** It may be sent again: then it has a later `approval_sent_at`. */
export const sendEstimate = ({ id, approval_sent_at }: Pick<AvtoWorkOrder, 'id' | 'approval_sent_at'>) =>
  send({ order: id, before: approval_sent_at });

// ---------------------------------------------------------------- its jobs

/** One of the job types, or a job with a name of its own. */
export type JobInput = {
  job_type_id: string | null;
  name: string | null;
  /** As typed, with a point. */
  norm_hours: string | null;
  mechanic_id: string | null;
  urgency: JobUrgency;
};
export const addJob = createsRecord({
  kind: 'avto_job',
  decides: true,
  of: (input: { order: string /** As the order will show it. */; called: string; body: JobInput }) => input.order,
  list: async (order, signal) => (await fetchOrder(order, signal)).jobs,
  same: (job, { called, body: { norm_hours, mechanic_id, urgency } }) =>
    job.name === called && sameFields(job, { mechanic_id, urgency, ...(norm_hours !== null && { norm_hours }) }),
  send: ({ order, body }, signal) => post<void>(`${orderPath(order)}/jobs`, body, { signal }),
});

type JobChange = { order: string; job: string; body: Partial<Pick<JobInput, 'mechanic_id' | 'urgency'>> };
const jobOf = (order: AvtoWorkOrder | null, id: string) => order?.jobs.find((job) => job.id === id);
export const patchJob = changesState({
  kind: 'avto_job_change',
  decides: false,
  of: ({ job, order }: JobChange) => ({ id: job, order }),
  read: ({ order }, signal) => fetchOrder(order, signal),
  reached: (order, { job, body }) => sameFields(jobOf(order, job) ?? { mechanic_id: undefined, urgency: '' }, body),
  send: ({ order, job, body }, signal) => patch<Acted>(`${orderPath(order)}/jobs/${pathId(job)}`, body, { signal }),
});

export const deleteJob = changesState({
  kind: 'avto_job_delete',
  decides: false,
  of: ({ job, order }: { order: string; job: string }) => ({ id: job, order }),
  read: ({ order }, signal) => fetchOrder(order, signal),
  reached: (order, { job }) => !jobOf(order, job),
  send: ({ order, job }, signal) => del<Acted>(`${orderPath(order)}/jobs/${pathId(job)}`, undefined, { signal }),
});

export type TimerAction = 'start' | 'pause' | 'finish';
export const TIMER_BECOMES = { start: 'running', pause: 'paused', finish: 'done' } as const satisfies Record<
  TimerAction,
  WorkStatus
>;
/** The adviser presses for the mechanic. It needs the network; the mechanic's own timer does not (`runTimer`). */
export const advisorTimer = changesState({
  kind: 'avto_advisor_timer',
  decides: false,
  of: ({ job, order }: { order: string; job: string; action: TimerAction }) => ({ id: job, order }),
  read: ({ order }, signal) => fetchOrder(order, signal),
  reached: (order, { job, action }) => jobOf(order, job)?.work_status === TIMER_BECOMES[action],
  send: ({ job, action }, signal) => post<Acted>(`${PATH}/jobs/${pathId(job)}/${action}`, {}, { signal }),
});

// ---------------------------------------------------------------- its parts

export type AvtoServicePartHit = {
  id: string;
  name: string;
  barcode: string | null;
  on_hand: Amount;
  sale_price: Amount | null;
};
export const searchParts = (q: string) => api<AvtoServicePartHit[]>(`${PATH}/parts?q=${encodeURIComponent(q)}`);

/** `qty` as typed, with a point. */
export type PartInput = { product_id: string; qty: string };
export const addPart = createsRecord({
  kind: 'avto_order_part',
  decides: true,
  of: (input: { order: string /** The part's name. */; called: string; body: PartInput }) => input.order,
  list: async (order, signal) => (await fetchOrder(order, signal)).parts,
  same: (line, { called, body }) => line.name === called && Number(line.qty) === Number(body.qty),
  send: ({ order, body }, signal) => post<void>(`${orderPath(order)}/parts`, body, { signal }),
});

type Issue = { order: string; line: string /** What was issued of it before. */; before: number };
const issue = changesState({
  kind: 'avto_part_issue',
  decides: true,
  of: ({ order, line }: Issue) => ({ id: line, order }),
  read: ({ order }, signal) => fetchOrder(order, signal),
  reached: (order, { line, before }) => Number(order?.parts.find(({ id }) => id === line)?.issued_qty ?? 0) > before,
  send: ({ order, line }, signal) => post<Acted>(`${orderPath(order)}/parts/${pathId(line)}/issue`, {}, { signal }),
});
export const issuePart = (order: string, { id, issued_qty }: AvtoWorkOrderPart) =>
  issue({ order, line: id, before: Number(issued_qty) });

// ---------------------------------------------------------------- its photos and the act

/** Where the server has a photo or the signature of an order. */
export const orderFilePath = (order: string, file: string) => `${orderPath(order)}/files/${pathId(file)}`;

export const uploadOrderPhoto = (order: string, photo: FilePart, kind: string, note?: string) =>
  uploadPart<{ id: string }>(`${orderPath(order)}/photos`, photo, 'file', { kind, ...(note && { note }) });

const putDamages = (order: string, damages: readonly AvtoDamageMark[], signal?: AbortSignal) =>
  put<Acted>(`${orderPath(order)}/damages`, { damages }, { signal });
const damagesOf = (order: AvtoWorkOrder | null) => order?.reception?.damages ?? [];
/** Puts an uploaded photo to a damage. The marks are read just before, so that a colleague's photos stay. */
export const addDamagePhoto = changesState({
  kind: 'avto_damage_photo',
  decides: false,
  of: ({ order, photo }: { order: string; n: number; photo: string }) => ({ id: photo, order }),
  read: ({ order }, signal) => fetchOrder(order, signal),
  reached: (order, { n, photo }) => damagesOf(order).some((mark) => mark.n === n && mark.photo_ids?.includes(photo)),
  send: async ({ order, n, photo }, signal) => {
    const marks = damagesOf(await fetchOrder(order, signal));
    const withPhoto = (mark: AvtoDamageMark) => ({
      ...mark,
      photo_ids: [...new Set([...(mark.photo_ids ?? []), photo])],
    });
    return putDamages(
      order,
      marks.map((mark) => (mark.n === n ? withPhoto(mark) : mark)),
      signal,
    );
  },
});

/** The picture comes apart from the name, so that the phone keeps no copy of it. */
export const uploadSignature = changesState({
  kind: 'avto_signature',
  decides: true,
  of: ({ order }: { order: string; name: string }) => order,
  read: fetchOrder,
  reached: (order, { name }) => order?.reception?.signed_name === name,
  send: ({ order, name }, _, file: FilePart | undefined) =>
    uploadPart<void>(`${orderPath(order)}/signature`, file as FilePart, 'file', { signed_name: name }),
});

export type InspectionChange = { status: InspectionStatus } | { value: string | null };
export const inspectionPath = (order: string, line: string) => `${orderPath(order)}/inspection/${pathId(line)}`;
/** `saveInspection` is for the screens: it also works without a network. */
export const patchInspection = (order: string, line: string, change: InspectionChange, signal?: AbortSignal) =>
  patch<unknown>(inspectionPath(order, line), change, { signal });
// ---------------------------------------------------------------- who and what there is

export type AvtoMechanic = { id: string; name: string };
export const fetchMechanics = () => api<AvtoMechanic[]>(`${PATH}/mechanics`);
/** Cars by their plate or VIN. */
export const lookupCars = (q: string) => api<AvtoCarLookupRow[]>(`${PATH}/lookup?q=${encodeURIComponent(q)}`);

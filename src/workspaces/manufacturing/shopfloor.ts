import type { Amount } from '@/core/amount';
import { api, keptAnswer, post } from '@/core/api';
import { pathId } from '@/core/paths';

// What a terminal of the shop floor asks and tells. The phone stays signed in as itself; who works at it is named by the
// operator's own token. What it tells carries an id of its own, `client_action_id`, by which the server knows a repeat.

const PATH = '/manufacturing/shopfloor';
const operator = (token?: string | null) => ({ headers: token ? { 'X-Operator-Token': token } : undefined });

export const fetchFloorDevice = () => api<{ idle_min?: number | null }>(`${PATH}/device`);
export const OPERATORS = `${PATH}/operators`;
export const fetchOperators = () => api<{ user_id: string; name: string }[]>(OPERATORS);

export type OperatorLogin = { user_id: string; name: string; operator_token: string; expires_at: string };
export const operatorLogin = (pin: string, work_center_id: string | null, signal?: AbortSignal) =>
  post<OperatorLogin>(`${PATH}/operator-login`, { pin, work_center_id }, { signal });

type Step = { seq: number; name: string };
export type QueueItem = Step & {
  id: string;
  po_no: string;
  product_name: string | null;
  status: string;
  done_qty: Amount;
  scrap_qty?: Amount | null;
  planned_qty: Amount;
  uom: string;
  planned_minutes: Amount;
  planned_start: string | null;
  materials: { name: string; required_qty: Amount; uom: string }[];
  startable: boolean;
  /** What has to start first. */
  blocked_by: Step | null;
};
export type FloorQueue = { work_center: { code: string; name: string }; items: QueueItem[] };
const queueOf = (workCenter: string) => `${PATH}/work-centers/${pathId(workCenter)}`;
export const fetchShopfloorQueue = (workCenter: string, token?: string | null) =>
  api<FloorQueue>(queueOf(workCenter), operator(token));
/** What the phone has kept of it. */
export const keptQueue = (workCenter: string) => keptAnswer<FloorQueue>(queueOf(workCenter));

export type FloorWorkOrder = Step & {
  id: string;
  status: string;
  po_id: string;
  po_no: string;
  po_status: string;
  product_id: string;
  product_name: string | null;
  work_center_id: string;
  work_center_code: string;
  work_center_name: string;
  operator_name: string | null;
  planned_qty: Amount;
  done_qty: Amount;
  scrap_qty: Amount | null;
  uom: string;
  /** Up to the moment of the answer. */
  elapsed_min: Amount;
  planned_minutes: Amount;
  open_log: {
    kind: 'work' | 'setup' | 'pause' | 'downtime';
    started_at: string;
    ended_at: string | null;
    downtime_reason_id?: string | null;
  } | null;
  blocked_by: Step | null;
  is_last_op?: boolean;
  finish_moves_stock?: boolean;
  quality_point_id: string | null;
  instructions: string | null;
  doc_url: string | null;
  materials: {
    material_id: string;
    product_id: string | null;
    name: string;
    required_qty: Amount;
    issued_qty: Amount;
    consumed_qty: Amount;
    uom: string;
    for_this_op?: boolean;
    operation_seq?: number | null;
  }[];
  lots: { id: string; product_name: string | null; lot_no: string; qty: Amount }[];
};
const at = (id: string, act = '') => `${PATH}/work-orders/${pathId(id)}${act}`;
export const workOrderPath = (id: string) => at(id);
export const fetchShopfloorWO = (id: string, token?: string | null) => api<FloorWorkOrder>(at(id), operator(token));

export type FloorAction = { action: 'start' | 'pause' | 'record' | 'finish'; body: Record<string, unknown> };
export const floorAction = (id: string, { action, body }: FloorAction, token?: string | null, signal?: AbortSignal) =>
  post<FloorWorkOrder>(at(id, `/${action}`), body, { ...operator(token), signal });

export type FloorMaterials = {
  client_action_id: string;
  lines: { material_id: string; qty: string; reason: string | null }[];
  add: { product_id: string; qty: string; reason: string | null; substitute_for_id: string | null }[];
};
export const floorMaterials = (id: string, body: FloorMaterials, token?: string | null, signal?: AbortSignal) =>
  post<FloorWorkOrder>(at(id, '/materials'), body, { ...operator(token), signal });

type Job = {
  wo_id: string;
  po_id: string;
  po_no: string;
  seq: number;
  operation: string;
  product_name: string | null;
  operator_name: string | null;
  since: string | null;
  status: string;
  reason_az: string | null;
  reason_ru: string | null;
  reason_en: string | null;
  done_qty: Amount;
  planned_qty: Amount;
  scrap_qty: Amount;
};
export type FloorLive = {
  counts: { working: number; paused: number; idle: number };
  receipts_pending: {
    po_id: string;
    po_no: string;
    product_name: string | null;
    to_receive_qty: Amount;
    uom: string;
  }[];
  machines: {
    work_center_id: string;
    code: string;
    name: string;
    state: 'working' | 'paused' | 'idle';
    queue: number;
    jobs: Job[];
    today: { good: Amount; scrap: Amount; downtime_min: Amount };
  }[];
  orders: {
    po_id: string;
    po_no: string;
    product_name: string | null;
    ops_done: number;
    ops_total: number;
    current: Step | null;
    scrap_qty: Amount;
    downtime_min: Amount;
  }[];
};
export const fetchFloorLive = () => api<FloorLive>(`${PATH}/live`);

import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { WorkCenter } from './workCenters';

/** An operation on the board, or the time that maintenance takes of a work centre. */
export type GanttBlock = {
  /** "maintenance", or anything else for an operation. */
  kind: string;
  id: string;
  work_center_id: string;
  start: string;
  end: string;
  name: string;
  po_id?: string | null;
  po_no?: string | null;
  req_no?: string | null;
  status: string;
  late: boolean;
  product_name?: string | null;
  qty?: Amount | null;
  uom?: string | null;
};
/** `type` tells which of the fields are there. */
export type GanttConflict = {
  type: string;
  work_center?: string;
  date?: string;
  load_pct?: Amount;
  po_id?: string;
  po_no?: string;
  product?: string | null;
  shortage?: Amount;
  eta?: string | null;
  work_center_id?: string;
  req_no?: string | null;
};
export type GanttPayload = {
  /** The server's clock. */
  now?: string | null;
  work_centers: WorkCenter[];
  blocks: GanttBlock[];
  conflicts: GanttConflict[];
  links: {
    po_id: string;
    po_no: string;
    so_id: string;
    so_no: string | null;
    customer: string | null;
    due_date: string | null;
    planned_end: string | null;
    at_risk: boolean;
  }[];
  unscheduled: {
    id: string;
    po_no: string;
    product_name: string | null;
    planned_qty: Amount;
    status: string;
    due_date: string | null;
    has_operations: boolean;
  }[];
};

/** What lies between two instants. */
export const fetchGantt = (start: string, end: string, signal?: AbortSignal) =>
  api<GanttPayload>(`/manufacturing/planning/gantt${query({ start, end })}`, { signal });

const later = (instant: string, minutes: number) => new Date(Date.parse(instant) + minutes * 60_000).toISOString();

/** Places all orders anew. Once more it gives the same plan, so a lost answer does no harm. */
export const autoPlan = () => post<{ planned_orders: number }>('/manufacturing/planning/auto', {});

/** Whether an operation still is where the board shows it, also one that takes no time. */
export const isInPlace = async ({ id, start, end, work_center_id }: GanttBlock, signal?: AbortSignal) =>
  (await fetchGantt(later(start, -1), later(end, 1), signal)).blocks.some(
    (one) => one.id === id && Date.parse(one.start) === Date.parse(start) && one.work_center_id === work_center_id,
  );

type Move = { id: string; planned_start: string; work_center_id: string | null };
const move = changesState({
  kind: 'operation_move',
  decides: false,
  of: ({ id, planned_start }: Move) => ({ id, planned_start }),
  read: ({ planned_start }, signal) => fetchGantt(later(planned_start, -1), later(planned_start, 1), signal),
  reached: (there, { id, planned_start, work_center_id }) =>
    !!there?.blocks.some(
      (one) =>
        one.id === id &&
        Date.parse(one.start) === Date.parse(planned_start) &&
        (work_center_id === null || one.work_center_id === work_center_id),
    ),
  send: ({ id, ...body }, signal) =>
    post<unknown>(`/manufacturing/planning/work-orders/${pathId(id)}/move`, body, { signal }),
});
/** Without a work centre it stays where it is. */
export const moveWorkOrder = (id: string, planned_start: string, work_center_id: string | null) =>
  move({ id, planned_start, work_center_id });

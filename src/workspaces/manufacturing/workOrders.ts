import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId } from '@/core/paths';
import { roundQty } from '@/ui/numbers';
import { floorAction } from './shopfloor';

/** An operation of a production order, as the office sees it. */
export type WorkOrder = {
  id: string;
  seq: number;
  name: string;
  status: string;
  work_center_name: string | null;
  planned_qty: Amount;
  done_qty: Amount;
  scrap_qty: Amount;
  operator_name: string | null;
  planned_minutes: Amount;
  work_min: Amount;
  downtime_min?: Amount | null;
  planned_start: string | null;
  planned_end: string | null;
  actual_start: string | null;
  actual_end: string | null;
  labor_cost: Amount | null;
  machine_cost: Amount | null;
  planned_labor_cost: Amount | null;
  planned_machine_cost: Amount | null;
};
export const fetchOrderWorkOrders = (order: string, signal?: AbortSignal) =>
  api<WorkOrder[]>(`/manufacturing/production-orders/${pathId(order)}/work-orders`, { signal });

/** Null leaves a figure as it is. */
type Correction = { minutes: string | null; qty_good: string | null; qty_scrap: string | null; reason: string };
const isSet = (there: Amount, sent: string | null) => sent === null || Number(there) === Number(sent);
const correct = changesState({
  kind: 'operation_correction',
  decides: true,
  of: ({ id, order }: { id: string; order: string; body: Correction }) => ({ id, order }),
  read: async ({ id, order }, signal) =>
    (await fetchOrderWorkOrders(order, signal)).find((one) => one.id === id) ?? null,
  reached: (there, { body }) =>
    !!there &&
    isSet(there.work_min, body.minutes) &&
    isSet(there.done_qty, body.qty_good) &&
    isSet(there.scrap_qty, body.qty_scrap),
  send: ({ id, body }, signal) => post<unknown>(`/manufacturing/work-orders/${pathId(id)}/correct`, body, { signal }),
});
/** `order`: the production order to which the operation belongs. */
export const correctWorkOrder = (order: string, id: string, body: Correction) => correct({ id, order, body });

export type Finish = {
  qty_good: string;
  qty_scrap: string;
  scrap_reason: string | null;
  /** Null: the time that the shop floor has noted, else the planned one. */
  minutes: string | null;
  /** For the finished goods, with the last operation only. */
  lot_no: string | null;
  expiry_date: string | null;
  /** Null: whoever sends it. */
  operator_user_id: string | null;
  operator_name: string | null;
};
type Done = Pick<WorkOrder, 'id' | 'done_qty' | 'scrap_qty'>;
const grown = (there: Amount, before: Amount, by: string) => Number(there) === roundQty(Number(before) + Number(by));
const finish = changesState({
  kind: 'operation_finish',
  decides: true,
  of: ({ before, order }: { order: string; before: Done; body: Finish }) => ({ id: before.id, order }),
  read: async ({ id, order }, signal) =>
    (await fetchOrderWorkOrders(order, signal)).find((one) => one.id === id) ?? null,
  reached: (there, { before, body }) =>
    there?.status === 'done' &&
    grown(there.done_qty, before.done_qty, body.qty_good) &&
    grown(there.scrap_qty, before.scrap_qty, body.qty_scrap),
  send: ({ before, body }) => floorAction(before.id, { action: 'finish', body }),
});
/** Finishes an operation from the office; the quantities come on top of those that it has. */
export const finishOperation = (order: string, { id, done_qty, scrap_qty }: Done, body: Finish) =>
  finish({ order, before: { id, done_qty, scrap_qty }, body });

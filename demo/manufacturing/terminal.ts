/*
 * Sets up the device, pass and operator tables, and returns the functions with which the shop
 * floor routes read and time operations. The time logs are the shared state: `turnTo` closes the
 * open log of a step and may begin another, and the minutes worked are added up from them. Whether
 * a step can start is derived from the other operations of its order each time it is asked. Both
 * the queue of a work center and the view of one operation build on the same common fields.
 */
import type { Company } from '../company';
import { type Ctx, dec, type Row, refuse, sum, uuid } from '../kit';
import { operationsOf, usedOf } from './orders';

// What a terminal of the shop floor knows: who works there, and the operations as he sees them. The switches lie in
// `tables.floorDevices[0]`: after how many minutes nobody is there any more, and how long an operator's pass holds.

const WORKING = ['released', 'material_reserved', 'in_production'];
/**
 * Steps that are paused or running count as left too, not just those waiting.
 */
export const isLeft = ({ status }: Row) => status !== 'done' && status !== 'cancelled';
const isNew = ({ status }: Row) => status === 'pending' || status === 'ready';

/** With their PINs. Two have chosen the same one, so neither gets in. */
export const OPERATORS = [
  ['Əli Səmədov', '1111'],
  ['Samirə Quliyeva', '2222'],
  ['Vüqar Abbasov', '3333'],
  ['Nərgiz Həsənli', '4444'],
  ['İlkin Tağızadə', '4444'],
];

export function terminal({ tables, people }: Company) {
  // Seven hundred and twenty minutes, so a pass holds for twelve hours.
  tables.floorDevices = [{ id: uuid('floor device'), idle_min: 5, pass_min: 12 * 60 }];
  tables.floorPasses = [];
  tables.floorOperators = OPERATORS.map(([name, pin]) => ({
    id: people.find((one) => one.name === name)?.id ?? uuid(`floor operator ${name}`),
    ...{ name, pin },
  }));
  const [settings] = tables.mfgSettings;
  const { productionSteps, productionOrders, floorLogs, workCenters } = tables;

  /** Who works at the terminal; nobody when the call names none. */
  const operatorOf = (c: Ctx): Row | null => {
    // Only a missing token gives null. One that is sent must belong to a pass that has not run
    // out, or the call is refused.
    const token = c.req.header('X-Operator-Token');
    if (!token) return null;
    const pass = tables.floorPasses.find(({ id }) => id === token) ?? refuse(401, 'operator_pass_invalid');
    return Date.parse(pass.expires_at) > Date.now() ? pass : refuse(401, 'operator_pass_expired');
  };

  const logsOf = (step: Row) => floorLogs.filter((log) => log.wo_id === step.id);
  // A running log is one without an end. `turnTo` ends it before it adds the next, which keeps a
  // step from having two open at once.
  const openLog = (step: Row) => logsOf(step).find((log) => log.ended_at === null) ?? null;
  /** Ends what runs, and begins something else. */
  const turnTo = (step: Row, at: string, kind?: string, more: object = {}) => {
    const open = openLog(step);
    // Takes the later of the two times, so a log cannot end before it began: one started at 10:05
    // and closed with a reported 10:00 ends at 10:05 and counts zero minutes. Sorting the text
    // works because the times share one format.
    if (open) open.ended_at = [at, open.started_at].sort().at(-1);
    // Without a kind, the running log is closed and nothing follows it.
    if (!kind) return;
    floorLogs.push({
      id: crypto.randomUUID(),
      ...{ wo_id: step.id, work_center_id: step.work_center_id, kind, operator_name: step.operator_name },
      ...{ started_at: at, ended_at: null, downtime_reason_id: null, ...more },
    });
  };
  // Downtime is left out, and an open log counts up to the present. Work from 08:00 to 08:45 and
  // from 09:00 to 09:30 makes 75 minutes.
  const workedMin = (step: Row) =>
    sum(
      logsOf(step).filter(({ kind }) => kind === 'work'),
      (log) => (Date.parse(log.ended_at ?? new Date().toISOString()) - Date.parse(log.started_at)) / 60_000,
    );

  const orderOf = (step: Row) => productionOrders.find(({ id }) => id === step.po_id) as Row;
  /** The operation before, as long as it has not begun. */
  const blockedBy = (step: Row) => {
    // An earlier operation blocks only while it has not begun; it need not be done. With operation
    // 10 in progress, 20 may start; with 10 still pending, it may not. A step that has itself
    // begun is no longer blocked.
    const [first] = operationsOf(tables, orderOf(step)).filter((one) => isNew(one) && one.seq < step.seq);
    return first && isNew(step) ? { seq: first.seq, name: first.name } : null;
  };
  // True when finishing this step would leave nothing open in the order. The step itself is passed
  // over, since it is still open when this is asked.
  const receives = (step: Row) =>
    settings.auto_receive_on_last_operation &&
    operationsOf(tables, orderOf(step)).every((one) => one === step || !isLeft(one));

  // For a step not yet begun, the stored `pending` or `ready` is ignored and worked out from what
  // blocks it. Other statuses are shown as stored.
  const common = (step: Row) => {
    const { po_no, product_name, uom } = orderOf(step);
    const blocked_by = blockedBy(step);
    return {
      ...{ id: step.id, seq: step.seq, name: step.name, po_no, product_name, uom, blocked_by },
      status: isNew(step) ? (blocked_by ? 'pending' : 'ready') : step.status,
      ...{ done_qty: step.done_qty, scrap_qty: step.scrap_qty, planned_qty: step.planned_qty },
      planned_minutes: step.planned_minutes,
    };
  };
  // A material without an operation belongs to all of them.
  const isHere = (step: Row) => (line: Row) => line.operation_seq === null || line.operation_seq === step.seq;

  /** An operation as the operator works on it. */
  const shown = (step: Row) => {
    // All materials of the order are listed, with `for_this_op` marking those of this step.
    // Cancelled operations are passed over when deciding whether it is the last one.
    const order = orderOf(step);
    const center = workCenters.find(({ id }) => id === step.work_center_id);
    return {
      ...common(step),
      ...{ po_id: order.id, po_status: order.status, product_id: order.product_id },
      ...{ work_center_id: step.work_center_id, work_center_code: center?.code, work_center_name: center?.name },
      operator_name: step.operator_name,
      elapsed_min: dec(workedMin(step), 2),
      open_log: openLog(step),
      is_last_op: !operationsOf(tables, order).some((one) => one.status !== 'cancelled' && one.seq > step.seq),
      finish_moves_stock: isLeft(step) && receives(step),
      ...{ quality_point_id: step.quality_point_id, instructions: step.instructions, doc_url: step.doc_url },
      materials: order.materials
        .filter((line: Row) => line.component_product_id)
        .map((line: Row) => ({
          ...{ material_id: line.id, product_id: line.component_product_id, name: line.component_name, uom: line.uom },
          ...{ required_qty: line.required_qty, issued_qty: line.issued_qty, consumed_qty: usedOf(line) },
          ...{ for_this_op: isHere(step)(line), operation_seq: line.operation_seq },
        })),
      lots: step.lots ?? [],
    };
  };
  // `filter` makes a new array, so the sort does not disturb the order of the table. Steps of
  // orders that are not released, or no longer in work, do not appear.
  const queueOf = (center: Row) => ({
    work_center: { code: center.code, name: center.name },
    items: productionSteps
      .filter((step) => step.work_center_id === center.id && isLeft(step) && WORKING.includes(orderOf(step).status))
      .sort((a, b) => String(a.planned_start).localeCompare(String(b.planned_start)))
      .map((step) => ({
        ...common(step),
        planned_start: step.planned_start,
        startable: blockedBy(step) === null,
        materials: orderOf(step)
          .materials.filter((line: Row) => line.component_product_id && isHere(step)(line))
          .map((line: Row) => ({ name: line.component_name, required_qty: line.required_qty, uom: line.uom })),
      })),
  });
  return { operatorOf, turnTo, workedMin, receives, blockedBy, shown, queueOf };
}

/*
 * Serves one read-only view of the shop floor, worked out from the tables at each request.
 * machineOf gathers the steps and logs of a work centre and passes its running or paused steps to
 * jobOf, which adds the order and the reason for a stop. The counts are taken from those finished
 * machine entries, so the two agree. Orders in production are summed up separately, with the same
 * downtime helper applied to the whole life of the order instead of today.
 */
import type { Company } from '../company';
import { at, day, dayOf, dec, need, type Row, sum } from '../kit';
import { operationsOf } from './orders';

const isAtWork = ({ status }: Row) => status === 'in_progress' || status === 'paused';

/** What every work centre does now, and how far the orders have come. */
export function floorLive({ app, tables }: Company) {
  const { productionOrders, productionSteps, workCenters, floorLogs, downtimeReasons } = tables;
  /** The minutes of standing still, from a moment on. */
  const stopped = (logs: Row[], from = 0) =>
    sum(
      logs.filter((log) => log.kind === 'downtime'),
      (log) =>
        Math.max(0, (Date.parse(log.ended_at ?? new Date()) - Math.max(from, Date.parse(log.started_at))) / 60_000),
    );
  // The order of the step must exist, since its fields are read without a check.
  const jobOf = (step: Row) => {
    const order = productionOrders.find(({ id }) => id === step.po_id) as Row;
    // Only a log with ended_at null tells what goes on now; without one, `since` and the reasons
    // come out as null.
    const log = floorLogs.find((one) => one.wo_id === step.id && one.ended_at === null);
    const reason = downtimeReasons.find(({ id }) => id === log?.downtime_reason_id);
    return {
      ...{ wo_id: step.id, po_id: order.id, po_no: order.po_no, product_name: order.product_name },
      ...{ seq: step.seq, operation: step.name, status: step.status, operator_name: step.operator_name ?? null },
      ...{ since: log?.started_at ?? null, reason_az: reason?.name_az ?? null },
      ...{ reason_ru: reason?.name_ru ?? null, reason_en: reason?.name_en ?? null },
      ...{ done_qty: step.done_qty, planned_qty: step.planned_qty, scrap_qty: step.scrap_qty },
    };
  };
  const machineOf = (center: Row) => {
    const here = productionSteps.filter((one) => one.work_center_id === center.id);
    const jobs = here.filter(isAtWork);
    // A step counts wholly for the day it ended, or for the day it started while it is still open.
    // One that ran from 22:00 to 02:00 gives all its pieces to the second day.
    const today = here.filter((one) => dayOf(one.actual_end ?? one.actual_start) === day());
    // The order must have been released too, so a ready step of an order in another state does not
    // lengthen the queue.
    const isWaiting = (step: Row) =>
      ['pending', 'ready'].includes(step.status) &&
      productionOrders.some(
        ({ id, status }) => id === step.po_id && ['released', 'material_reserved', 'in_production'].includes(status),
      );
    // Logs of all days are passed on, because `stopped` cuts them off at midnight: a stop from
    // 23:30 to 00:45 adds 45 minutes to today.
    const logs = floorLogs.filter((log) => log.work_center_id === center.id);
    // One running job is enough for 'working', even when another at the same centre is paused.
    const works = jobs.some(({ status }) => status === 'in_progress');
    return {
      ...{ work_center_id: center.id, code: center.code, name: center.name },
      state: works ? 'working' : jobs.length > 0 ? 'paused' : 'idle',
      queue: here.filter(isWaiting).length,
      jobs: jobs.map(jobOf),
      today: {
        good: dec(
          sum(today, (one) => one.done_qty),
          3,
        ),
        scrap: dec(
          sum(today, (one) => one.scrap_qty),
          3,
        ),
        downtime_min: dec(stopped(logs, Date.parse(at(0, '00:00'))), 1),
      },
    };
  };

  app.get('/manufacturing/shopfloor/live', (c) => {
    need(c, 'manufacturing.shopfloor');
    const machines = workCenters.filter(({ active }) => active !== false).map(machineOf);
    const count = (state: string) => machines.filter((one) => one.state === state).length;
    // Cancelled steps are dropped here, so they neither raise ops_total nor keep an order from
    // being ready for receipt.
    const orders = productionOrders
      .filter(({ status }) => status === 'in_production')
      .map((order) => ({ order, steps: operationsOf(tables, order).filter(({ status }) => status !== 'cancelled') }));
    const isDone = ({ status }: Row) => status === 'done';
    const named = ({ id, po_no, product_name }: Row) => ({ po_id: id, po_no, product_name });
    // What is left to receive never falls below zero: 30 planned and 32 accepted give 0.
    return c.json({
      counts: { working: count('working'), paused: count('paused'), idle: count('idle') },
      receipts_pending: orders
        .filter(({ steps }) => steps.every(isDone))
        .map(({ order }) => ({
          ...{ ...named(order), uom: order.uom },
          to_receive_qty: dec(Math.max(0, Number(order.planned_qty) - Number(order.accepted_qty)), 3),
        })),
      machines,
      orders: orders.map(({ order, steps }) => {
        // The first step not yet done, in the order operationsOf gives them, or nothing once all
        // are done.
        const current = steps.find((step) => !isDone(step));
        return {
          ...{ ...named(order), ops_done: steps.filter(isDone).length, ops_total: steps.length },
          current: current ? { seq: current.seq, name: current.name } : null,
          scrap_qty: dec(
            sum(steps, (step) => step.scrap_qty),
            3,
          ),
          downtime_min: dec(stopped(floorLogs.filter((log) => steps.some(({ id }) => id === log.wo_id))), 1),
        };
      }),
    });
  });
}

/*
 * Computes two production reports from the tables at each request and stores nothing. The first
 * covers all finished orders and adds the current shortages of open ones; the second is limited to
 * a range of days and draws on time logs, finished steps, orders and checks. Both group rows by a
 * key and divide sums, not averages, so larger orders weigh more. `percent` gives null where there
 * is nothing to divide by, and callers either pass that on or turn it into 0.
 */
import type { Company } from '../company';
import { dayOf, dec, groups, need, type Row, sum } from '../kit';
import { hoursOn } from './calendar';
import { shortages, usedOf } from './orders';

const percent = (part: number, of: number) => (of > 0 ? Number(((part / of) * 100).toFixed(1)) : null);
/**
 * A log that has not ended counts up to the present moment, so figures with running work grow from
 * one request to the next.
 */
const minutesOf = (log: Row) =>
  (Date.parse(log.ended_at ?? new Date().toISOString()) - Date.parse(log.started_at)) / 60_000;

/** How much of what was made has passed its check on receipt. */
const outputCheck = (orders: readonly Row[]) => {
  // Rejects count against the pass rate but scrap does not: 90 accepted and 10 rejected give 90,
  // whatever was scrapped.
  const [pass, fail] = [sum(orders, (one) => one.accepted_qty), sum(orders, (one) => one.rejected_qty)];
  return { kind: 'order_qc', point: null, pass_pct: percent(pass, pass + fail), pass, fail, quarantine: 0, pending: 0 };
};

/** What production has brought and cost, and how the shop floor has worked. */
export function productionReports(company: Company) {
  const { app, tables } = company;
  // A function and not a fixed list, so that each request sees the orders finished by then.
  const finished = () => tables.productionOrders.filter((order) => ['completed', 'closed'].includes(order.status));

  app.get('/manufacturing/reports', (c) => {
    need(c, 'manufacturing.view');
    const orders = finished();
    const [accepted, rejected, scrap] = ['accepted_qty', 'rejected_qty', 'scrap_qty'].map((field) =>
      sum(orders, (order) => order[field]),
    );
    const all = accepted + rejected + scrap;
    // Material lines of the finished orders, without those that name no product, as they could not
    // be grouped by one.
    const materials = orders.flatMap((order) => order.materials.filter((line: Row) => line.component_product_id));
    return c.json({
      quality: {
        ...{ accepted: dec(accepted, 3), rejected: dec(rejected, 3), scrap: dec(scrap, 3) },
        ...{ reject_rate_pct: percent(rejected, all) ?? 0, scrap_rate_pct: percent(scrap, all) ?? 0 },
      },
      by_product: groups(orders, (order) => order.product_id).map(([product_id, rows]) => {
        // Unit cost is total cost over accepted pieces, so rejects and scrap make the good ones
        // dearer: 900 spent for 90 accepted gives 10.0000.
        const [cost, produced] = [sum(rows, (order) => order.total_cost), sum(rows, (order) => order.accepted_qty)];
        return {
          ...{ product_id, product_name: rows[0].product_name, orders: rows.length },
          ...{ cost: dec(cost), produced: dec(produced, 3), unit_cost: produced > 0 ? dec(cost / produced, 4) : null },
          scrap: dec(
            sum(rows, (order) => order.scrap_qty),
            3,
          ),
        };
      }),
      material_variance: groups(materials, (line: Row) => line.component_product_id).map(([product_id, lines]) => {
        // A positive variance means that more was used than required. `usedOf` prefers a recorded
        // consumption to the issued quantity.
        const [planned, actual] = [sum(lines, (line) => line.required_qty), sum(lines, usedOf)];
        return {
          ...{ product_id, product_name: lines[0].component_name },
          ...{ planned: dec(planned, 3), actual: dec(actual, 3), variance: dec(actual - planned, 3) },
        };
      }),
      shortages: tables.productionOrders.flatMap((order) =>
        shortages(company, order).map((line) => ({
          ...{ po_id: order.id, po_no: order.po_no, shortage: line.shortage },
          ...{ product_id: line.component_product_id, product_name: line.component_name },
        })),
      ),
    });
  });

  app.get('/manufacturing/floor-reports', (c) => {
    need(c, 'manufacturing.view');
    // Days are compared as text. An empty start lies before every day and '9999' after the days in
    // use, so a missing bound leaves that side open.
    const { start = '', end = '9999' } = c.req.query();
    // Both bounds are included, and a missing time is outside any range.
    const isIn = (instant: string | null | undefined) => !!instant && dayOf(instant) >= start && dayOf(instant) <= end;
    const { productionSteps, workCenters, floorLogs, downtimeReasons, qualityPoints, qualityChecks } = tables;
    // A log belongs wholly to the day it started on, even if it ran past the end of the range.
    const logs = floorLogs.filter((log) => isIn(log.started_at));
    // Steps are placed by when they ended, while logs go by when they started, so a step and its
    // logs can fall into different ranges.
    const done = productionSteps.filter((one) => one.status === 'done' && isIn(one.actual_end));
    const minutes = (kind: string, center?: Row) =>
      sum(
        logs.filter((log) => log.kind === kind && (!center || log.work_center_id === center.id)),
        minutesOf,
      );
    /** Availability, performance and quality of a work centre, or of all. */
    const oee = (center?: Row) => {
      const here = done.filter((one) => !center || one.work_center_id === center.id);
      const [run, stopped] = [minutes('work', center), minutes('downtime', center)];
      const good = sum(here, (one) => one.done_qty);
      // With 400 minutes run and 100 stopped, availability is 80. If the finished steps were
      // planned at 360 minutes, performance is 90; the minimum caps it at 100 when work was
      // quicker than planned. With 95 good and 5 scrapped, quality is 95.
      const shares = [
        percent(run, run + stopped),
        percent(
          Math.min(
            run,
            sum(here, (one) => one.planned_minutes),
          ),
          run,
        ),
        percent(good, good + sum(here, (one) => one.scrap_qty)),
      ];
      const [availability, performance, quality] = shares;
      // One unknown share makes the whole unknown, where a zero would look like a bad result.
      // Otherwise the shares are multiplied as percentages: 80, 90 and 95 give 68.4.
      const all = shares.includes(null)
        ? null
        : shares.reduce<number>((total, one) => (total * Number(one)) / 100, 100);
      return { oee: all === null ? null : Number(all.toFixed(1)), availability, performance, quality };
    };
    // Centres with no log in the range are left out of the rows.
    const used = workCenters.filter((center) => logs.some((log) => log.work_center_id === center.id));
    const named = ({ id, code, name }: Row) => ({ work_center_id: id, code, name });
    const orders = finished().filter((order) => isIn(order.completed_at));
    // An order without a due date counts as on time, and so does one completed on the due date
    // itself.
    const onTime = orders.filter((order) => !order.due_date || dayOf(order.completed_at) <= order.due_date).length;
    const checks = qualityChecks.filter((one) => isIn(one.created_at));

    return c.json({
      oee: {
        total: oee(),
        rows: used.map((center) => ({
          ...named(center),
          ...oee(center),
          target: center.oee_target_pct,
          run_min: dec(minutes('work', center), 0),
          downtime_min: dec(minutes('downtime', center), 0),
        })),
      },
      on_time: { pct: percent(onTime, orders.length), on_time: onTime, orders: orders.length },
      downtime: groups(
        logs.filter((log) => log.kind === 'downtime'),
        (log) => `${log.downtime_reason_id} ${log.work_center_id}`,
      ).map(([, rows]) => {
        // The rows of a group share reason and work centre, so the first one stands for them all.
        // A reason that is not found gives null names but keeps its minutes.
        const reason = downtimeReasons.find((one) => one.id === rows[0].downtime_reason_id);
        return {
          reason_code: reason?.code ?? null,
          ...{
            reason_az: reason?.name_az ?? null,
            reason_ru: reason?.name_ru ?? null,
            reason_en: reason?.name_en ?? null,
          },
          work_center: workCenters.find((one) => one.id === rows[0].work_center_id)?.name ?? null,
          minutes: dec(sum(rows, minutesOf), 0),
        };
      }),
      load: workCenters
        .filter((one) => one.active)
        .map((center) => {
          // Load goes by the planned start, whatever the status of the step, so steps without a
          // planned start are not counted.
          const planned = productionSteps.filter((one) => one.work_center_id === center.id && isIn(one.planned_start));
          const hours = sum(planned, (one) => one.planned_minutes) / 60;
          // Capacity needs a definite range. Without a start it begins today, and without an end
          // it covers the start day alone. The fixed hour makes the two instants differ by whole
          // days.
          const [from, to] = [start || dayOf(new Date().toISOString()), end === '9999' ? start : end].map((date) =>
            Date.parse(`${date || dayOf(new Date().toISOString())}T08:00:00Z`),
          );
          // Both ends count, so the 1st to the 7th is 6 + 1 = 7 days. The limits keep at least one
          // day when the end lies before the start, and at most 366 for a very long range.
          const days = Array.from({ length: Math.max(1, Math.min(366, (to - from) / 86_400_000 + 1)) }, (_, i) => i);
          // Hours of each day times capacity: 7 days of 8 hours at capacity 2 are 112 available
          // hours, and 56 planned hours are then a load of 50.
          const available = sum(days, (i) => hoursOn(center, from + i * 86_400_000) * center.capacity);
          return {
            ...named(center),
            load_pct: percent(hours, available) ?? 0,
            ...{ planned_hours: dec(hours, 1), available_hours: dec(available, 1) },
          };
        }),
      operators: groups(done, (one) => one.operator_name ?? '').map(([operator, rows]) => {
        // Minutes become hours before dividing: 90 minutes for 30 good pieces are 20.0 per hour.
        // With no time recorded the rate is null.
        const [hours, good] = [sum(rows, (one) => one.work_min) / 60, sum(rows, (one) => one.done_qty)];
        return {
          ...{ operator: operator || null, operations: rows.length },
          ...{ hours: dec(hours, 1), good: dec(good, 3), per_hour: hours > 0 ? dec(good / hours, 1) : null },
          scrap: dec(
            sum(rows, (one) => one.scrap_qty),
            3,
          ),
        };
      }),
      plan_vs_actual: orders.map((order) => {
        const [plan, actual] = [Number(order.planned_total_cost), Number(order.total_cost)];
        return {
          ...{ po_id: order.id, po_no: order.po_no, product_name: order.product_name, qty: order.accepted_qty },
          ...{ plan: dec(plan), actual: dec(actual), diff: dec(actual - plan), diff_pct: percent(actual - plan, plan) },
        };
      }),
      yield: groups(orders, (order) => order.product_id).map(([, rows]) => {
        const good = sum(rows, (order) => order.accepted_qty);
        // Everything made, good or not, is the base of the yield: 90 accepted, 6 rejected and 4
        // scrapped give 90.
        const total = good + sum(rows, (order) => Number(order.rejected_qty) + Number(order.scrap_qty));
        const { product_name } = rows[0];
        return { product_name, yield_pct: percent(good, total), good: dec(good, 3), total: dec(total, 3) };
      }),
      quality: [
        ...(orders.length > 0 ? [outputCheck(orders)] : []),
        ...groups(checks, (one) => one.point_id ?? '').map(([id, rows]) => {
          // Pending checks are left out of the pass rate, but quarantined ones count as not
          // passed: of 10 checks with 2 pending and 6 passed, the rate is 6 / 8 = 75.
          const of = (result: string) => rows.filter((one) => one.result === result).length;
          return {
            ...{ kind: 'point', point: qualityPoints.find((one) => one.id === id)?.name ?? null },
            pass_pct: percent(of('pass'), rows.length - of('pending')),
            ...{ pass: of('pass'), quarantine: of('quarantine'), fail: of('fail'), pending: of('pending') },
          };
        }),
      ],
    });
  });
}

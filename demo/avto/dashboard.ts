/*
 * Reckons the earnings of the dealership for a month or a year from sold cars, delivered work
 * orders and parts. One route gives the summary figures, the other the rows behind a single metric
 * with their totals. Both build on the same helpers, soldIn, ordersIn, partsIn and stockRows, so a
 * change in one of these moves both answers. The handlers keep no results: everything is worked
 * out anew on each request, and both routes demand the right 'avto.costs'.
 */
import type { Company } from '../company';
import { day, dayOf, dec, find, need, notFound, type Row, round2, sum } from '../kit';
import { avtoSettings, daysInStock, IN_STOCK, isAged, landedCost } from './carBook';
import { isClosed, secondsOf, totalsOf } from './workOrders';

/**
 * Two days as text, year first; from belongs to the period and to does not, so neighbouring months
 * share no day.
 */
type Period = { from: string; to: string };
type Totals = Record<string, number | string | null>;
/**
 * What a detail metric gives back. The rows in excluded are shown with the reason but are not part
 * of totals.
 */
type Detail = { columns: string[]; rows: Row[]; excluded?: Row[]; totals: Totals };

/**
 * A percentage with one decimal: 250 of 2000 is 0.125, times 1000 is 125, over 10 is 12.5. A whole
 * of zero gives null rather than Infinity or NaN.
 */
const pctOf = (part: number, whole: number) => (whole ? Math.round((part / whole) * 1000) / 10 : null);
const nameOf = ({ make, model, year }: Row) => [make, model, year].filter(Boolean).join(' ');
const two = (n: number) => String(n).padStart(2, '0');

/** What the dealership has earned, reckoned from its cars, work orders and parts. */
export function dashboard({ app, tables, books }: Company) {
  // Any period other than 'year' is taken as a month. Month 12 ends on 1 January of the next year;
  // month 8 ends at '-09-01', where two keeps the leading zero that text comparison relies on.
  const periodOf = (period: string, month: string): Period => {
    const [year, number] = month.split('-').map(Number);
    if (period === 'year') return { from: `${year}-01-01`, to: `${year + 1}-01-01` };
    return { from: `${month}-01`, to: number === 12 ? `${year + 1}-01-01` : `${year}-${two(number + 1)}-01` };
  };
  // Compares days as text, which follows the calendar because the parts are padded and run from
  // year to day. Something that has no date yet is in no period.
  const isIn = ({ from, to }: Period, at: string | null | undefined) => !!at && dayOf(at) >= from && dayOf(at) < to;

  // A car counts by the day it was sold and needs a sold_price as well, which the handover of a
  // deal sets. A price of zero or none leaves it out.
  const soldIn = (period: Period) =>
    tables.avtoCars
      .filter((car) => car.sold_price && isIn(period, car.timeline?.sold))
      .map((car) => {
        const [revenue, cost] = [Number(car.sold_price), landedCost(car)];
        return { car, revenue, cost, margin: round2(revenue - cost), days: daysInStock(car) };
      });
  const ordersIn = (period: Period) =>
    tables.workOrders.filter((order) => order.stage === 'delivered' && isIn(period, order.delivered_at));
  // Jobs that the customer did not approve, or has not yet, add no hours.
  const approved = (order: Row): Row[] => order.jobs.filter((job: Row) => job.approval === 'approved');
  const hoursOf = (order: Row) => sum(approved(order), (job) => job.norm_hours);
  // Orders of another kind bring 0 here but still count as orders, which is why the average
  // invoice is divided by the orders with income and not by all of them.
  const incomeOf = (order: Row) => (order.kind === 'customer' ? Number(totalsOf(order).total) : 0);
  // This is the cost the product has now, not the one at the time of sale, so a changed cost price
  // also changes the margins of past periods.
  const costOf = (id: string) => Number(find(tables.products, id).cost_price ?? 0);
  const partsIn = (period: Period) => {
    // Counter sales may hold other goods too, so their lines are kept only when the product is
    // among the car parts.
    const parts = new Set(tables.avtoParts.map((part) => part.id));
    const counter = tables.sales
      .filter((sale) => isIn(period, sale.server_ts))
      .flatMap((sale) =>
        (sale.lines as Row[])
          .filter((line) => parts.has(line.product_id))
          .map((line) => ({ ...line, doc: sale.doc_no, at: sale.server_ts, source: 'counter', sum: line.line_total })),
      );
    // Brings parts used in the workshop into the shape of the counter lines, with the quantity
    // that was actually issued and the day the order was delivered.
    const service = ordersIn(period).flatMap((order) =>
      (order.parts as Row[]).map((line) => ({
        ...{ product_id: line.product_id, product_name: line.name, qty: line.issued_qty, doc: order.wo_no },
        ...{ at: order.delivered_at, source: 'service', sum: Number(line.issued_qty) * Number(line.unit_price) },
      })),
    );
    // From here both sources are treated alike. Two pieces at 15 with a cost price of 9 give a
    // revenue of 30, a cost of 18 and a margin of 12.
    return [...counter, ...service].map((line: Record<string, any>) => {
      const cost = round2(costOf(line.product_id) * Number(line.qty));
      return { ...line, revenue: Number(line.sum), cost, margin: round2(Number(line.sum) - cost) } as Record<
        string,
        any
      >;
    });
  };
  /** A part is dead that has lain here for so long and was not taken since. */
  const stockRows = () => {
    // Text for the day that lies dead_stock_days back; the checks below compare days with it as
    // text.
    const limit = day(-avtoSettings(tables).dead_stock_days);
    return tables.avtoParts
      .map((part) => {
        // Stock is kept by location, so a part's quantity is the sum over them. Parts with nothing
        // left are filtered out at the end and count neither as stock nor as dead.
        const qty = sum(tables.locations, ({ id }) => books.stock.qty(part.id, id));
        const moves = tables.stockMoves.filter((move) => move.product_id === part.id);
        const out = moves.filter((move) => move.delta < 0);
        // The day of the earliest move, found by sorting the day texts. A part without moves
        // counts as having come today and so is not dead.
        const since = moves.map((move) => dayOf(move.ts)).sort()[0] ?? day();
        const last_out =
          out
            .map((move) => dayOf(move.ts))
            .sort()
            .at(-1) ?? null;
        // A part is dead when its first move and its last removal both lie before the limit. One
        // that was never taken out has null here, read as '', which sorts before any day; so its
        // age alone decides.
        return {
          part,
          qty,
          value: round2(qty * costOf(part.id)),
          last_out,
          dead: since < limit && (last_out ?? '') < limit,
        };
      })
      .filter((row) => row.qty > 0);
  };
  const deadValue = () =>
    sum(
      stockRows().filter((row) => row.dead),
      (row) => row.value,
    );

  app.get('/avto/dashboard', (c) => {
    need(c, 'avto.costs');
    const month = c.req.query('month') ?? day().slice(0, 7);
    const period = periodOf(c.req.query('period') ?? 'month', month);
    const [sold, orders, parts] = [soldIn(period), ordersIn(period), partsIn(period)];
    const { aged_stock_days, comeback_days } = avtoSettings(tables);
    const [revenue, margin] = [sum(sold, (one) => one.revenue), sum(sold, (one) => one.margin)];
    // Timers of less than a minute are left out, because a job started and stopped by mistake
    // would otherwise push the efficiency far up.
    const jobs = orders.flatMap(approved).filter((job) => secondsOf(job.runs) >= 60);
    const comebacks = orders.filter((order) => order.comeback).length;
    const income = sum(orders, incomeOf);
    const sales = sum(parts, (one) => one.revenue);
    const seconds = sum(jobs, (job) => secondsOf(job.runs));
    // Efficiency sets norm hours, turned into seconds, against the time clocked: 2 norm hours done
    // in 5760 seconds is 7200 / 5760, or 125 percent. The divisor of the average invoice is at
    // least 1, so a period without income gives 0 and not NaN. Aged cars, cars in stock, stock
    // values and special orders show the present state, whatever period was asked for.
    return c.json({
      ...period,
      cars: {
        ...{ sold: sold.length, revenue: dec(revenue), margin: dec(margin), avg_margin_pct: pctOf(margin, revenue) },
        avg_days_in_stock: sold.length ? Math.round(sum(sold, (one) => one.days) / sold.length) : null,
        ...{ aged: tables.avtoCars.filter((car) => isAged(tables, car)).length, aged_days: aged_stock_days },
        in_stock: tables.avtoCars.filter((car) => IN_STOCK.includes(car.stage)).length,
      },
      service: {
        ...{ orders: orders.length, income: dec(income), hours_sold: dec(sum(orders, hoursOf), 1) },
        efficiency_pct: pctOf(sum(jobs, (job) => job.norm_hours) * 3600, seconds),
        avg_invoice: dec(income / Math.max(1, orders.filter((order) => incomeOf(order) > 0).length)),
        ...{ comebacks, comeback_days, comeback_pct: pctOf(comebacks, orders.length) },
      },
      parts: {
        ...{
          revenue: dec(sales),
          margin_pct: pctOf(
            sum(parts, (one) => one.margin),
            sales,
          ),
        },
        ...{ stock_value: dec(sum(stockRows(), (one) => one.value)), dead_stock_value: dec(deadValue()) },
        special_orders: tables.workOrders.filter((order) => !isClosed(order) && order.stage === 'waiting_parts').length,
      },
      monthly: Array.from({ length: 12 }, (_, i) => {
        // The chart covers the twelve months of the year in the asked month, also when the period
        // is a single month.
        const of = periodOf('month', `${month.slice(0, 4)}-${two(i + 1)}`);
        return {
          month: i + 1,
          cars: dec(sum(soldIn(of), (one) => one.margin)),
          service: dec(sum(ordersIn(of), incomeOf)),
          parts: dec(sum(partsIn(of), (one) => one.margin)),
        };
      }),
    });
  });

  // The keys are the metric names in the address of the detail route. Entries that take no period,
  // aged and stock, describe the present state.
  const DETAILS: Record<string, (period: Period) => Detail> = {
    cars: (period) => {
      const sold = soldIn(period);
      const of = (name: 'revenue' | 'cost' | 'margin') => sum(sold, (one) => one[name]);
      return {
        columns: ['car', 'date', 'revenue', 'cost', 'margin', 'pct'],
        rows: sold.map(({ car, revenue, cost, margin }) => ({
          ...{ id: car.id, car: nameOf(car), date: dayOf(car.timeline.sold), link: `/avto/vehicles/${car.id}` },
          ...{ revenue, cost, margin, pct: pctOf(margin, revenue) },
        })),
        totals: {
          ...{ count: sold.length, revenue: of('revenue'), cost: of('cost'), margin: of('margin') },
          pct: pctOf(of('margin'), of('revenue')),
        },
      };
    },
    stock_days: (period) => {
      const sold = soldIn(period);
      // Summed apart from the average so that both can be shown; the average is rounded to whole
      // days and is null when nothing was sold.
      const days_sum = sum(sold, (one) => one.days);
      return {
        columns: ['car', 'bought', 'date', 'days'],
        rows: sold.map(({ car, days }) => ({
          ...{ id: car.id, car: nameOf(car), bought: car.purchase_date, date: dayOf(car.timeline.sold), days },
          link: `/avto/vehicles/${car.id}`,
        })),
        totals: { days_sum, count: sold.length, avg: sold.length ? Math.round(days_sum / sold.length) : null },
      };
    },
    aged: () => {
      // Lists every car in stock, not just the aged ones, and marks the aged with a flag that the
      // total then counts.
      const cars = tables.avtoCars.filter((car) => IN_STOCK.includes(car.stage));
      const rows = cars.map((car) => ({
        ...{ id: car.id, car: nameOf(car), stage: car.stage, bought: car.purchase_date, days: daysInStock(car) },
        ...{ aged: isAged(tables, car), link: `/avto/vehicles/${car.id}` },
      }));
      const aged = rows.filter((row) => row.aged).length;
      const totals = { aged_days: avtoSettings(tables).aged_stock_days, aged, count: rows.length };
      return { columns: ['car', 'stage', 'bought', 'days', 'aged'], rows, totals };
    },
    orders: (period) => {
      const orders = ordersIn(period);
      // The number of orders with income, which divides the average invoice; with none of them the
      // average is null.
      const [income, billed] = [sum(orders, incomeOf), orders.filter((order) => incomeOf(order) > 0).length];
      const comebacks = orders.filter((order) => order.comeback).length;
      return {
        columns: ['doc', 'customer', 'date', 'kind', 'hours', 'invoice', 'comeback'],
        rows: orders.map((order) => ({
          ...{
            id: order.id,
            doc: order.wo_no,
            customer: order.customer?.name ?? null,
            date: dayOf(order.delivered_at),
          },
          ...{ kind: order.kind, hours: hoursOf(order), invoice: incomeOf(order), comeback: order.comeback },
          link: `/avto/service/orders/${order.id}`,
        })),
        totals: {
          ...{ count: orders.length, hours: sum(orders, hoursOf), income, billed, comebacks },
          ...{ avg_invoice: billed ? round2(income / billed) : null, comeback_pct: pctOf(comebacks, orders.length) },
          comeback_days: avtoSettings(tables).comeback_days,
        },
      };
    },
    efficiency: (period) => {
      const all = ordersIn(period).flatMap((order) =>
        approved(order).map((job) => {
          const seconds = secondsOf(job.runs);
          // Dividing by 36 gives hundredths of an hour: 5000 seconds are 138.9, rounded to 139, so
          // 1.39 hours.
          const [norm, actual] = [Number(job.norm_hours), Math.round(seconds / 36) / 100];
          // The first reason that fits wins: an unfinished job is 'not_done' even if it has no
          // timer either. A finished job with 45 seconds is 'short_timer', and from 60 seconds on
          // the reason is null and the job counts.
          const reason =
            job.work_status !== 'done' ? 'not_done' : !seconds ? 'no_timer' : seconds < 60 ? 'short_timer' : null;
          const link = `/avto/service/orders/${order.id}`;
          return { id: job.id, job: job.name, doc: order.wo_no, norm, actual, pct: pctOf(norm, actual), link, reason };
        }),
      );
      const rows = all.filter((row) => !row.reason);
      // The percentage in the totals comes from these two sums, so long jobs weigh more than short
      // ones; it is not the mean of the rows' percentages.
      const [norm, actual] = [sum(rows, (row) => row.norm), round2(sum(rows, (row) => row.actual))];
      const excluded = all.filter((row) => row.reason);
      return {
        columns: ['job', 'doc', 'norm', 'actual', 'pct'],
        rows,
        excluded,
        totals: { norm, actual, pct: pctOf(norm, actual) },
      };
    },
    parts_sales: (period) => {
      const lines = partsIn(period);
      // Rounded after adding, since sums of fractions can leave tiny remainders.
      const of = (name: string) => round2(sum(lines, (line) => line[name]));
      // The row id is just the position in this list and changes with the period, so it must not
      // be kept as a reference to a sale.
      return {
        columns: ['part', 'doc', 'date', 'source', 'qty', 'revenue', 'cost', 'margin'],
        rows: lines.map((line, i) => ({
          ...{ id: String(i), part: line.product_name, doc: line.doc, date: dayOf(line.at), source: line.source },
          ...{ qty: Number(line.qty), revenue: line.revenue, cost: line.cost, margin: line.margin },
          link: `/avto/parts/${line.product_id}`,
        })),
        totals: {
          revenue: of('revenue'),
          cost: of('cost'),
          margin: of('margin'),
          pct: pctOf(of('margin'), of('revenue')),
        },
      };
    },
    stock: () => {
      // The part object is taken out of the row and replaced by its id and the product's name,
      // while quantity, value and the dead flag pass through.
      const rows = stockRows().map(({ part, ...row }) => ({
        ...{ id: part.id, part: find(tables.products, part.id).name_az, ...row, link: `/avto/parts/${part.id}` },
      }));
      const totals = {
        value: sum(rows, (row) => row.value),
        dead_days: avtoSettings(tables).dead_stock_days,
        dead_value: deadValue(),
      };
      return { columns: ['part', 'qty', 'value', 'last_out', 'dead'], rows, totals };
    },
  };
  app.get('/avto/dashboard/detail/:metric', (c) => {
    need(c, 'avto.costs');
    const reckon = DETAILS[c.req.param('metric')] ?? notFound();
    const period = periodOf(c.req.query('period') ?? 'month', c.req.query('month') ?? day().slice(0, 7));
    // The empty list comes first, so every metric has excluded in its answer and efficiency
    // overrides it with its own.
    return c.json({ excluded: [], ...reckon(period) });
  });
}

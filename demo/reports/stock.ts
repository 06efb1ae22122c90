import type { Company } from '../company';
import { allMovements } from '../inventory/movements';
import { stockList } from '../inventory/stock';
import { type Ctx, day, dayOf, dec, groups, need, type Row, round2, sum } from '../kit';
import type { Person } from '../people';
import { askedDays, between, linesOf, sold, tradeIn } from './trade';

const WEEKS = 28; // days over which a rate of sales is taken
const daysSince = (date: string) => Math.round((Date.parse(day()) - Date.parse(date)) / 86_400_000);

/** How often each product was sold lately, and when last. */
export function salesRates(company: Company) {
  const lines = linesOf(sold(tradeIn(company, between('0000', day()))));
  const recent = day(-WEEKS);
  const rates = new Map<string, { daily: number; last: string }>();
  for (const { product_id, qty, paper } of lines) {
    const known = rates.get(product_id) ?? { daily: 0, last: '' };
    if (paper.date > recent) known.daily += qty / WEEKS;
    if (paper.date > known.last) known.last = paper.date;
    rates.set(product_id, known);
  }
  return rates;
}

/** What moves, what runs out, what is missing and what nobody buys. */
export function stockReports(company: Company) {
  const { app, tables, books } = company;
  const costs = () => new Map(tables.products.map((one) => [one.id, Number(one.cost_price ?? 0)]));

  app.get('/reports/inventory-movements', (c) => {
    const me = need(c, 'reports.view') as Person;
    const { has } = askedDays(c);
    const { location_id, direction, reason } = c.req.query();
    const cost = costs();
    const rows = allMovements(tables, books, me)
      .map((row: Row): Row => ({ ...row, worth: round2(Number(row.qty) * (cost.get(row.product_id) ?? 0)) }))
      .filter(
        (row) =>
          has(dayOf(row.ts)) &&
          (!location_id || row.location_id === location_id) &&
          (!direction || row.direction === direction) &&
          (!reason ||
            row.reason === (reason === 'stocktake' ? 'stock_count' : reason) ||
            row.reason.startsWith(`${reason}_`)),
      );
    const part = (some: readonly Row[], way: string, of: string, digits: number) =>
      dec(
        sum(
          some.filter((row) => row.direction === way),
          (row) => row[of],
        ),
        digits,
      );
    const flow = (some: readonly Row[]) => ({
      in_qty: part(some, 'in', 'qty', 3),
      out_qty: part(some, 'out', 'qty', 3),
      in_value: part(some, 'in', 'worth', 2),
      out_value: part(some, 'out', 'worth', 2),
    });
    const all = flow(rows);
    return c.json({
      totals: { movements_count: rows.length, ...all, net_value: dec(Number(all.in_value) - Number(all.out_value)) },
      by_reason: groups(rows, (row) => row.reason).map(([code, own]) => ({
        reason: code,
        count: own.length,
        ...flow(own),
      })),
      by_location: groups(rows, (row) => row.location_id).map(([id, own]) => ({
        location_id: id,
        name: own[0].location_name,
        count: own.length,
        ...flow(own),
      })),
      top_products: groups(rows, (row) => row.product_id)
        .map(([product_id, own]) => ({
          product_id,
          name_az: own[0].product_name,
          barcode: tables.products.find((one) => one.id === product_id)?.barcode ?? null,
          ...flow(own),
          worth: sum(own, (row) => row.worth),
        }))
        .sort((a, b) => b.worth - a.worth)
        .slice(0, 15)
        .map(({ worth: _, ...row }) => row),
      recent: rows.slice(0, 50).map((row) => ({
        id: row.id,
        product_name: row.product_name,
        ts: row.ts,
        location_name: row.location_name,
        reason: row.reason,
        direction: row.direction,
        qty: row.qty,
        ref_doc_no: row.ref_doc_no,
        counterparty: row.counterparty ?? null,
        note: row.note ?? null,
        user_phone: me.phone,
      })),
    });
  });

  const places = (c: Ctx) => {
    need(c, 'reports.view');
    const place = c.req.query('location_id');
    return stockList(tables).filter((row) => !place || row.location_id === place);
  };
  const named = ({ product_id, product_name, barcode, location_name, qty_on_hand }: Row) => ({
    product_id,
    name_az: product_name,
    barcode,
    location_name,
    qty_on_hand,
  });
  app.get('/reports/low-stock', (c) => {
    const rates = salesRates(company);
    const rows = places(c)
      .filter((row) => row.stock_status === 'low_stock')
      .map((row) => {
        const daily = rates.get(row.product_id)?.daily ?? 0;
        return {
          ...named(row),
          reorder_threshold: row.reorder_threshold,
          sales_velocity: dec(daily, 3),
          days_remaining: daily > 0 ? Math.floor(row.qty_on_hand / daily) : null,
        };
      })
      .sort((a, b) => (a.days_remaining ?? 9999) - (b.days_remaining ?? 9999));
    return c.json({ rows });
  });
  app.get('/reports/negative-stock', (c) =>
    c.json({
      rows: places(c)
        .filter((row) => row.qty_on_hand < 0)
        .map(named),
    }),
  );
  app.get('/reports/slow-moving', (c) => {
    const rates = salesRates(company);
    const cost = costs();
    const idle = Number(c.req.query('days_no_sale')) || 30;
    const rows = places(c)
      .filter((row) => row.qty_on_hand > 0)
      .map((row) => {
        const last = rates.get(row.product_id)?.last ?? null;
        return {
          ...named(row),
          stock_value: dec(row.qty_on_hand * (cost.get(row.product_id) ?? 0)),
          last_sale_date: last,
          days_without_sale: last && daysSince(last),
        };
      })
      .filter((row) => row.days_without_sale === null || Number(row.days_without_sale) >= idle)
      .sort((a, b) => Number(b.stock_value) - Number(a.stock_value));
    return c.json({ rows });
  });
}

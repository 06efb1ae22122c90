/*
 * Compares expected demand with stock and open orders, and turns what is lacking into production
 * orders, purchase orders and draft transfers. weeksOf gives the weekly balance of one product;
 * requirements starts from those weeks and follows the recipes down to bought materials, using up
 * pools that live for one run. A run is not stored: the create route calculates it again and picks
 * suggestions by key. A second, simpler path checks stock against reorder rules, and both paths
 * order through buy.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { body, day, dayOf, dec, need, nextNo, now, type Row, refuse, sum } from '../kit';
import { newPurchaseOrder } from '../purchasing/orders';
import { recipeFor } from './costs';
import { type Made, madeId } from './goods';
import { comingOf, newProductionOrder } from './orders';
import { sees } from './rights';

type Tables = Company['tables'];

/** How much is usually sold in a week. */
const USUAL: Partial<Record<Made, number>> = { paxlava: 14, sekerbura: 20, gift: 4 };
const LEAD = 3; // days to make or to buy

/**
 * getUTCDay gives 0 for Sunday, so (day + 6) % 7 is the number of days since Monday: 0 for Monday,
 * 2 for Wednesday, 6 for Sunday.
 */
const mondayOf = (date: string) => {
  const at = new Date(`${date}T00:00:00Z`);
  at.setUTCDate(at.getUTCDate() - ((at.getUTCDay() + 6) % 7));
  return at.toISOString().slice(0, 10);
};
/**
 * Counts in UTC, where a day is 86,400,000 ms long, so a clock change cannot shift the date.
 * Negative days go back.
 */
const plus = (date: string, days: number) =>
  new Date(Date.parse(`${date}T00:00:00Z`) + days * 86_400_000).toISOString().slice(0, 10);
const notPast = (date: string) => (date < day() ? day() : date);
/**
 * A week belongs to the year of its Thursday. If that is the second day of a new year, the result
 * is ceil((1 + 1) / 7) = 1, although the Monday still lies in the old year.
 */
function weekNo(monday: string) {
  const thursday = new Date(`${plus(monday, 3)}T00:00:00Z`);
  return Math.ceil(((thursday.getTime() - Date.UTC(thursday.getUTCFullYear(), 0, 1)) / 86_400_000 + 1) / 7);
}

/** The plan of a product, week by week. */
function weeksOf({ tables, books }: Company, product: Row, count: number) {
  const { forecasts, reorderRules, productionOrders, salesOrders, locations } = tables;
  const [usual] = Object.entries(USUAL).flatMap(([key, qty]) => (madeId(key as Made) === product.id ? qty : []));
  const on_hand = round3(sum(locations, (place) => books.stock.qty(product.id, place.id)));
  // The highest min_level among the rules of the product counts, whatever their location; they are
  // not added up. The leading 0 gives the result when there is no rule.
  const safety = Math.max(
    0,
    ...reorderRules.filter((r) => r.product_id === product.id).map((r) => Number(r.min_level)),
  );
  // The balance never includes suggestions, so what earlier weeks suggested is subtracted from
  // later ones. With 10 on hand, a safety of 6 and 14 needed a week, the balance goes to -4 and
  // -18, and the suggestions are 10 and then 6 + 18 - 10 = 14.
  let [balance, suggestedSoFar] = [on_hand, 0];
  const weeks = Array.from({ length: count }, (_, i) => {
    const week_start = plus(mondayOf(day()), i * 7);
    // The first week also takes every earlier date, so overdue orders still count. A missing date
    // belongs to no week.
    const isIn = (date: string | null | undefined) =>
      !!date && date < plus(week_start, 7) && (date >= week_start || i === 0);
    // The match is on the exact day, so a typed forecast has to be stored under the Monday of its
    // week. A typed zero holds, since ?? passes over null and undefined alone.
    const typed = forecasts.find((row) => row.product_id === product.id && row.week_start === week_start);
    const forecast = Number(typed?.qty ?? usual ?? 0);
    const confirmed = sum(
      salesOrders.filter((order) => ['confirmed', 'preparing'].includes(order.status) && isIn(order.delivery_date)),
      (order) =>
        sum(
          order.lines.filter((line: Row) => line.product_id === product.id),
          (line: Row) => line.qty,
        ),
    );
    // An order without a due date counts in the week of its planned end, and with neither date in
    // the current week.
    const scheduled = sum(
      productionOrders.filter(
        (order) => order.product_id === product.id && isIn(order.due_date ?? (dayOf(order.planned_end) || day())),
      ),
      comingOf,
    );
    // Confirmed orders use up the forecast instead of adding to it: a forecast of 14 with 9
    // confirmed takes 14 away, with 20 confirmed it takes 20.
    balance = round3(balance + scheduled - Math.max(forecast, confirmed));
    const suggested = Math.max(0, round3(safety - balance - suggestedSoFar));
    suggestedSoFar += suggested;
    return {
      ...{ week_start, week_no: weekNo(week_start), forecast_manual: typed !== undefined },
      ...{ forecast: dec(forecast, 3), confirmed: dec(confirmed, 3), scheduled: dec(scheduled, 3) },
      ...{ safety: dec(safety, 3), projected: dec(balance, 3), suggested: dec(suggested, 3) },
    };
  });
  return { on_hand: dec(on_hand, 3), weeks };
}
/** What the company makes to sell. */
const sold = (tables: Tables) =>
  tables.products.filter((one) => Number(one.sale_price) > 0 && recipeFor(tables, one.id) !== undefined);

/**
 * What a product can still give during a run: stock at the main location, amounts already on
 * order, and stock in other warehouses. The figures go down as needs are met.
 */
type Pool = { stock: number; coming: number; elsewhere: number };
type Suggestion = Row & { product: Row; from?: string };

/** What has to be made, bought and fetched for the coming weeks, over all levels of the recipes. */
function requirements(company: Company, count: number): Suggestion[] {
  const { tables, books } = company;
  const { locations, purchaseOrders, stockTransfers, suppliers, products, mfgSettings } = tables;
  const main = mfgSettings[0].default_source_location_id;
  const others = locations.filter((one) => one.active && one.location_type === 'warehouse' && one.id !== main);
  // One pool for each product, filled at first use and shared by all recipes of the run, so a
  // material needed in two places is not promised twice. Products asked for earlier are served
  // first.
  const pools = new Map<string, Pool>();
  const poolOf = ({ id }: Row): Pool => {
    const known = pools.get(id);
    if (known) return known;
    const bought = purchaseOrders
      .filter((order) => ['draft', 'confirmed'].includes(order.status))
      .flatMap((order) => order.lines as Row[])
      .filter((line) => line.product_id === id);
    // The create route saves its transfers as drafts to the main location, so the next run finds
    // them here and does not ask for the same goods again.
    const fetched = stockTransfers.filter(
      (row) => row.status === 'draft' && row.product_id === id && row.to_location_id === main,
    );
    const made = tables.productionOrders.filter((order) => order.product_id === id);
    // Negative stock counts as nothing. Goods on a draft transfer count as coming and are
    // therefore taken off elsewhere; that can fall below zero, which take treats as empty.
    const pool = {
      stock: Math.max(0, books.stock.qty(id, main)),
      coming: sum(bought, (line) => line.remaining_qty) + sum(fetched, (row) => row.qty) + sum(made, comingOf),
      elsewhere: sum(others, (place) => Math.max(0, books.stock.qty(id, place.id))) - sum(fetched, (row) => row.qty),
    };
    pools.set(id, pool);
    return pool;
  };

  const found: Suggestion[] = [];
  // Meets a need from stock first, then from what is on order. The rest is fetched or bought for a
  // product without a recipe, and produced for one with a recipe, whose components are then asked
  // for in the same way.
  const ask = (product: Row, wanted: number, need_date: string, level: number, path: string) => {
    const pool = poolOf(product);
    let left = round3(wanted);
    // Lowers the pool and the open need together. With 50 left and 20 in stock it returns 20, and
    // leaves 30 to find and an empty pool.
    const take = (from: keyof Pool) => {
      const taken = round3(Math.min(left, Math.max(0, pool[from])));
      [pool[from], left] = [pool[from] - taken, round3(left - taken)];
      return taken;
    };
    const tell = (action: string, qty: number, more: object = {}) => {
      if (qty <= 0) return;
      const start_date = ['in_stock', 'on_order'].includes(action) ? null : notPast(plus(need_date, -LEAD));
      // The key joins the path through the recipes and the action. It depends on the order of the
      // recipe lines, not on quantities, so the create route can find the same suggestion again.
      found.push({
        ...{ id: `${path}:${action}`, key: `${path}:${action}`, level, product, action },
        ...{ need_date: notPast(need_date), start_date },
        ...{ product_name: product.name_az, qty: dec(qty, 3), uom: product.unit, ...more },
      });
    };
    const own = recipeFor(tables, product.id);
    tell('in_stock', take('stock'));
    const coming = take('coming');
    tell('on_order', coming);
    if (!own) {
      const from = others.find((place) => books.stock.qty(product.id, place.id) > 0)?.id;
      tell('transfer', take('elsewhere'), { from });
      // Without a supplier the purchase is still suggested, with null as supplier_id; the create
      // route then reports it as skipped.
      const supplier = suppliers.find((one) => one.id === supplierOf(tables, product));
      tell('buy', left, { supplier_id: supplier?.id ?? null, supplier_name: supplier?.name ?? null });
      return;
    }
    tell('produce', left);
    // Counts in batches of the recipe, and fractions are allowed: 10 coming and 20 left with an
    // output of 8 make 3.75 batches. An output of zero is read as 1.
    const made = (coming + left) / (Number(own.output_qty) || 1); // what is ordered already still needs its materials
    // The depth limit ends the recursion even if a recipe contains itself.
    if (made === 0 || level > 6) return;
    for (const [i, line] of (own.lines as Row[]).entries()) {
      const part = products.find((one) => one.id === line.component_product_id);
      // For 2 units a batch, 3.75 batches and 4 percent wastage this is 2 × 3.75 × 1.04 = 7.8.
      const much = Number(line.qty) * made * (1 + Number(line.wastage_pct) / 100);
      // Each level down is needed LEAD days earlier. The date is passed on as calculated, and tell
      // moves it to today if it is past. The line index keeps two lines with the same component
      // apart.
      if (part) ask(part, much, plus(need_date, -LEAD), level + 1, `${path}.${i}`);
    }
  };
  for (const product of sold(tables)) {
    const { weeks } = weeksOf(company, product, count);
    const wanted = sum(weeks, (week) => Math.max(Number(week.forecast), Number(week.confirmed)));
    // The whole need of the period is dated to the first week with a suggestion, or to the first
    // week if there is none.
    const short = weeks.find((week) => Number(week.suggested) > 0) ?? weeks[0];
    // Safety stock is added once, not for every week: 8 weeks of 14 and a safety of 6 ask for 118.
    ask(product, wanted + Number(weeks[0].safety), short.week_start, 0, product.id);
  }
  return found;
}
/**
 * A rule that names a supplier goes before the supplier of the product itself.
 */
const supplierOf = ({ reorderRules }: Tables, product: Row): string | null =>
  reorderRules.find((rule) => rule.product_id === product.id && rule.preferred_supplier_id)?.preferred_supplier_id ??
  product.preferred_supplier_id ??
  null;

/** One purchase order a supplier. Gives how many there are. */
function buy(tables: Tables, wanted: { supplier: string; product_id: string; qty: number }[]): number {
  const suppliers = [...new Set(wanted.map((one) => one.supplier))];
  for (const supplier_id of suppliers) {
    // Two needs for the same product stay two lines of the order.
    newPurchaseOrder(tables, {
      supplier_id,
      location_id: tables.mfgSettings[0].default_source_location_id,
      lines: wanted
        .filter((one) => one.supplier === supplier_id)
        .map(({ product_id, qty }) => ({ product_id, qty, unit_cost: null })),
    });
  }
  return suppliers.length;
}

/** How much of what will be needed, and the documents that follow. */
export function demand(company: Company) {
  const { app, tables, books } = company;
  const { products, locations, suppliers, reorderRules, forecasts } = tables;

  app.get('/manufacturing/mps', (c) => {
    sees(c);
    const { weeks = '8', product_id } = c.req.query();
    const rows = sold(tables).filter((one) => !product_id || one.id === product_id);
    return c.json({
      rows: rows.map((one) => ({
        ...{ product_id: one.id, product_name: one.name_az, uom: one.unit },
        ...weeksOf(company, one, Number(weeks)),
      })),
    });
  });
  app.put('/manufacturing/mps/forecast', async (c) => {
    need(c, 'manufacturing.plan');
    const { items = [] } = await body(c);
    // All items are checked before the first is stored, so a bad one leaves the forecasts as they
    // were. The negated comparison also catches text that is not a number, as NaN >= 0 is false.
    if (items.some((one: Row) => one.qty !== null && !(Number(one.qty) >= 0))) {
      refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
    }
    // Replaces the stored value. A null quantity just removes it, and the plan falls back to the
    // usual amount.
    for (const { product_id, week_start, qty } of items) {
      const at = forecasts.findIndex((row) => row.product_id === product_id && row.week_start === week_start);
      if (at >= 0) forecasts.splice(at, 1);
      if (qty !== null) forecasts.push({ id: crypto.randomUUID(), product_id, week_start, qty });
    }
    return c.json({ saved: items.length });
  });

  app.get('/manufacturing/mrp/run', (c) => {
    sees(c);
    const suggestions = requirements(company, Number(c.req.query('weeks')) || 8);
    const counts: Record<string, number> = {};
    for (const { action } of suggestions) counts[action] = (counts[action] ?? 0) + 1;
    return c.json({ suggestions: suggestions.map(({ id: _, product: __, from: ___, ...one }) => one), counts });
  });
  app.post('/manufacturing/mrp/create', async (c) => {
    const me = need(c, 'manufacturing.plan');
    const { weeks, keys = [] } = await body(c);
    // Calculated on the current data, so a key that no longer comes up is ignored and the
    // quantities may differ from those seen before.
    const chosen = requirements(company, weeks).filter((one) => keys.includes(one.key));
    const of = (action: string) => chosen.filter((one) => one.action === action);
    const [made, bought, fetched] = [of('produce'), of('buy'), of('transfer')];
    const skipped = bought.filter((one) => !one.supplier_id).map(({ key }) => ({ key, reason: 'no_supplier' }));
    for (const { product, qty, need_date } of made) {
      newProductionOrder(tables, {
        ...{ product_id: product.id, planned_qty: Number(qty), created_by: me.id },
        due_date: need_date,
      });
    }
    for (const { product, qty, from } of fetched) {
      tables.stockTransfers.unshift({
        id: crypto.randomUUID(),
        doc_no: nextNo(tables.stockTransfers, 'KC'),
        ...{ status: 'draft', transfer_date: day(), product_id: product.id, qty, note: null },
        ...{ from_location_id: from, to_location_id: tables.mfgSettings[0].default_source_location_id },
        ...{ created_by_name: me.name, created_at: now(), confirmed_at: null },
      });
    }
    const purchase_orders = buy(
      tables,
      bought
        .filter((one) => one.supplier_id)
        .map(({ product, qty, supplier_id }) => ({ supplier: supplier_id, product_id: product.id, qty: Number(qty) })),
    );
    return c.json({ production_orders: made.length, purchase_orders, transfers: fetched.length, skipped });
  });

  // ---------------------------------------------------------------- rules for what is kept in stock

  const nameIn = (rows: Row[], id: string | null, field = 'name') => rows.find((one) => one.id === id)?.[field] ?? null;
  const rule = (row: Row) => ({
    ...row,
    product_name: nameIn(products, row.product_id, 'name_az'),
    location_name: nameIn(locations, row.location_id),
    supplier_name: nameIn(suppliers, row.preferred_supplier_id),
  });
  // One open order with the product is enough, whatever its quantity or location.
  const ordered = (row: Row) =>
    tables.purchaseOrders.some(
      (order) =>
        ['draft', 'confirmed'].includes(order.status) &&
        order.lines.some((line: Row) => line.product_id === row.product_id),
    );
  const needs = () =>
    reorderRules.flatMap((row) => {
      // A rule without a location is measured against the stock of all locations together.
      const places = row.location_id ? [{ id: row.location_id }] : locations;
      const there = round3(sum(places, (place) => books.stock.qty(row.product_id, place.id)));
      // Stock equal to the minimum is still enough. Below it, the suggestion fills up to the
      // maximum: 12 there and a maximum of 40 give 28.
      if (there >= Number(row.min_level)) return [];
      const suggested_qty = dec(Math.max(0, Number(row.max_level) - there), 3);
      return [
        { ...rule(row), rule_id: row.id, on_hand: dec(there, 3), has_open_po: ordered(row), suggested_qty } as Row,
      ];
    });

  app.get('/manufacturing/mrp', (c) => {
    sees(c);
    const rows = needs();
    return c.json({ tracked: reorderRules.length, below_min: rows.length, rows });
  });
  app.post('/manufacturing/mrp/generate-pos', async (c) => {
    need(c, 'po.write');
    const { rule_ids = [] } = await body(c);
    // Needs are worked out again here, so a rule that has been satisfied in the meantime orders
    // nothing, and an open purchase order keeps a repeated request from ordering twice.
    const wanted = needs().filter(
      (row) => rule_ids.includes(row.rule_id) && row.preferred_supplier_id && !row.has_open_po,
    );
    const count = buy(
      tables,
      wanted.map((row) => ({
        ...{ supplier: row.preferred_supplier_id, product_id: row.product_id, qty: Number(row.suggested_qty) },
      })),
    );
    return c.json({ count });
  });
  app.get('/manufacturing/reorder-rules', (c) => c.json((sees(c), reorderRules.map(rule))));
  app.post('/manufacturing/reorder-rules', async (c) => {
    need(c, 'manufacturing.settings.manage');
    const row = { id: crypto.randomUUID(), ...(await body(c)) } as Row;
    if (!products.some((one) => one.id === row.product_id)) refuse(404, 'product_not_found', 'Məhsul tapılmadı.');
    reorderRules.push(row);
    return c.json(rule(row), 201);
  });
  app.delete('/manufacturing/reorder-rules/:id', (c) => {
    need(c, 'manufacturing.settings.manage');
    const at = reorderRules.findIndex((row) => row.id === c.req.param('id'));
    if (at >= 0) reorderRules.splice(at, 1);
    return c.body(null, at >= 0 ? 204 : 404);
  });
}

import type { Company } from '../company';
import { crmBook } from '../crm/book';
import {
  at,
  body,
  type Ctx,
  day,
  dec,
  done,
  find,
  groups,
  may,
  need,
  type Row,
  refuse,
  round2,
  search,
  sum,
} from '../kit';
import { newPurchaseOrder } from '../purchasing/orders';
import { sheet } from '../sheet';
import { ASSORTMENT, type Paper } from '../tax/trade';
import { askedDays, between, type Days, linesOf, netOf, type SoldLine, sold, tradeIn } from './trade';

const READS = ['reports.view', 'report.sales.product'];
const COST = 'inventory.cost.view';
const DAY = 86_400_000;
const shift = (date: string, days: number) => new Date(Date.parse(date) + days * DAY).toISOString().slice(0, 10);
const monthAfter = (month: string, n: number) => {
  const [year, of] = month.split('-').map(Number);
  return new Date(Date.UTC(year, of - 1 + n, 1)).toISOString().slice(0, 7);
};
/** The last day on which some lines were sold. */
const lastOf = (some: readonly SoldLine[]): string | null =>
  some
    .map((line) => line.paper.date)
    .sort()
    .at(-1) ?? null;
const share = (part: number, whole: number) => (whole ? round2((part / whole) * 100) : null);
const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;

/** What each product earns, how that has changed, and what to do about it. */
export function productMargin(company: Company) {
  const { app, tables, people } = company;
  const { products, categories, brands, customers, suppliers, locations } = tables;
  tables.marginSettings = [
    {
      id: 'settings',
      abc_a: 80,
      abc_b: 15,
      lead_days: 7,
      safety_days: 5,
      drop_pct: 40,
      dead_days: 60,
      category_targets: products[0] ? { [products[0].category_id]: 35 } : {},
    },
  ];
  const settings = () => tables.marginSettings[0];
  const nameIn = (rows: readonly Row[], id: string | null | undefined) =>
    rows.find((one) => one.id === id)?.name ?? null;
  const groupOf = (paper: Paper) => paper.party?.price_list_name ?? 'Pərakəndə';

  const channelOf = ({ doc }: Paper) => {
    const order = tables.salesOrders.find((one) => one.id === doc.sales_order_id);
    if (!order) return doc.business ? 'order' : 'pos';
    if (tables.settlements.some((one) => one.sales_order_id === order.id)) return 'deposit';
    return order.delivery_method === 'courier' ? 'delivery' : 'order';
  };

  /** The lines that the filters let through, in some days. */
  function lines(c: Ctx, days: Pick<Days, 'has'>): SoldLine[] {
    const q = c.req.query();
    const papers = tradeIn(company, days).filter(
      (paper) =>
        (!q.location_id || paper.location_id === q.location_id) &&
        (!q.rep_id || paper.doc.cashier_id === q.rep_id) &&
        (!q.customer_group || groupOf(paper) === q.customer_group) &&
        (!q.channel || channelOf(paper) === q.channel),
    );
    const wanted = new Set(chosen(c).map((one) => one.id));
    return linesOf(papers).filter((line) => wanted.has(line.product_id));
  }
  const below = (id: string): string[] => [
    id,
    ...categories.filter((one) => one.parent_id === id).flatMap((one) => below(one.id)),
  ];
  const chosen = (c: Ctx) => {
    const { search: text, category_id, brand_id } = c.req.query();
    const inside = category_id ? new Set(below(category_id)) : null;
    return search(products, text, ['name_az', 'barcode']).filter(
      (one) => (!inside || inside.has(one.category_id)) && (!brand_id || one.brand_id === brand_id),
    );
  };
  function comparedWith(c: Ctx, { date_from, date_to }: Days): Days | null {
    const compare = c.req.query('compare');
    if (compare === 'none') return null;
    if (compare === 'yoy') {
      const before = (date: string) => `${Number(date.slice(0, 4)) - 1}${date.slice(4)}`;
      return between(before(date_from), before(date_to));
    }
    const length = Math.round((Date.parse(date_to) - Date.parse(date_from)) / DAY) + 1;
    return between(shift(date_from, -length), shift(date_from, -1));
  }

  const figures = (own: readonly SoldLine[]) => {
    const [paid, free] = [own.filter((line) => !line.is_gift), own.filter((line) => line.is_gift)];
    const [sales, cost] = [round2(sum(own, netOf)), round2(sum(own, (line) => line.cost))];
    const margin = round2(sales - cost);
    const [qty, gift_qty] = [paid, free].map((some) => round2(sum(some, (line) => line.qty)));
    return { qty, gift_qty, sales, cost, margin, margin_pct: share(margin, sales) };
  };
  const change = (now: number, before: number | undefined) =>
    before ? round2(((now - before) / Math.abs(before)) * 100) : null;

  /** The last three whole months say what the next one will bring. */
  function forecast(own: readonly SoldLine[]) {
    const month = day().slice(0, 7);
    const months = [-3, -2, -1].map((n) => monthAfter(month, n));
    const before = own.filter((line) => months.includes(line.paper.date.slice(0, 7)));
    if (own.every((line) => line.paper.date.slice(0, 7) > months[0])) return null;
    const { qty, sales, margin } = figures(before);
    return { qty: Math.round(qty / 3), sales: round2(sales / 3), margin: round2(margin / 3) };
  }
  function stockOf(product: Row, history: readonly SoldLine[]) {
    const { lead_days, safety_days } = settings();
    const on_hand = sum(
      tables.stock.filter((row) => row.product_id === product.id),
      (row) => row.qty_on_hand,
    );
    const recent = sold([...new Set(history.map((line) => line.paper))]).filter((paper) => paper.date > day(-90));
    const daily = sum(
      history.filter((line) => recent.includes(line.paper)),
      (line) => line.qty / 90,
    );
    const coming = tables.purchaseOrders
      .filter((order) => order.status === 'confirmed')
      .flatMap((order) => order.lines as Row[])
      .filter((line) => line.product_id === product.id);
    const open_po = sum(coming, (line) => line.remaining_qty);
    const next = forecast(history);
    const wanted = next ? next.qty : daily * 30;
    const safety = daily * Number(safety_days);
    const days_left = daily > 0 ? Math.max(0, Math.floor(on_hand / daily)) : null;
    const parts = [wanted, safety, on_hand, open_po].map((n) => String(Math.round(n)));
    const suggested = Math.max(0, Math.round(wanted + safety - on_hand - open_po));
    return {
      on_hand,
      daily: round2(daily),
      lead_days: Number(lead_days),
      days_left,
      low: days_left !== null && days_left <= Number(lead_days),
      open_po,
      suggested,
      basis: next ? 'forecast' : 'daily',
      formula: `${parts[0]} + ${parts[1]} − ${parts[2]} − ${parts[3]} = ${suggested}`,
      safety_days: Number(safety_days),
    };
  }

  // ---------------------------------------------------------------- all products

  /** What was bought for a season and never sold. */
  const leftovers = () => products.slice(ASSORTMENT, ASSORTMENT + 3);
  function report(c: Ctx) {
    const costs = may(need(c, ...READS), COST);
    const days = askedDays(c);
    const before = comparedWith(c, days);
    const { abc_a, abc_b, drop_pct, dead_days, category_targets } = settings();
    const byProduct = (some: readonly SoldLine[]) => new Map(groups(some, (line) => line.product_id));
    const [now, then] = [lines(c, days), before ? lines(c, before) : []];
    const [own, earlier] = [byProduct(now), byProduct(then)];
    const history = byProduct(lines(c, between(day(-460), day())));
    const shown = chosen(c).filter((one) => history.has(one.id) || leftovers().includes(one));

    const first = shown.map((product) => {
      const all = history.get(product.id) ?? [];
      const last = lastOf(all);
      const stock = stockOf(product, all);
      const of = figures(own.get(product.id) ?? []);
      const dead = of.qty === 0 && stock.on_hand > 0 && (!last || last < day(-Number(dead_days)));
      const changed = change(
        of.sales,
        earlier.has(product.id) ? figures(earlier.get(product.id) ?? []).sales : undefined,
      );
      return { product, all, last, stock, of, dead, changed, next: forecast(all) };
    });
    const earning = sum(
      first.filter(({ of }) => of.margin > 0),
      ({ of }) => of.margin,
    );
    const live = first.filter(({ of }) => of.sales > 0);
    const [usualSales, usualMargin] = [
      middle(live.map(({ of }) => of.sales)),
      middle(live.map(({ of }) => of.margin_pct ?? 0)),
    ];
    let sofar = 0;
    const classes = new Map(
      [...live]
        .sort((a, b) => b.of.margin - a.of.margin)
        .map(({ product, of }) => {
          const at = (share(sofar, earning) ?? 0) as number;
          sofar += Math.max(0, of.margin);
          return [product.id, at < Number(abc_a) ? 'A' : at < Number(abc_a) + Number(abc_b) ? 'B' : 'C'] as const;
        }),
    );
    const classOf = ({ sales, margin_pct }: ReturnType<typeof figures>) => {
      if (sales <= 0) return null;
      const good = (margin_pct ?? 0) >= usualMargin;
      return sales >= usualSales ? (good ? 'star' : 'volume') : good ? 'potential' : 'weak';
    };
    const adviceFor = ({ product, stock, of, dead, changed }: (typeof first)[number]) => {
      const target = category_targets[product.category_id];
      if (dead) return 'dead';
      if (of.margin < 0) return 'loss';
      if (stock.low && stock.suggested > 0) return 'reorder';
      if (changed !== null && changed <= -Number(drop_pct)) return 'check_drop';
      if (target && of.sales > 0 && (of.margin_pct ?? 0) < Number(target)) return 'check_price';
      const group = classOf(of);
      return group && { star: 'focus', volume: 'raise_margin', potential: 'promote', weak: 'reduce' }[group];
    };
    const secret = <T>(value: T) => (costs ? value : null);
    const rows = first
      .map((one) => {
        const { product, last, stock, of, dead, changed, next } = one;
        return {
          product_id: product.id as string,
          name: product.name_az as string,
          category: nameIn(categories, product.category_id),
          abc: secret(classes.get(product.id) ?? null),
          group: secret(classOf(of)),
          qty: of.qty,
          sales: dec(of.sales),
          cost: secret(dec(of.cost)),
          margin: secret(dec(of.margin)),
          margin_pct: secret(of.margin_pct),
          share: secret(of.margin > 0 ? share(of.margin, earning) : null),
          gift_qty: of.gift_qty,
          change_pct: changed,
          is_new: product.created_at > at(-45),
          dead,
          action: secret(adviceFor(one)),
          suggested_qty: stock.suggested,
          days_left: stock.days_left,
          last_sale: last,
          forecast_qty: next?.qty ?? null,
        };
      })
      .sort((a, b) => Number(b.sales) - Number(a.sales));

    const by = c.req.query('group_by');
    const [key, names] = by === 'brand' ? (['brand_id', brands] as const) : (['category_id', categories] as const);
    const keys = new Map(shown.map((one) => [one.id, one[key] ?? '']));
    const part = (some: readonly SoldLine[], id: string) =>
      figures(some.filter((line) => keys.get(line.product_id) === id));
    const inGroups =
      by === 'category' || by === 'brand'
        ? groups(rows, (row) => keys.get(row.product_id) as string).map(([id, of]) => {
            const { qty, sales, margin, margin_pct } = part(now, id);
            return {
              id: id || null,
              name: nameIn(names, id),
              products: of.map((row) => row.product_id),
              qty,
              sales: dec(sales),
              margin: secret(dec(margin)),
              margin_pct: secret(margin_pct),
              share: secret(margin > 0 ? share(margin, earning) : null),
              change_pct: before ? change(sales, part(then, id).sales) : null,
            };
          })
        : undefined;
    const [all, old] = [figures(now), figures(then)];
    const coming = first.flatMap(({ next }) => next ?? []);
    return {
      with_cost: costs,
      compare_from: before?.date_from ?? null,
      compare_to: before?.date_to ?? null,
      kpi: {
        sales: dec(all.sales),
        cost: secret(dec(all.cost)),
        margin: secret(dec(all.margin)),
        margin_pct: secret(all.margin_pct),
        qty: all.qty,
        products: rows.filter((row) => row.qty > 0).length,
        customers: new Set(now.flatMap((line) => line.paper.party?.id ?? [])).size,
      },
      change_pct: before ? change(all.sales, old.sales) : null,
      prev: before ? { margin: secret(dec(old.margin)), margin_pct: secret(old.margin_pct) } : null,
      rows,
      groups: inGroups?.sort((a, b) => Number(b.sales) - Number(a.sales)),
      forecast_month: monthAfter(day().slice(0, 7), 1),
      forecast_total: {
        qty: sum(coming, (one) => one.qty),
        sales: dec(sum(coming, (one) => one.sales)),
        margin: secret(dec(sum(coming, (one) => one.margin))),
      },
      action_counts: costs
        ? Object.fromEntries(groups(rows, (row) => row.action ?? '').map(([action, own]) => [action, own.length]))
        : {},
    };
  }

  app.get('/reports/product-margin/options', (c) => {
    const me = need(c, ...READS);
    const named = (rows: readonly Row[]) => rows.map(({ id, name }) => ({ id, name }));
    const used = new Set(products.map((one) => one.category_id));
    const sellers = new Set(sold(tradeIn(company, between('0000', day()))).map((paper) => paper.doc.cashier_id));
    return c.json({
      with_cost: may(me, COST),
      can_settings: may(me, COST) && may(me, 'catalog.write', 'admin.settings'),
      can_po: may(me, 'po.write'),
      locations: named(locations.filter((one) => one.active)),
      categories: named(categories.filter((one) => used.has(one.id))),
      brands: named(brands),
      reps: named(people.filter((one) => sellers.has(one.id)) as unknown as Row[]),
      customer_groups: [...new Set(customers.flatMap((one) => one.price_list_name ?? []))],
    });
  });
  app.get('/reports/product-margin/settings', (c) => {
    need(c, ...READS);
    const { id: _, ...shown } = settings();
    return c.json(shown);
  });
  app.put('/reports/product-margin/settings', async (c) => {
    need(c, 'catalog.write', 'admin.settings');
    const sent = await body(c);
    const all = [...Object.values({ ...sent, category_targets: 0 }), ...Object.values(sent.category_targets ?? {})];
    if (!all.every((value) => Number(value) >= 0)) refuse(422, 'bad_value', 'Rəqəm düzgün deyil.');
    if (Number(sent.abc_a) + Number(sent.abc_b) > 100) refuse(422, 'abc_over_100', 'A və B birlikdə 100 %-dən çoxdur.');
    Object.assign(settings(), sent);
    return done(c);
  });
  app.get('/reports/product-margin', (c) => c.json(report(c)));
  app.get('/reports/product-margin.xlsx', (c) =>
    sheet(c, [
      ['Məhsul', 'Miqdar', 'Satış', 'Marja', 'Tövsiyə'],
      ...report(c).rows.map((row) => [row.name, row.qty, row.sales, row.margin, row.action]),
    ]),
  );

  // ---------------------------------------------------------------- one product

  app.get('/reports/product-margin/products/:id', (c) => {
    const costs = may(need(c, ...READS), COST);
    const secret = (n: number | null) => (costs && n !== null ? dec(n) : null);
    const product = find(products, c.req.param('id'));
    const days = askedDays(c);
    const before = comparedWith(c, days);
    const ofProduct = (of: Pick<Days, 'has'>) => lines(c, of).filter((line) => line.product_id === product.id);
    const [own, history] = [ofProduct(days), ofProduct(between(day(-460), day()))];
    const row = report(c).rows.find((one) => one.product_id === product.id);
    const next = forecast(history);
    const month = day().slice(0, 7);
    const buyers = groups(own, (line) => line.paper.party?.id ?? '').map(([id, some]) => {
      const { qty, sales, margin } = figures(some);
      const name = some[0].paper.party?.name ?? null;
      return { customer_id: id || null, name, last: lastOf(some), sales: dec(sales), qty, margin: secret(margin) };
    });
    const lost = groups(
      history.filter(
        ({ paper, qty }) =>
          qty > 0 && paper.party && paper.date < days.date_from && paper.date >= shift(days.date_from, -91),
      ),
      (line) => line.paper.party?.id ?? '',
    ).filter(([id]) => !buyers.some((one) => one.customer_id === id));
    return c.json({
      with_cost: costs,
      product: { name: product.name_az },
      row:
        own.length > 0
          ? {
              ...row,
              ret_qty: -sum(
                own.filter((line) => line.qty < 0),
                (line) => line.qty,
              ),
              customers: buyers.filter((one) => one.customer_id).length,
              change_pct: before ? row?.change_pct : null,
            }
          : null,
      months: Array.from({ length: 13 }, (_, i) => monthAfter(month, i - 12)).map((one) => {
        const { qty, sales } = figures(history.filter((line) => line.paper.date.startsWith(one)));
        return { month: one, open: one === month, qty, sales: dec(sales) };
      }),
      forecast: {
        month: monthAfter(month, 1),
        qty: next?.qty ?? null,
        sales: next && dec(next.sales),
        margin: next && secret(next.margin),
      },
      stock: stockOf(product, history),
      customers: buyers.sort((a, b) => Number(b.sales) - Number(a.sales)),
      lost_customers: lost.map(([customer_id, some]) => ({
        customer_id,
        name: some[0].paper.party?.name,
        last: lastOf(some),
        qty: sum(some, (line) => line.qty),
      })),
      lines: own
        .sort((a, b) => b.paper.created_at.localeCompare(a.paper.created_at))
        .map(({ paper, ...line }) => {
          const { line_discount = 0, unit_price } = (paper.doc.lines as Row[]).find((one) => one.id === line.id) as Row;
          const full = Number(unit_price) * Math.abs(line.qty);
          return {
            kind: paper.kind === 'sale' ? 'sale' : 'return',
            doc_id: paper.id,
            doc_no: paper.doc_no,
            date: paper.created_at,
            sale_id: paper.doc.id,
            customer: paper.party?.name ?? null,
            channel: channelOf(paper),
            user: people.find((one) => one.id === paper.doc.cashier_id)?.name ?? null,
            is_gift: line.is_gift,
            qty: line.qty,
            base_qty: line.qty,
            unit_price,
            discount_pct: full ? round2((Number(line_discount) / full) * 100) : 0,
            sales: dec(netOf(line)),
            cost: secret(line.cost),
            margin: secret(netOf(line) - line.cost),
          };
        }),
    });
  });
  app.post('/reports/product-margin/products/:id/draft-po', async (c) => {
    const me = need(c, 'po.write');
    const product = find(products, c.req.param('id'));
    const { qty, supplier_id = product.preferred_supplier_id } = await body(c);
    if (!(Number(qty) > 0)) refuse(422, 'bad_qty', 'Miqdar sıfırdan böyük olmalıdır.');
    if (!suppliers.some((one) => one.id === supplier_id)) refuse(422, 'no_supplier', 'Məhsulun təchizatçısı yoxdur.');
    const asked = { supplier_id, location_id: locations[0].id };
    const order = newPurchaseOrder(tables, {
      ...asked,
      lines: [{ product_id: product.id, qty: Number(qty), unit_cost: null }],
    });
    order.created_by_name = me.name;
    return c.json({ po_id: order.id, doc_no: order.doc_no }, 201);
  });
  app.post('/reports/product-margin/products/:id/call-list', async (c) => {
    const me = need(c, ...READS);
    const product = find(products, c.req.param('id'));
    const { customer_ids = [] } = await body(c);
    const subject = `«${product.name_az}» almır: səbəbini öyrən`;
    const isCalled = (id: string) =>
      tables.crmActivities.some((one) => one.customer_id === id && one.subject === subject && one.status === 'open');
    const wanted = (customer_ids as string[]).filter((id) => !isCalled(id));
    for (const customer_id of wanted) {
      crmBook(company).plan({ kind: 'call', subject, customer_id, owner_id: me.id, due_at: at(1, '10:00') });
    }
    return c.json({ created: wanted.length, skipped: customer_ids.length - wanted.length });
  });
}

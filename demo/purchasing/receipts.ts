/*
 * Registers the routes that receive goods against a purchase order and that add extra costs
 * afterwards. Each of the two jobs has one calculation, used by its preview route and by its
 * booking route, so the figures shown and the figures written come from the same code. Booking
 * then updates the order lines, the stock, the product cost and the receipt list, and ends with
 * the debts and an event on the order. A separate route lists the receipts with a summary.
 */
import type { Company } from '../company';
import { body, type Ctx, day, dec, find, need, nextNo, now, page, type Row, refuse, round2, sum } from '../kit';
import { lying, setCost } from '../tax/trade';
import { debtsOf, type Extra, extrasOf, isForeign, netOf, rateOf, spread, weightsOf } from './costs';

/**
 * Quantities are kept to three decimals, so float noise is cut before they are stored or shown:
 * 0.3 - 0.1 becomes 0.2.
 */
const round3 = (n: number) => Math.round(n * 1000) / 1000;

/** Goods that arrive for an order, and what it costs to bring them. */
export function purchaseReceipts({ app, tables, books }: Company) {
  const { suppliers, products, settings } = tables;
  const order = (c: Ctx) => find(tables.purchaseOrders, c.req.param('id'));
  const nameOf = (id: string) => suppliers.find((one) => one.id === id)?.name ?? null;
  // Read from the settings at every call, so a changed regime takes effect with the next request.
  const isVatPayer = () => settings[0].vat_regime === 'standard';
  const weightOf = (product_id: string) => Number(find(products, product_id).net_weight) || 0;

  /** What a receipt will come to, without booking it. */
  function reckon(po: Row, asked: Row) {
    // A domestic order has rate 1. For a foreign one the rate typed in wins, and a missing, zero
    // or unreadable one falls back to rateOf.
    const rate = isForeign(po.currency_code) ? Number(asked.fx_rate) || rateOf(po.currency_code) : 1;
    const lines = (asked.lines as Row[]).map(({ line_id, receive_now }) => {
      const line = find(po.lines as Row[], line_id);
      const qty = Number(receive_now);
      // The small allowance keeps float noise from refusing a receipt of exactly what remains.
      if (qty > Number(line.remaining_qty) + 1e-9) refuse(409, 'over_receipt', 'Sifariş ediləndən çox qəbul olunur.');
      // The unit price comes from the line total, which still contains VAT, and is converted here,
      // so all later sums are in home currency.
      const price = (Number(line.line_total) / Number(line.qty)) * rate;
      const vat = Number(line.vat_rate ?? find(products, line.product_id).vat_rate ?? 18);
      // A VAT payer's cost leaves the tax out: 11.80 at 18% gives 1180 / 118 = 10.00. Otherwise
      // the tax is part of the cost and 11.80 stays.
      const base = isVatPayer() ? (price * 100) / (100 + vat) : price;
      return { line, qty, price, base, value: base * qty, weight: weightOf(line.product_id) };
    });
    const extras = extrasOf(tables, asked.costs ?? [], po.supplier_id);
    // The same rule holds for the extra costs: an amount of 100 with VAT of 18 adds 100 to the
    // goods of a VAT payer and 118 to those of anyone else.
    const extra = sum(extras, ({ amount, vat }) => amount + (isVatPayer() ? 0 : vat));
    // The shares run parallel to the lines, and callers pair them by index, so neither list may be
    // filtered or sorted on its own.
    const shares = spread(extra, weightsOf(asked.split_method, lines));
    const gross = round2(sum(lines, ({ price, qty }) => price * qty));
    const goods = round2(sum(lines, ({ value }) => value));
    return { lines, extras, extra, shares, gross, goods, rate };
  }
  // With the mode invoice_later the goods count as 0 here, so a receipt then brings debts for the
  // extra costs only.
  const shownDebts = (po: Row, goods: number, extras: Extra[]) =>
    debtsOf(po.supplier_id, settings[0].purchase_invoice_mode === 'invoice_later' ? 0 : goods, extras).map((debt) => ({
      ...debt,
      payee_name: nameOf(debt.payee_id),
    }));

  app.post('/purchase-orders/:id/receive/preview', async (c) => {
    need(c, 'po.approve', 'po.write');
    const po = order(c);
    const asked = (await body(c)) as Row;
    const { lines, extras, extra, shares, gross, goods, rate } = reckon(po, asked);
    return c.json({
      split_method: asked.split_method,
      weight_available: lines.every(({ weight }) => weight > 0),
      min_margin_pct: '10',
      vat_payer: isVatPayer(),
      fx: isForeign(po.currency_code) ? { rate: dec(rate, 4), rate_date: day(-1), exact: false } : null,
      lines: lines.map(({ line, qty, base }, i) => ({
        po_line_id: line.id,
        base_unit_cost: dec(base, 4),
        extra_per_unit: dec(shares[i] / qty, 4),
        landed_unit_cost: dec(base + shares[i] / qty, 4),
        receive_as: line.receive_as ?? 'stock',
        sale_price_ex_vat: dec(netOf(Number(find(products, line.product_id).sale_price)), 4),
      })),
      goods_value: dec(goods),
      extras_total: dec(extra),
      landed_total: dec(goods + extra),
      goods_vat: dec(gross - goods),
      extras_vat: dec(sum(extras, ({ vat }) => vat)),
      debts: shownDebts(po, gross, extras),
    });
  });

  /** Writes down who is owed what for an order. `sold`: the part of the extra costs whose goods have left the stock. */
  function owe(po: Row, goods: number, extras: Extra[], grn_no: string | null, { rate = 1, sold = 0 }) {
    // Going through shownDebts keeps the booked debts equal to those in the receipt preview.
    for (const { payee_id, amount } of shownDebts(po, goods, extras)) {
      const own = extras.filter((extra) => extra.payee_id === payee_id);
      // Splits one payee's costs into tax and cost. For 100 plus 18 VAT, a VAT payer gets
      // extra_vat 18 and extra_costs 100; otherwise it is 0 and 118.
      const extra_vat = isVatPayer() ? sum(own, ({ vat }) => vat) : 0;
      const extra_costs = sum(own, (extra) => extra.amount + extra.vat) - extra_vat;
      // extra_sold is the part of the costs that no longer belongs to stock: costs of 100 with
      // sold at 0.6 give 60. A plain receipt leaves sold at 0.
      books.suppliers.owe(find(suppliers, payee_id), {
        id: crypto.randomUUID(),
        amount,
        rate,
        grn_no,
        ref_type: 'purchase_order',
        ref_id: po.id,
        ref_doc_no: po.doc_no,
        due_date: day(po.payment_terms === 'cash' ? 0 : 15),
        invoice_date: day(),
        created_at: now(),
        kinds: own.map(({ kind }) => kind),
        extra_vat,
        extra_costs,
        extra_sold: round2(extra_costs * sold),
      });
    }
  }
  app.post('/purchase-orders/:id/receive', async (c) => {
    const me = need(c, 'po.approve');
    const po = order(c);
    // A received order is accepted again, so that the rest of a partial delivery can follow;
    // remaining_qty sets the limit.
    if (!['confirmed', 'received'].includes(po.status)) refuse(409, 'invalid_state', 'Statusu buna icazə vermir.');
    const asked = (await body(c)) as Row;
    if (!(asked.lines?.length > 0)) refuse(422, 'nothing_to_receive', 'Qəbul olunan mal yoxdur.');
    // The quantity checks for every line run in here, before the first write below.
    const { lines, extras, shares, gross, rate } = reckon(po, asked);
    // nextNo gets rows with a doc_no, hence the renaming. All lines of this receipt share the one
    // number.
    const grn_no = nextNo(
      tables.goodsReceived.map(({ id, grn_no }) => ({ id, doc_no: grn_no })),
      'MQ',
    );
    lines.forEach(({ line, qty, base }, i) => {
      const cost = base + shares[i] / qty;
      // The received quantity has to be updated first, because the remaining one is derived from
      // it: 10 ordered, 4 received and 3 more now give 7 and 3.
      line.received_qty = dec(Number(line.received_qty) + qty, 3);
      line.remaining_qty = dec(round3(Number(line.qty) - Number(line.received_qty)), 3);
      // A service has no stock to move and no average cost to set, yet it still gets a row in the
      // receipt list below.
      if (!line.is_service) {
        const what = { product_id: line.product_id, location_id: po.location_id, ref_doc_no: grn_no };
        books.stock.move({ ...what, delta: qty, reason: 'receipt', unit_price: dec(cost, 4) });
        setCost(tables, find(products, line.product_id), cost, qty);
      }
      tables.goodsReceived.unshift({
        id: crypto.randomUUID(),
        grn_no,
        po_id: po.id,
        po_doc_no: po.doc_no,
        product_name: line.product_name,
        barcode: find(products, line.product_id).barcode,
        supplier_name: po.supplier_name,
        location_name: po.location_name,
        when: now(),
        qty: String(qty),
        total_cost: dec(cost * qty),
      });
    });
    // The supplier is owed the gross value, with VAT, even where the stock cost leaves it out.
    owe(po, gross, extras, grn_no, { rate });
    Object.assign(po, { status: 'received', grn_no, received_at: now(), invoice_no: asked.invoice_no ?? null });
    // Once set, the mark stays, even if the mode in the settings changes before the next receipt.
    po.invoiced_apart ||= settings[0].purchase_invoice_mode === 'invoice_later';
    po.events.push({ kind: 'received', when: now(), ref_doc_no: grn_no, detail: me.name, amount: dec(gross) });
    return c.json({ grn_no });
  });

  app.get('/goods-received', (c) => {
    need(c, 'po.read', 'po.write');
    const all = tables.goodsReceived;
    const total_cost = dec(sum(all, (row) => row.total_cost));
    // The list has one row per received line, so receipts are counted by distinct number: three
    // lines under one number are one receipt.
    const receipts_count = new Set(all.map((row) => row.grn_no)).size;
    return page(c, all, { summary: { receipts_count, total_cost } }, ({ id, ...row }) => ({ movement_id: id, ...row }));
  });

  // ---------------------------------------------------------------- costs that are known only later

  /** Each line's share goes to what still lies in stock and to what is sold, by quantity. */
  function later(po: Row, asked: Row) {
    // Only lines with goods received take part, which also keeps the divisions by quantity below
    // away from zero.
    const got = (po.lines as Row[]).filter((line) => Number(line.received_qty) > 0);
    if (got.length === 0) refuse(409, 'po_not_received', 'Sifariş üzrə hələ mal qəbul olunmayıb.');
    if (!(asked.costs?.length > 0)) refuse(422, 'no_costs', 'Ən azı bir xərc yazın.');
    const extras = extrasOf(tables, asked.costs, po.supplier_id, asked.cost_date);
    const lines = got.map((line) => ({
      qty: Number(line.received_qty),
      value: netOf((Number(line.line_total) / Number(line.qty)) * Number(line.received_qty)),
      weight: weightOf(line.product_id),
    }));
    const extra = sum(extras, ({ amount }) => amount);
    const shares = spread(extra, weightsOf(asked.split_method, lines));
    const parts = got.map((line, i) => {
      // Stock at the order's location is not tied to an order, so it is capped: of 10 received, a
      // stock of 14 counts as 10 and a negative one as 0.
      const inStock = Math.max(0, Math.min(lines[i].qty, books.stock.qty(line.product_id, po.location_id)));
      // With a share of 50, 10 received and 4 still there, 20 goes to stock; the other 30 belongs
      // to goods sold.
      const stock_part = round2((shares[i] * inStock) / lines[i].qty);
      const product = find(products, line.product_id);
      // The cost price belongs to the product as a whole, so the stock part is spread over all its
      // units: 20 over 40 units lifts 5.00 to 5.50. The divisor is never below inStock.
      const [before, all] = [Number(product.cost_price) || 0, Math.max(inStock, lying(tables, product))];
      const after = before + (inStock > 0 ? stock_part / all : 0);
      return { line, product, qty: lines[i].qty, inStock, share: shares[i], stock_part, before, after, all };
    });
    return { extras, extra, parts, weight: lines.every(({ weight }) => weight > 0) };
  }
  app.post('/purchase-orders/:id/extra-costs/preview', async (c) => {
    need(c, 'po.approve', 'po.write');
    const po = order(c);
    const asked = (await body(c)) as Row;
    const { extras, extra, parts, weight } = later(po, asked);
    // The cost of goods sold is taken as the remainder of this sum, so both totals add up to the
    // extra costs.
    const stock = round2(sum(parts, ({ stock_part }) => stock_part));
    return c.json({
      split_method: asked.split_method,
      weight_available: weight,
      vat_payer: isVatPayer(),
      lines: parts.map(({ line, qty, inStock, share, stock_part, before, after }) => ({
        po_line_id: line.id,
        product_name: line.product_name,
        received_qty: String(qty),
        in_stock_qty: String(inStock),
        sold_qty: String(round3(qty - inStock)),
        share: dec(share),
        stock_part: dec(stock_part),
        cogs_part: dec(share - stock_part),
        asset_qty: '0',
        asset_part: '0.00',
        method: 'average',
        cost_before: dec(before, 4),
        cost_after: dec(after, 4),
      })),
      extras_total: dec(extra),
      stock_total: dec(stock),
      cogs_total: dec(extra - stock),
      asset_total: '0.00',
      extras_vat: dec(sum(extras, ({ vat }) => vat)),
      debts: debtsOf(po.supplier_id, 0, extras).map((debt) => ({ ...debt, payee_name: nameOf(debt.payee_id) })),
    });
  });
  app.post('/purchase-orders/:id/extra-costs', async (c) => {
    need(c, 'po.approve');
    const po = order(c);
    const { extras, extra, parts } = later(po, (await body(c)) as Row);
    // Where nothing is left in stock, the product cost stays as it was.
    for (const { product, inStock, after, all } of parts) if (inStock > 0) setCost(tables, product, after, all);
    // The goods were dealt with at receipt, so 0 is passed for them. If 20 of 50 went to stock,
    // sold is 1 - 0.4 = 0.6.
    owe(po, 0, extras, null, { sold: 1 - sum(parts, (one) => one.stock_part) / extra });
    po.events.push({ kind: 'invoice', when: now(), ref_doc_no: null, detail: 'Əlavə xərclər', amount: dec(extra) });
    return c.json({}, 201);
  });
}

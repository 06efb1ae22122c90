import type { Company } from '../company';
import { body, type Ctx, day, dec, done, find, need, nextNo, now, type Row, refuse, round2, sum } from '../kit';
import { setCost } from '../tax/trade';
import { newPurchaseOrder } from './orders';

const MOST = 5;
const same = (a: string, b: string) => a.trim().toLowerCase() === b.trim().toLowerCase();

/** Goods bought in one step from several vendors, and the forms that users have begun. */
export function quickBuys({ app, tables, books }: Company) {
  const { products, suppliers, locations } = tables;
  let made = 0;

  const vendorOf = (line: Row, created: Row[]): Row => {
    const name = line.new_supplier?.name;
    if (!name) {
      const id = line.supplier_id ?? (line.product_id && find(products, line.product_id).preferred_supplier_id);
      return suppliers.find((one) => one.id === id) ?? refuse(422, 'vendor_required', 'Təchizatçı seçilməyib.');
    }
    const known = suppliers.find((one) => same(one.name, name));
    if (known) return known;
    const vendor = { id: crypto.randomUUID(), doc_no: nextNo(suppliers, 'T'), name: name.trim(), phone: null };
    const row = { ...vendor, contact_person: null, voen: null, payment_terms: 'cash', active: true, status: 'active' };
    suppliers.unshift(row);
    created.push(row);
    return row;
  };
  const productOf = (line: Row, vendor: Row, created: Row[]): Row => {
    if (line.product_id) return find(products, line.product_id);
    const { name_az, barcode, sale_price, unit, vat_rate } = line.new_product;
    if (barcode && products.some((one) => one.barcode === barcode)) {
      refuse(409, 'barcode_taken', 'Bu barkodla məhsul artıq var.');
    }
    const like = { ...products[0], category_id: null, brand_id: null, image_url: null, scale_product_code: null };
    const row = {
      ...like,
      id: crypto.randomUUID(),
      name_az,
      name_ru: null,
      barcode,
      unit,
      vat_rate: String(vat_rate),
      sku: null,
      sale_price: dec(sale_price),
      cost_price: '0.00',
      preferred_supplier_id: vendor.id,
      active: true,
      created_at: now(),
      updated_at: now(),
    };
    products.unshift(row);
    created.push(row);
    return row;
  };

  app.post('/quick-buy', async (c) => {
    const me = need(c, 'po.approve');
    const { location_id, pay_now, payment_account, invoice_no, lines = [] } = await body(c);
    if (lines.length === 0) refuse(422, 'no_lines', 'Məhsul yoxdur.');
    const place = find(locations, location_id);
    const from = payment_account === 'cash' ? books.money.safeOf(locations[1].id) : books.money.bank();
    const wanted = round2(sum(lines as Row[], (line) => line.qty * line.purchase_price));
    if (pay_now && books.money.balance(from) < wanted) refuse(409, 'insufficient_funds', 'Hesabda pul çatmır.');

    const newVendors: Row[] = [];
    const groups = new Map<Row, Row[]>();
    for (const line of lines as Row[]) {
      const vendor = vendorOf(line, newVendors);
      groups.set(vendor, [...(groups.get(vendor) ?? []), line]);
    }
    const vendors = [...groups].map(([vendor, his]) => {
      const newGoods: Row[] = [];
      const goods = his.map((line) => ({ line, product: productOf(line, vendor, newGoods) }));
      const order = newPurchaseOrder(tables, {
        supplier_id: vendor.id,
        location_id,
        lines: goods.map(({ line, product }) => ({
          product_id: product.id,
          qty: line.qty,
          unit_cost: line.purchase_price,
        })),
      });
      const grn_no = nextNo(
        tables.goodsReceived.map((row) => ({ id: row.id, doc_no: row.grn_no })),
        'MQ',
      );
      for (const { line, product } of goods) {
        const cost = dec((line.purchase_price * 100) / (100 + Number(product.vat_rate ?? 18)), 4);
        const what = { product_id: product.id, location_id, ref_doc_no: grn_no };
        books.stock.move({ ...what, delta: line.qty, reason: 'receipt', unit_price: cost });
        setCost(tables, product, Number(cost), line.qty);
        product.updated_at = now();
        if (line.sale_price) product.sale_price = dec(line.sale_price);
        tables.goodsReceived.unshift({
          id: crypto.randomUUID(),
          grn_no,
          po_id: order.id,
          po_doc_no: order.doc_no,
          product_name: product.name_az,
          barcode: product.barcode,
          supplier_name: vendor.name,
          location_name: place.name,
          when: now(),
          qty: String(line.qty),
          total_cost: dec(Number(cost) * line.qty),
        });
      }
      for (const line of order.lines) Object.assign(line, { received_qty: line.qty, remaining_qty: '0.000' });
      Object.assign(order, { status: 'received', grn_no, received_at: now(), invoice_no, created_by_name: me.name });
      order.events.push({ kind: 'received', when: now(), ref_doc_no: grn_no, detail: me.name, amount: order.total });
      const debt = books.suppliers.owe(vendor, {
        id: crypto.randomUUID(),
        amount: order.total,
        grn_no,
        ref_type: 'purchase_order',
        ref_id: order.id,
        ref_doc_no: order.doc_no,
        due_date: day(),
        invoice_date: day(),
        created_at: now(),
      });
      if (pay_now) {
        const amount = Number(order.total);
        const payment = books.suppliers.receive(vendor, amount, {
          id: crypto.randomUUID(),
          method: payment_account,
          account: payment_account,
          cash_location_id: from,
          status: 'paid',
          created_at: now(),
        });
        books.suppliers.pay(payment, [{ debt_id: debt.id, amount }]);
        books.money.move({ from, amount, kind: 'supplier_payment', doc_no: payment.doc_no });
      }
      return {
        po_id: order.id,
        po_doc_no: order.doc_no,
        supplier_name: vendor.name,
        subtotal: order.total,
        grn_no,
        supplier_created: newVendors.includes(vendor),
        created_product_ids: newGoods.map(({ id }) => id),
        payable_id: debt.id,
        payable_amount: order.total,
        payable_status: pay_now ? 'paid' : 'open',
        paid_amount: pay_now ? order.total : '0.00',
      };
    });
    return c.json({
      quick_buy_no: `SA-${7001 + made++}`,
      grand_total: dec(sum(vendors, ({ subtotal }) => subtotal)),
      vendors,
      products_created: sum(vendors, ({ created_product_ids }) => created_product_ids.length),
    });
  });

  // ---------------------------------------------------------------- forms that are still being filled in

  tables.formDrafts = [];
  const mine = (c: Ctx) => {
    const user = need(c).id;
    return tables.formDrafts.filter((one) => one.user === user && one.form === c.req.param('form'));
  };
  app.get('/drafts/:form', (c) => c.json(mine(c).map(({ id, payload, updated_at }) => ({ id, payload, updated_at }))));
  app.put('/drafts/:form/:id', async (c) => {
    const { form, id } = c.req.param();
    const user = need(c).id;
    const { payload } = await body(c);
    let draft = mine(c).find((one) => one.id === id);
    if (!draft) {
      if (mine(c).length >= MOST) refuse(409, 'too_many_drafts', 'Qaralama çoxdur.');
      draft = { id, form, user };
      tables.formDrafts.unshift(draft);
    }
    Object.assign(draft, { payload, updated_at: now() });
    return c.json({ id, payload, updated_at: draft.updated_at });
  });
  app.delete('/drafts/:form/:id', (c) => {
    const gone = mine(c).find((one) => one.id === c.req.param('id'));
    if (gone) tables.formDrafts.splice(tables.formDrafts.indexOf(gone), 1);
    return done(c);
  });
}

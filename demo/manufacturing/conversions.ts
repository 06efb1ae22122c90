import type { Company } from '../company';
import { at, body, dec, need, now, type Row, refuse, uuid } from '../kit';
import { madeId, numberAfter } from './goods';
import { freeStock } from './orders';

/** Goods that become other goods without an order. They leave and enter the warehouses of the settings. */
export function conversions(company: Company) {
  const { app, tables, books } = company;
  const { products, mfgSettings, repackings } = tables;
  const product = (id: string): Row => products.find((one) => one.id === id) ?? refuse(404, 'product_not_found');
  const amount = (value: unknown, least = 0) => {
    const n = Number(value);
    return Number.isFinite(n) && n >= least ? n : refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
  };
  const quantity = (value: unknown) => amount(value, 0.001);
  const places = () => {
    const { default_source_location_id: from, default_fg_location_id: to } = mfgSettings[0];
    return { from: from ?? refuse(409, 'no_source'), to: to ?? refuse(409, 'no_fg_location') };
  };
  const take = (source: Row, qty: number, reason: string, ref_doc_no: string) => {
    const { from } = places();
    const free = freeStock(company, source.id, from);
    if (free < qty) {
      const detail = { product: source.name_az, available: dec(free, 3), need: dec(qty, 3) };
      refuse(409, 'insufficient_stock', 'Anbarda mal çatmır.', detail);
    }
    books.stock.move({ product_id: source.id, location_id: from, delta: -qty, reason, ref_doc_no });
  };

  app.get('/manufacturing/repacking', (c) => c.json((need(c, 'repacking.view', 'repacking.create'), repackings)));
  app.post('/manufacturing/repacking', async (c) => {
    need(c, 'repacking.create');
    const sent = await body(c);
    const [source, output] = [product(sent.source_product_id), product(sent.output_product_id)];
    const [used, made] = [quantity(sent.source_qty), quantity(sent.output_qty)];
    const total = used * Number(source.cost_price) + amount(sent.packaging_cost) + amount(sent.labor_cost);
    const { to } = places();
    const rp_no = numberAfter(repackings, 'rp_no', 'QB');
    take(source, used, 'repacking_issue', rp_no);
    const move = { product_id: output.id, location_id: to, delta: made };
    books.stock.move({ ...move, reason: 'repacking_receipt', ref_doc_no: rp_no });
    const row = {
      ...{ id: crypto.randomUUID(), rp_no, source_name: source.name_az, output_name: output.name_az },
      ...{ source_product_id: source.id, output_product_id: output.id },
      ...{ source_qty: dec(used, 3), output_qty: dec(made, 3) },
      ...{ total_cost: dec(total), unit_cost: dec(total / made, 4), created_at: now() },
    };
    repackings.unshift(row);
    return c.json(row, 201);
  });
}

/** One of some days ago, whose goods have long been counted. */
export function tellConversions({ tables }: Company) {
  const nameOf = (id: string) => tables.products.find((one) => one.id === id)?.name_az;
  const [from, to] = [madeId('paxlava'), madeId('gift')];
  tables.repackings.push({
    ...{ id: uuid('repacking 1'), rp_no: 'QB-1001', source_product_id: from, output_product_id: to },
    ...{ source_name: nameOf(from), output_name: nameOf(to), source_qty: '6.000', output_qty: '3.000' },
    ...{ total_cost: '84.30', unit_cost: '28.1000', created_at: at(-6, '15:20') },
  });
}

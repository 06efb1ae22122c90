import type { Company } from '../company';
import { at, body, dec, need, now, type Row, refuse, sum, uuid } from '../kit';
import { madeId, numberAfter } from './goods';
import { freeStock } from './orders';

/** Goods that become other goods without an order. They leave and enter the warehouses of the settings. */
export function conversions(company: Company) {
  const { app, tables, books } = company;
  const { products, mfgSettings, repackings, disassemblies } = tables;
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
      ...{ source_qty: dec(used, 3), output_qty: dec(made, 3) },
      ...{ total_cost: dec(total), unit_cost: dec(total / made, 4), created_at: now() },
    };
    repackings.unshift(row);
    return c.json(row, 201);
  });

  app.get('/manufacturing/disassembly', (c) =>
    c.json((need(c, 'disassembly.view', 'disassembly.create'), disassemblies)),
  );
  app.post('/manufacturing/disassembly', async (c) => {
    need(c, 'disassembly.create');
    const sent = await body(c);
    const source = product(sent.source_product_id);
    const used = quantity(sent.source_qty);
    const cost = used * Number(source.cost_price);
    const outputs = sent.outputs.map((line: Record<string, any>) => ({
      ...{ product: line.is_waste ? null : product(line.output_product_id), qty: quantity(line.qty) },
      share: amount(line.cost_share),
    }));
    const shares = sharesOf(sent.allocation_method, outputs, cost);
    const { to } = places();
    const do_no = numberAfter(disassemblies, 'do_no', 'AY');
    take(source, used, 'disassembly_issue', do_no);
    for (const one of outputs.filter((line: Output) => line.product)) {
      const move = { product_id: one.product.id, location_id: to, delta: one.qty };
      books.stock.move({ ...move, reason: 'disassembly_receipt', ref_doc_no: do_no });
    }
    const row = {
      ...{ id: crypto.randomUUID(), do_no, source_name: source.name_az },
      ...{ source_qty: dec(used, 3), total_cost: dec(cost), created_at: now() },
      outputs: outputs.map((line: Output, i: number) => ({
        ...{ output_name: line.product?.name_az ?? null, is_waste: !line.product },
        ...{ qty: dec(line.qty, 3), allocated_cost: dec(cost * shares[i]) },
      })),
    };
    disassemblies.unshift(row);
    return c.json(row, 201);
  });
}

type Output = { product: Row | null; qty: number; share: number };
/** Which part of the source's cost each output takes. Together they are 1. */
function sharesOf(method: string, outputs: Output[], cost: number) {
  const weigh = {
    quantity: ({ qty }: Output) => qty,
    market: ({ qty, product }: Output) => qty * Number(product?.sale_price ?? 0),
    percentage: ({ share }: Output) => share,
    manual: ({ share }: Output) => share,
  }[method];
  if (!weigh) return refuse(422, 'bad_action');
  const weights = outputs.map(weigh);
  const all = sum(weights, (weight) => weight);
  const whole = { percentage: 100, manual: cost }[method];
  if (whole !== undefined && Math.abs(all - whole) >= 0.01) refuse(422, 'shares_not_100');
  return weights.map((weight) => (all > 0 ? weight / all : 1 / outputs.length));
}

/** One of each, of some days ago, whose goods have long been counted. */
export function tellConversions({ tables }: Company) {
  const nameOf = (id: string) => tables.products.find((one) => one.id === id)?.name_az;
  const [from, to] = [madeId('paxlava'), madeId('gift')];
  tables.repackings.push({
    ...{ id: uuid('repacking 1'), rp_no: 'QB-1001' },
    ...{ source_name: nameOf(from), output_name: nameOf(to), source_qty: '6.000', output_qty: '3.000' },
    ...{ total_cost: '84.30', unit_cost: '28.1000', created_at: at(-6, '15:20') },
  });
  tables.disassemblies.push({
    ...{ id: uuid('disassembly 1'), do_no: 'AY-1001', source_name: nameOf(to) },
    ...{ source_qty: '2.000', total_cost: '49.00', created_at: at(-4, '11:05') },
    outputs: [
      { output_name: nameOf(from), is_waste: false, qty: '3.000', allocated_cost: '41.65' },
      { output_name: null, is_waste: true, qty: '0.500', allocated_cost: '7.35' },
    ],
  });
}

import type { Company } from '../company';
import { at, day, dec, nextNo, past, type Row, resource, round2, sum, uuid } from '../kit';

type Line = { product_id: string; qty: number; unit_cost: number | null };
type Asked = { supplier_id: string; location_id: string; notes?: string | null; lines: Line[] };

/** A draft of an order; its figures follow from its lines. */
export function newPurchaseOrder({ products, suppliers, locations, purchaseOrders }: Company['tables'], asked: Asked) {
  const lines = asked.lines.map(({ product_id, qty, unit_cost }, i): Row => {
    const product = products.find((one) => one.id === product_id) as Row;
    const price = unit_cost ?? (Number(product.cost_price) || 0);
    return {
      id: crypto.randomUUID(),
      line_no: i + 1,
      product_id,
      product_name: product.name_az,
      unit: product.unit,
      qty: dec(qty, 3),
      unit_cost: dec(price, 4),
      line_total: dec(price * qty),
      received_qty: '0.000',
      remaining_qty: dec(qty, 3),
    };
  });
  const total = dec(sum(lines, (line) => line.line_total));
  const order: Row = {
    id: crypto.randomUUID(),
    doc_no: nextNo(purchaseOrders, 'AS'),
    kind: 'goods',
    status: 'draft',
    supplier_id: asked.supplier_id,
    supplier_name: suppliers.find((one) => one.id === asked.supplier_id)?.name ?? null,
    location_id: asked.location_id,
    location_name: locations.find((one) => one.id === asked.location_id)?.name ?? null,
    created_at: new Date().toISOString(),
    expected_delivery_date: null,
    payment_terms: null,
    currency_code: null,
    notes: asked.notes ?? null,
    subtotal: total,
    vat_total: dec(round2((Number(total) * 18) / 118)),
    total,
    paid_amount: '0.00',
    balance_amount: total,
    lines,
  };
  purchaseOrders.unshift(order);
  return order;
}

export function purchaseOrders({ app, tables }: Company) {
  const { products, suppliers, locations } = tables;
  tables.purchaseOrders = [];
  for (let i = 11; i >= 0; i--) {
    const lines = products.slice(60 + i * 4, 63 + i * 4).map(({ id }, n) => ({
      product_id: id,
      qty: 20 + n * 10,
      unit_cost: null,
    }));
    const supplier_id = suppliers[i % 6].id;
    const order = newPurchaseOrder(tables, { supplier_id, location_id: locations[i % 3 ? 0 : 1].id, lines });
    const status = ['draft', 'confirmed', 'confirmed', 'completed', 'cancelled'][i % 5];
    const received = status === 'completed' && { received_at: at(-i - 1, '11:30'), grn_no: `QB-${1100 - i}` };
    for (const line of received ? order.lines : [])
      Object.assign(line, { received_qty: line.qty, remaining_qty: '0.000' });
    Object.assign(order, received, {
      id: uuid(`purchase order ${i}`),
      doc_no: `AS-${1220 - i}`,
      status,
      created_at: past(-i - 2, '10:05'),
      expected_delivery_date: day(3 - i),
    });
  }
  resource(app, '/purchase-orders', tables.purchaseOrders, {
    read: ['po.read'],
    write: ['po.write'],
    search: ['doc_no', 'supplier_name'],
    filters: ['status', 'supplier_id'],
    date: 'created_at',
  });
}

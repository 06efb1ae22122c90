/*
 * Finds products whose stock has run down to their threshold and turns chosen proposals into
 * purchase orders. The first route only reads: it adds up stock over the places, leaves out what
 * an open order already lists, and proposes a quantity. The second takes a list of orders from the
 * client, checks it as a whole and hands each entry to newPurchaseOrder.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { body, dec, may, need, type Row, refuse } from '../kit';
import { newPurchaseOrder } from '../purchasing/orders';

const OPEN = ['draft', 'confirmed'];

/** What is running out and not ordered yet. */
export function reorder({ app, tables }: Company) {
  const { products, suppliers, locations, stock } = tables;

  app.get('/reorder/suggestions', (c) => {
    const me = need(c, 'stock.read', 'stock.adjust', 'po.write');
    // One line in an open order is enough to leave a product out, however small its quantity.
    const ordered = new Set(
      tables.purchaseOrders
        .filter((order) => OPEN.includes(order.status))
        .flatMap((order) => order.lines.map((line: Row) => line.product_id)),
    );
    const there = new Map<string, number>();
    // A product with no stock row gets no entry here, and the later there.has drops it instead of
    // treating it as zero.
    for (const row of stock) there.set(row.product_id, (there.get(row.product_id) ?? 0) + row.qty_on_hand);
    const suggestions = products
      .filter((one) => one.active && one.reorder_threshold !== null && !ordered.has(one.id))
      .filter((one) => there.has(one.id) && (there.get(one.id) as number) <= Number(one.reorder_threshold))
      .map((one) => {
        const on_hand = round3(there.get(one.id) as number);
        const supplier = suppliers.find((row) => row.id === one.preferred_supplier_id);
        // The proposed quantity is the larger of the usual reorder quantity and the gap to the
        // threshold: with threshold 10, 4 on hand and reorder_qty 5 it is 6, with reorder_qty 20
        // it is 20.
        return {
          product_id: one.id,
          product_name: one.name_az,
          product_code: one.barcode,
          preferred_supplier_id: supplier?.id ?? null,
          preferred_supplier_name: supplier?.name ?? null,
          on_hand: dec(on_hand, 3),
          unit: one.unit,
          reorder_threshold: one.reorder_threshold,
          suggested_qty: dec(Math.max(Number(one.reorder_qty) || 0, Number(one.reorder_threshold) - on_hand), 3),
          cost_price: may(me, 'inventory.cost.view') ? one.cost_price : null,
        };
      });
    return c.json({ suggestions });
  });

  app.post('/reorder/create-pos', async (c) => {
    const me = need(c, 'po.write');
    const { pos = [] } = await body(c);
    if (pos.length === 0) refuse(422, 'no_pos', 'Sifariş yoxdur.');
    // Checked in a loop of its own before any order is made, so that a bad place or supplier in
    // the last entry doesn't leave the earlier orders behind.
    for (const { supplier_id, location_id } of pos) {
      if (!location_id) refuse(422, 'no_location', 'Çatdırılma yeri seçilməyib.');
      if (!locations.some((one) => one.id === location_id)) refuse(422, 'unknown_location', 'Məkan tapılmadı.');
      if (!suppliers.some((one) => one.id === supplier_id)) refuse(422, 'unknown_supplier', 'Təchizatçı tapılmadı.');
    }
    const created = pos.map((asked: Parameters<typeof newPurchaseOrder>[1]) => {
      const order = newPurchaseOrder(tables, asked);
      order.created_by_name = me.name;
      return { po_id: order.id, doc_no: order.doc_no, line_count: order.lines.length, goods_total: order.total };
    });
    return c.json({ created }, 201);
  });
}

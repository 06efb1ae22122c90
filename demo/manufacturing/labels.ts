/*
 * Answers two routes for the label of a receipt, one with its data and one with printer code in
 * ZPL. Both go through labelOf, so they share the same permission check and the same answer for an
 * unknown id.
 */
import type { Company } from '../company';
import { type Ctx, need, type Row, refuse } from '../kit';

/** The labels of finished goods that came in, by the id of their receipt. */
export function receiptLabels({ app, tables }: Company) {
  const labelOf = (c: Ctx) => {
    need(c, 'manufacturing.view', 'production_order.view');
    const id = c.req.param('id');
    // Receipts are kept inside their orders, so the orders are searched one by one until one holds
    // the id.
    for (const order of tables.productionOrders) {
      const receipt = order.receipts.find((row: Row) => row.id === id);
      if (!receipt) continue;
      const { receipt_no, lot_no, accepted_qty: qty, expiry_date } = receipt;
      return {
        ...{ receipt_id: id, receipt_no, lot_no, qty, expiry_date, uom: order.uom, po_no: order.po_no },
        product_name: order.product_name,
        gtin: tables.products.find((one) => one.id === order.product_id)?.barcode ?? null,
        produced_at: receiptTime(order, receipt),
      };
    }
    return refuse(404, 'receipt_not_found', 'Qəbul tapılmadı.');
  };
  app.get('/manufacturing/labels/:id', (c) => c.json(labelOf(c)));
  app.get('/manufacturing/labels/:id/zpl', (c) => {
    const { product_name, lot_no, receipt_no } = labelOf(c);
    // Keeps the count from 1 to 100: a missing value, 0 or 'abc' gives 1, and 500 gives 100.
    const copies = Math.min(100, Math.max(1, Number(c.req.query('copies')) || 1));
    // An empty lot number falls back to the receipt number as well, so the barcode has something
    // to encode.
    const lot = lot_no || receipt_no;
    return c.text(
      `^XA^CI28^PW464^LL320^FO16,24^A0N,28^FD${product_name}^FS^FO16,120^BCN,90,Y^FD${lot}^FS^PQ${copies}^XZ\n`,
    );
  });
}

/**
 * Falls back from the receipt's own time to the order's completion, then to its creation.
 */
export const receiptTime = (order: Row, receipt: Row): string =>
  receipt.received_at ?? order.completed_at ?? order.created_at;

/*
 * Follows a lot in both directions. A finished lot leads back through its receipts and orders to
 * the materials issued, and forward to its sales; a material lot leads to the orders that used its
 * product. The tracing route decides which of the two it is and answers in one common shape, while
 * the recall route lists the buyers and can mark the receipts as blocked. The seeding at the end
 * adds lots and sales, and needs the production orders to be there already.
 */
import type { Company } from '../company';
import { body, day, dec, need, type Row, refuse, sum, uuid } from '../kit';
import { madeId } from './goods';
import { receiptTime } from './labels';
import { operationsOf } from './orders';

// `tables.materialLots` with what suppliers brought, and `tables.lotSales` with who bought which finished lot.

/** Where a lot came from and went to, and whom to call when it has to come back. */
export function lotTraces({ app, tables }: Company) {
  const { productionOrders, products, suppliers, customers, materialLots, lotSales, purchaseOrders } = tables;
  const nameOf = (rows: Row[], id: string | null) => rows.find((one) => one.id === id)?.name ?? null;
  const productName = (id: string | null) => products.find((one) => one.id === id)?.name_az ?? null;
  // One lot number may stand on several receipts, even of different orders, so each receipt is
  // kept together with its order. These are the table's own rows, which lets the recall mark them.
  const madeOf = (lot: string) =>
    productionOrders.flatMap((order) =>
      order.receipts.filter((row: Row) => row.lot_no === lot).map((receipt: Row) => ({ order, receipt })),
    ) as { order: Row; receipt: Row }[];
  const salesOf = (lot: string) => lotSales.filter((sale) => sale.lot_no === lot);
  // Worked out from accepted minus sold, not read from stock: 100 accepted and 75 sold leave 25.
  const remaining = (lot: string) =>
    sum(madeOf(lot), ({ receipt }) => receipt.accepted_qty) - sum(salesOf(lot), (sale) => sale.qty);

  // With the source `receipt` the question was about this very lot, whose number already stands at
  // the top of the answer, so it is null here.
  const brought = (lot: Row, source: string, qty: string) => ({
    ...{ product_name: productName(lot.product_id), qty, source, lot_no: source === 'receipt' ? null : lot.lot_no },
    ...{ supplier: nameOf(suppliers, lot.supplier_id), grn_no: lot.grn_no, received_at: lot.received_at },
    purchase_order_id: lot.purchase_order_id,
    purchase_order_no: purchaseOrders.find((one) => one.id === lot.purchase_order_id)?.doc_no ?? null,
  });
  // Materials that were planned but never issued did not go into the goods and are left out.
  const used = (order: Row): Row[] =>
    order.materials.filter((line: Row) => line.component_product_id && Number(line.issued_qty) > 0);
  // The lot is found by product, not by a record of what was actually taken, and the first match
  // is used; hence `probable`. Without a lot, a product that has a production order of its own
  // counts as `in_house`, and anything else as `no_lot`.
  const sourceOf = (line: Row) => {
    const lot = materialLots.find((one) => one.product_id === line.component_product_id);
    if (lot) return brought(lot, 'probable', line.issued_qty);
    const own = productionOrders.some((order) => order.product_id === line.component_product_id);
    return {
      ...{ product_name: line.component_name, qty: line.issued_qty, source: own ? 'in_house' : 'no_lot' },
      ...{ supplier: null, grn_no: null, received_at: null, lot_no: null },
      ...{ purchase_order_id: null, purchase_order_no: null },
    };
  };
  // A status not listed here is shown as `pending`.
  const RESULT: Partial<Record<string, string>> = { accepted: 'pass', partial: 'quarantine', rejected: 'fail' };

  const finished = (lot_no: string, made: { order: Row; receipt: Row }[]) => {
    // Two receipts of the same order would otherwise list its materials twice under `backward`.
    const orders = [...new Set(made.map(({ order }) => order))];
    // A check counts if it names the lot or one of its orders, so a check on an order shows up for
    // each lot made from it.
    const checks = tables.qualityChecks.filter(
      (check) => check.lot_no === lot_no || orders.some(({ id }) => id === check.po_id),
    );
    // Needs at least one receipt, which the route ensures by calling this only when something was
    // made. The quality list joins separate checks with the results on the receipts themselves,
    // except where none was required.
    return {
      label: { receipt_id: made[0].receipt.id },
      production: made.map(({ order, receipt }) => ({
        ...{ po_id: order.id, po_no: order.po_no, product_name: order.product_name, uom: order.uom },
        ...{ qty: receipt.accepted_qty, qc_status: receipt.qc_status, expiry_date: receipt.expiry_date },
        ...{ date: receiptTime(order, receipt), operator: null, operator_role: 'manager' },
        work_centers: operationsOf(tables, order).map((step) => ({
          ...{ name: step.name, operator: step.operator_name },
          work_center: nameOf(tables.workCenters, step.work_center_id),
        })),
      })),
      backward: orders.flatMap(used).map(sourceOf),
      forward: salesOf(lot_no).map(({ customer_id, first_sale, qty }) => ({
        ...{ customer: nameOf(customers, customer_id), first_sale, qty },
      })),
      remaining: [{ qty: dec(remaining(lot_no), 3) }],
      quality: [
        ...checks.map(({ id, check_no, result }) => ({ id, check_no, result, po_no: null, po_id: null })),
        ...made
          .filter(({ receipt }) => receipt.qc_status !== 'not_required')
          .map(({ order, receipt }) => ({
            ...{ id: null, check_no: receipt.receipt_no, po_no: order.po_no, po_id: order.id },
            ...{ accepted: receipt.accepted_qty, rejected: receipt.rejected_qty, by: null, at: null },
            result: RESULT[receipt.qc_status] ?? 'pending',
          })),
      ],
    };
  };
  // Usage is matched by product as well, so `used_in` lists the orders that were issued this
  // material, whichever lot it came from. Receipts without a lot number are dropped from
  // `fg_lots`, and repeated numbers appear once.
  const material = (lots: Row[]) => ({
    backward: lots.map((lot) => brought(lot, 'receipt', lot.qty)),
    used_in: productionOrders.flatMap((order) =>
      used(order)
        .filter((line) => lots.some((lot) => lot.product_id === line.component_product_id))
        .map((line) => ({
          ...{ po_id: order.id, po_no: order.po_no, product_name: order.product_name, qty: line.issued_qty },
          fg_lots: [...new Set(order.receipts.map((receipt: Row) => receipt.lot_no).filter(Boolean))],
        })),
    ),
  });

  app.get('/manufacturing/trace', (c) => {
    need(c, 'manufacturing.quality', 'manufacturing.view');
    const lot_no = c.req.query('lot_no') ?? '';
    const made = madeOf(lot_no);
    const lots = materialLots.filter((one) => one.lot_no === lot_no);
    // Gives each field an empty value, so that finished and material lots answer with the same
    // keys.
    const none = { production: [], label: null, backward: [], forward: [], remaining: [], quality: [], used_in: [] };
    // A number found in both places counts as finished. One found in neither is no error: the
    // answer keeps the empty values, with a null `kind`.
    const kind = made.length > 0 ? 'finished' : lots.length > 0 ? 'material' : null;
    const found = kind === 'finished' ? finished(lot_no, made) : kind && material(lots);
    return c.json({ ...none, allocation_rule: 'fefo', ...found, kind, lot_no });
  });
  app.post('/manufacturing/trace/recall', async (c) => {
    need(c, 'manufacturing.quality');
    const { lot_no, block } = await body(c);
    const made = madeOf(lot_no);
    // Only finished lots can be recalled; the number of a material lot is refused here.
    if (made.length === 0) refuse(404, 'lot_not_found', 'Partiya tapılmadı.');
    // Without `block` the call changes nothing and only lists the buyers. With it, each receipt of
    // the lot is marked, and the answer also says how much remains unsold.
    if (block) for (const { receipt } of made) receipt.blocked = true;
    return c.json({
      customers: salesOf(lot_no).map(({ customer_id, qty }) => ({
        ...{ customer: nameOf(customers, customer_id), qty },
        phone: customers.find((one) => one.id === customer_id)?.phone ?? null,
      })),
      ...(block && { blocked_qty: dec(remaining(lot_no), 3) }),
    });
  });
}

/** What the mill and the dairy brought, and who bought the older sweets. */
export function tellTraces({ tables }: Company) {
  const { materialLots, lotSales, suppliers, customers, productionOrders } = tables;
  // The index spreads the values: quantities fall from 400 to 310, 220 and 130, the arrival moves
  // on by a day each time, and the first two suppliers take turns.
  for (const [i, made] of (['flour', 'butter', 'sugar', 'walnut'] as const).entries()) {
    materialLots.push({
      id: uuid(`material lot ${made}`),
      ...{ lot_no: `X-${310 + i}`, product_id: madeId(made), supplier_id: suppliers[i % 2].id },
      ...{ grn_no: `MQ-${870 + i}`, received_at: day(-45 + i), qty: dec(400 - i * 90, 3), purchase_order_id: null },
    });
  }
  // Each closed order must have a receipt, since the first one gives the lot number and the
  // quantity to share out.
  for (const order of productionOrders.filter(({ status }) => status === 'closed')) {
    // The three sales take at most 75 percent, so some of each lot remains. Of 50 accepted they
    // take 20, 12 and 5, as parts are rounded down, and 13 are left. The third sale names no
    // customer.
    for (const [i, share] of [0.4, 0.25, 0.1].entries()) {
      const [receipt] = order.receipts;
      lotSales.push({
        id: uuid(`lot sale ${receipt.lot_no} ${i}`),
        ...{ lot_no: receipt.lot_no, customer_id: i < 2 ? customers[i].id : null },
        ...{ first_sale: day(-5 + i), qty: dec(Math.floor(Number(receipt.accepted_qty) * share), 3) },
      });
    }
  }
}

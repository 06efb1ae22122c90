/*
 * Keeps orders for goods that a supplier makes from materials sent to him. Creating an order fixes
 * its material lines, from the request or from the recipe. One route then runs named steps that
 * check the status, book stock between the source, vendor and finished goods locations, and move
 * the order on from draft to sent, received and invoiced. Costs and quantities at the vendor are
 * not stored but worked out each time an order is shown. The seeding at the end fills in sample
 * orders without booking stock.
 */
import { round3 } from '../books/stock';
import type { Company } from '../company';
import { at, body, type Ctx, day, dec, find, need, now, type Row, refuse, sum, uuid } from '../kit';
import { recipeFor } from './costs';
import { type Made, madeId, numberAfter } from './goods';
import { freeStock } from './orders';

const PATH = '/manufacturing/subcontracts';

/** What so much of it consists of: the materials sent along, or those of the recipe. */
function materialsOf({ products, boms }: Company['tables'], order: Row, sent: Row[]) {
  // Materials that were sent win: the recipe is looked up only when there are none, and `bom_id`
  // stays null otherwise.
  const recipe = sent.length > 0 ? undefined : recipeFor({ boms } as never, order.product_id);
  if (sent.length === 0 && !recipe) refuse(409, 'no_bom', 'Bu məhsulun resepti yoxdur.');
  // An order of 10 with a recipe that yields 4 takes 2.5 batches, so a recipe line of 2 becomes 5.
  // A yield of zero or none counts as 1. Materials from the request are not scaled, as their
  // quantities are for the whole order.
  const batches = Number(order.qty) / (Number(recipe?.output_qty) || 1);
  const lines: { product_id: string; qty: number }[] = recipe
    ? recipe.lines
        .filter((line: Row) => line.component_product_id)
        .map((line: Row) => ({ product_id: line.component_product_id, qty: Number(line.qty) * batches }))
    : sent.map(({ product_id, qty }) => ({ product_id, qty: Number(qty) }));
  // The line ids are built from the order's id and the position, so the order needs its id before
  // this is called. A product that does not exist refuses the whole order.
  return {
    bom_id: recipe?.id ?? null,
    lines: lines.map(({ product_id, qty }, i) => ({
      ...{ id: uuid(`subcontract line ${order.id} ${i}`), product_id },
      product_name: products.find((one) => one.id === product_id)?.name_az ?? refuse(404, 'product_not_found'),
      ...{ required_qty: dec(qty, 3), sent_qty: '0.000', consumed_qty: '0.000', returned_qty: '0.000' },
    })),
  };
}

/**
 * What still lies with the vendor: 10 sent, 4 consumed and 1 returned leave 5. Rounding to three
 * places removes the residue of floating-point subtraction, which matters where the result is
 * compared with zero.
 */
const atVendor = (line: Row) => round3(Number(line.sent_qty) - Number(line.consumed_qty) - Number(line.returned_qty));
/**
 * Quantities are kept as text with three decimals, so they become numbers for the addition and
 * text again afterwards.
 */
const add = (row: Row, field: string, qty: number) => {
  row[field] = dec(Number(row[field]) + qty, 3);
};

const mustBe = ({ status }: Row, ...statuses: string[]) => {
  if (!statuses.includes(status)) refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
};

/** Products that others make from the company's materials: these lie with them until they are used or come back. */
export function subcontracts(company: Company) {
  const { app, tables, books } = company;
  const { suppliers, products, locations, subcontracts: orders } = tables;
  const nameOf = (rows: Row[], id: string | null) => rows.find((one) => one.id === id)?.name ?? null;
  // Builds a new object and leaves the order itself unchanged. Names that are not found become
  // null, and a product without a cost price counts as costing 0.
  const shown = (order: Row) => {
    const material_lines = order.lines.map((line: Row) => {
      // Brings the line back to one unit: 5 required for an order of 10 are 0.5 each, and at a
      // price of 2 that costs 1.
      const each = Number(line.required_qty) / Number(order.qty);
      const price = Number(products.find((one) => one.id === line.product_id)?.cost_price ?? 0);
      return { name: line.product_name, qty_per_unit: dec(each, 4), cost: dec(each * price) };
    });
    // Adds the line costs after rounding, so the total agrees with the lines shown beside it.
    const materials = sum(material_lines as Row[], (line) => line.cost);
    const service = Number(order.service_unit_price);
    return {
      ...order,
      supplier_name: nameOf(suppliers, order.supplier_id),
      product_name: products.find((one) => one.id === order.product_id)?.name_az ?? null,
      source_location_name: nameOf(locations, order.source_location_id),
      vendor_location_name: nameOf(locations, order.vendor_location_id),
      fg_location_name: nameOf(locations, order.fg_location_id),
      service_cost: dec(service * Number(order.qty)),
      total_cost: dec((materials + service) * Number(order.qty)),
      lines: order.lines.map((line: Row) => ({ ...line, at_vendor: dec(atVendor(line), 3) })),
      cost_per_unit: {
        material_lines,
        materials: dec(materials),
        service: dec(service),
        total: dec(materials + service),
      },
    };
  };
  // Goes through `shown` for the names and the total, then keeps the few fields that a list needs.
  const listed = (order: Row) => {
    const { id, sc_no, status, supplier_name, product_name, qty, received_qty, due_date, total_cost }: Row =
      shown(order);
    return { id, sc_no, status, supplier_name, product_name, qty, received_qty, due_date, total_cost };
  };
  const one = (c: Ctx) =>
    orders.find(({ id }) => id === c.req.param('id')) ?? refuse(404, 'subcontract_not_found', 'Sifariş tapılmadı.');
  const sees = (c: Ctx) => need(c, 'manufacturing.subcontract', 'manufacturing.view');

  app.get(PATH, (c) => c.json((sees(c), orders.map(listed))));
  app.get(`${PATH}/:id`, (c) => c.json((sees(c), shown(one(c)))));
  app.post(PATH, async (c) => {
    need(c, 'manufacturing.subcontract');
    const { lines, ...sent } = await body(c);
    if (!suppliers.some(({ id }) => id === sent.supplier_id)) refuse(404, 'supplier_not_found');
    if (!products.some(({ id }) => id === sent.product_id)) refuse(404, 'product_not_found');
    // The quantity must be above zero, while a service may be free. The negated form also refuses
    // a missing or unreadable number.
    if (!(Number(sent.qty) > 0 && Number(sent.service_unit_price) >= 0)) refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
    const order: Row = {
      ...{ id: crypto.randomUUID(), sc_no: numberAfter(orders, 'sc_no', 'FS'), status: 'draft', ...sent },
      ...{ qty: dec(sent.qty, 3), received_qty: '0.000', service_unit_price: dec(sent.service_unit_price) },
      ...{ payable_id: null, created_at: now() },
    };
    // `materialsOf` runs before the order is put in the list, so a missing recipe or product
    // leaves no order behind. New orders go to the front.
    orders.unshift(Object.assign(order, materialsOf(tables, order, lines)));
    return c.json(shown(order), 201);
  });

  // Books one side of a movement. Without a place, or with nothing to move, it does nothing, so an
  // order with no vendor location simply has no booking there. `line` can be anything with a
  // `product_id`, which `receive` uses to pass the order itself.
  const move = (order: Row, line: Row, place: string | null, delta: number, reason: string) => {
    const { product_id } = line;
    if (place && delta !== 0) {
      books.stock.move({
        product_id,
        location_id: place,
        delta,
        reason: `subcontract_${reason}`,
        ref_doc_no: order.sc_no,
      });
    }
  };
  // The keys are the action names in the route's path. Each step checks the status first, and
  // changes the order only after its refusals are behind it.
  const steps: Record<string, (order: Row, sent: Record<string, any>) => void> = {
    send(order) {
      mustBe(order, 'draft');
      const from: string = order.source_location_id ?? refuse(409, 'no_source', 'Anbarı seçin.');
      // All lines are checked before the first one is moved, so a shortage in a later line cannot
      // leave the order half sent.
      for (const line of order.lines) {
        const available = freeStock(company, line.product_id, from);
        if (available >= Number(line.required_qty)) continue;
        const detail = { product: line.product_name, available: dec(available, 3), need: line.required_qty };
        refuse(409, 'insufficient_stock', 'Anbarda mal çatmır.', detail);
      }
      for (const line of order.lines) {
        const qty = Number(line.required_qty);
        // Two bookings with opposite signs: the goods leave the source and lie at the vendor's
        // location, still counted as stock.
        move(order, line, from, -qty, 'send');
        move(order, line, order.vendor_location_id, qty, 'at_vendor');
        line.sent_qty = line.required_qty;
      }
      order.status = 'sent';
    },
    cancel(order) {
      mustBe(order, 'draft');
      order.status = 'cancelled';
    },
    receive(order, { qty }) {
      mustBe(order, 'sent');
      // What is still to come, rounded so that it can be compared exactly with the quantity
      // received.
      const [much, left] = [Number(qty), round3(Number(order.qty) - Number(order.received_qty))];
      if (!(much > 0 && much <= left)) refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
      const to = order.fg_location_id ?? refuse(409, 'no_fg_location', 'Anbarı seçin.');
      for (const line of order.lines) {
        // Uses materials in proportion: if 60 units need 12, receiving 30 uses 6. It cannot use
        // more than lies with the vendor, which matters when materials have been returned before
        // the goods arrive.
        const used = Math.min(atVendor(line), round3((Number(line.required_qty) * much) / Number(order.qty)));
        move(order, line, order.vendor_location_id, -used, 'consume');
        add(line, 'consumed_qty', used);
      }
      move(order, order, to, much, 'receipt');
      add(order, 'received_qty', much);
      // A part delivery leaves the status at `sent`, so the step can be repeated until the
      // remainder is zero.
      if (much === left) order.status = 'received';
    },
    invoice(order, { invoice_no }) {
      mustBe(order, 'received');
      // Only the service is owed to the supplier, for the whole quantity ordered. The materials
      // are part of the total cost but not of this debt.
      const debt = { id: crypto.randomUUID(), amount: shown(order).service_cost, created_at: now() };
      const of = { ref_type: 'subcontract', ref_id: order.id, ref_doc_no: order.sc_no, invoice_no };
      const { id: payable_id } = books.suppliers.owe(find(suppliers, order.supplier_id), { ...debt, ...of });
      Object.assign(order, { status: 'invoiced', payable_id });
    },
    return(order) {
      mustBe(order, 'sent', 'received', 'invoiced');
      for (const line of order.lines) {
        // Taken before the bookings, because adding to `returned_qty` changes it. Afterwards
        // nothing is left at the vendor, so a second return moves nothing. The status stays as it
        // was.
        const qty = atVendor(line);
        move(order, line, order.vendor_location_id, -qty, 'return');
        move(order, line, order.source_location_id, qty, 'return');
        add(line, 'returned_qty', qty);
      }
    },
  };
  app.post(`${PATH}/:id/:action`, async (c) => {
    need(c, 'manufacturing.subcontract');
    const order = one(c);
    const step = steps[c.req.param('action')] ?? refuse(404, 'bad_action');
    step(order, await body(c));
    return c.json(shown(order));
  });
}

// Status | product | how much, of that received | price of the service | due in days
const TOLD: [string, Made, number, number, number, number][] = [
  ['draft', 'paxlava', 10, 0, 3.5, 12],
  ['sent', 'gift', 40, 0, 6, 9],
  ['sent', 'sekerbura', 60, 30, 1.2, 4],
  ['received', 'paxlava', 25, 25, 3.5, -1],
  ['invoiced', 'sekerbura', 50, 50, 1.2, -14],
  ['cancelled', 'gift', 5, 0, 6, -20],
];

/** One in each state, one of them half received. What they have moved was counted long ago. */
export function tellSubcontracts({ tables }: Company) {
  // Takes the first and the fourth location, so the table must hold at least four when this runs.
  const [main, , , north] = tables.locations;
  // The numbers fall from FS-1006 to FS-1001 as the dates go back, so the newest order stands
  // first, as it does for orders created through the route.
  for (const [i, [status, made, qty, received, price, due]] of TOLD.entries()) {
    const order: Row = {
      ...{ id: uuid(`subcontract ${i + 1}`), sc_no: `FS-${1006 - i}`, status, product_id: madeId(made) },
      ...{ supplier_id: tables.suppliers[i % 3].id, qty: dec(qty, 3), received_qty: dec(received, 3) },
      ...{ service_unit_price: dec(price), due_date: day(due), notes: null, created_at: at(due - 15) },
      ...{ source_location_id: main.id, vendor_location_id: north.id, fg_location_id: main.id, payable_id: null },
    };
    Object.assign(order, materialsOf(tables, order, []));
    // Draft and cancelled orders have sent nothing. For the others the consumed part follows the
    // goods received: with 30 of 60 received, a line that requires 12 has consumed 6.000.
    for (const line of order.lines) {
      if (!['draft', 'cancelled'].includes(status)) line.sent_qty = line.required_qty;
      line.consumed_qty = dec((Number(line.required_qty) * received) / qty, 3);
    }
    tables.subcontracts.push(order);
  }
}

import type { Company } from '../company';
import { body, type Ctx, dec, find, need, now, type Row, refuse, sum } from '../kit';
import type { Person } from '../people';
import { newPurchaseOrder } from '../purchasing/orders';
import { setCost } from '../tax/trade';
import { place, soon } from './calendar';
import { spend, workedCost } from './costs';
import { numberAfter } from './goods';
import { orderFiles } from './orderFiles';
import { freeStock, isLate, isOpen, newProductionOrder, operationsOf, shortages } from './orders';
import { orderVariance } from './orderVariance';
import { sees } from './rights';

const PATH = '/manufacturing/production-orders';
const WORKING = ['released', 'material_reserved', 'in_production'];
const VIEW = ['production_order.view', 'production_order.create'];
const PLANNED = ['priority', 'planned_start', 'due_date', 'source_location_id', 'fg_location_id'];
/** What the steps are called once they are done. */
const NOTED: Partial<Record<string, string>> = {
  ...{ submit: 'submitted', release: 'released', close: 'closed', cancel: 'cancelled', plan: 'planned' },
  ...{ reserve: 'reserved', unreserve: 'unreserved', issue: 'issued', consume: 'consumed', receive: 'received' },
  ...{ qc: 'qc_approved', substitute: 'substituted', routing: 'routing_changed' },
};
const isStock = (line: Row) => line.component_product_id !== null;
const openOf = (line: Row) => Math.max(0, Number(line.required_qty) - Number(line.issued_qty));

/** A production order on its way from the draft to the finished goods, with what that moves in the warehouse. */
export function orderSteps(company: Company) {
  const { app, tables, books } = company;
  const [settings] = tables.mfgSettings;
  const one = (c: Ctx) =>
    tables.productionOrders.find((order) => order.id === c.req.param('id')) ??
    refuse(404, 'production_order_not_found', 'İstehsal sifarişi tapılmadı.');
  const mustBe = (order: Row, ...statuses: string[]) => {
    if (!statuses.includes(order.status)) refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
  };
  const note = (order: Row, action: string, by: Person, meta: object = {}) => {
    order.events = [...(order.events ?? []), { action, actor: by.name, actor_role: by.title, at: now(), meta }];
  };
  const shown = ({ events: _, submitted_by: __, attachments, ...order }: Row) => {
    const short = shortages(company, order as Row);
    const operations = operationsOf(tables, order as Row);
    const hours = (minutes: string) => dec(sum(operations, (row) => row[minutes]) / 60);
    return {
      ...order,
      attachments: attachments.map(({ data: _, ...file }: Row) => file),
      work_order_count: operations.length,
      ...{ planned_hours: hours('planned_minutes'), routing_hours: hours('work_min') },
      is_late: isLate(order as Row),
      has_shortage: short.length > 0,
      materials: order.materials.map(({ unit_cost, cost_included, ...line }: Row) => {
        const used = Number(line.consumed_qty);
        const qty = Number(line.issued_qty) || Number(line.required_qty);
        return {
          ...line,
          free_available: isStock(line as Row)
            ? dec(freeStock(company, line.component_product_id, order.source_location_id), 3)
            : null,
          shortage: short.find(({ id }) => id === line.id)?.shortage ?? null,
          variance: used > 0 ? dec(used - Number(line.required_qty), 3) : null,
          line_cost: dec(cost_included ? qty * Number(unit_cost) : 0),
        };
      }),
    };
  };

  app.get(`${PATH}/:id`, (c) => c.json((need(c, ...VIEW), shown(one(c)))));
  app.get(`${PATH}/:id/work-orders`, (c) => {
    sees(c);
    const nameOf = (id: string) => tables.workCenters.find((center) => center.id === id)?.name ?? null;
    return c.json(
      operationsOf(tables, one(c)).map((row) => ({
        ...row,
        work_center_name: nameOf(row.work_center_id),
        labor_cost: dec(workedCost(row, 'planned_labor_cost')),
        machine_cost: dec(workedCost(row, 'planned_machine_cost')),
      })),
    );
  });
  app.get(`${PATH}/:id/audit`, (c) => c.json((need(c, ...VIEW), [...(one(c).events ?? [])].reverse())));
  app.get('/manufacturing/product-profiles/:product', (c) => {
    sees(c);
    const product = tables.products.find((row) => row.id === c.req.param('product'));
    return c.json({ shelf_life_days: product?.shelf_life_days ?? null });
  });
  app.post(PATH, async (c) => {
    const me = need(c, 'production_order.create');
    const order = newProductionOrder(tables, { ...(await body(c)), created_by: me.id } as never);
    note(order, 'created', me);
    return c.json(shown(order), 201);
  });

  type Step = (order: Row, sent: Record<string, any>, me: Person, c: Ctx) => object | undefined | void;
  /** What it gives is noted beside the step, or `as` in its place. */
  const step = (action: string, perms: string[], work: Step) =>
    app.post(`${PATH}/:id/${action}`, async (c) => {
      const me = need(c, ...perms);
      const order = one(c);
      const { as = NOTED[action] ?? 'updated', ...meta }: Record<string, any> = work(order, await body(c), me, c) ?? {};
      note(order, as, me, meta);
      return c.json(shown(order));
    });

  // ---------------------------------------------------------------- the way to the shop floor

  step('submit', ['production_order.create'], (order, _, me) => {
    mustBe(order, 'draft');
    Object.assign(order, { status: 'pending_approval', submitted_by: me.id });
  });
  step('approve', ['production_order.release'], (order, { override_reason }, me, c) => {
    mustBe(order, 'pending_approval');
    const approve = c.req.query('approve') === 'true';
    const can_override = me.role === 'owner';
    if (approve && order.submitted_by === me.id && !(can_override && override_reason)) {
      refuse(409, 'self_approval', 'Başqa istifadəçi təsdiqləməlidir.', { can_override });
    }
    order.status = approve ? 'approved' : 'draft';
    return { as: !approve ? 'rejected' : override_reason ? 'approval_override' : 'approved', reason: override_reason };
  });
  step('release', ['production_order.release'], (order) => {
    mustBe(order, 'draft', 'approved');
    if (order.status === 'draft' && settings.require_po_approval) refuse(409, 'needs_approval', 'Təsdiq lazımdır.');
    order.status = 'released';
  });
  step('close', ['production_order.close'], (order) => {
    mustBe(order, 'completed');
    if (Number(order.qc_hold_qty) > 0) refuse(409, 'qc_pending', 'Yoxlama bitməyib.', { qty: order.qc_hold_qty });
    order.status = 'closed';
  });
  step('cancel', ['production_order.close'], (order) => {
    if (!isOpen(order)) refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
    const operations = operationsOf(tables, order);
    if (order.materials.some((line: Row) => Number(line.issued_qty) > 0)) refuse(409, 'materials_issued');
    if (order.receipts.length > 0) refuse(409, 'goods_received');
    if (operations.some(({ status }) => status === 'done')) refuse(409, 'work_done');
    for (const line of order.materials) line.reserved_qty = '0.000';
    for (const operation of operations) operation.status = 'cancelled';
    order.status = 'cancelled';
  });

  // ---------------------------------------------------------------- when and where

  app.patch(`${PATH}/:id`, async (c) => {
    const me = need(c, 'production_order.create', 'manufacturing.plan');
    const order = one(c);
    if (!isOpen(order)) refuse(409, 'order_closed', 'Sifariş bağlanıb.');
    const sent = await body(c);
    const changes = Object.fromEntries(Object.entries(sent).filter(([name]) => PLANNED.includes(name)));
    const moved = order.materials.some((line: Row) => Number(line.issued_qty) > 0 || Number(line.reserved_qty) > 0);
    if ('source_location_id' in changes && moved) refuse(409, 'materials_moved');
    if ('fg_location_id' in changes && order.receipts.length > 0) refuse(409, 'goods_received');
    Object.assign(order, changes);
    note(order, 'updated', me);
    return c.json(shown(order));
  });
  step('plan', ['manufacturing.plan', 'production_order.release'], (order, { start }) => {
    if (!isOpen(order)) refuse(409, 'order_closed', 'Sifariş bağlanıb.');
    if (operationsOf(tables, order).length === 0) refuse(409, 'no_operations');
    place(tables, order, start ? Date.parse(start) : soon());
  });

  // ---------------------------------------------------------------- materials

  const source = (order: Row): string => order.source_location_id ?? refuse(409, 'no_source', 'Anbarı seçin.');
  /** What the order can take: its own reserve, and what nobody else has reserved. */
  const thereFor = (order: Row, line: Row) =>
    Math.max(0, freeStock(company, line.component_product_id, source(order)) + Number(line.reserved_qty));
  const mustHave = (order: Row, lines: Row[]) => {
    for (const line of lines) {
      const available = thereFor(order, line);
      if (available >= openOf(line)) continue;
      const detail = { product: line.component_name, available: dec(available, 3), need: dec(openOf(line), 3) };
      refuse(409, 'insufficient_stock', 'Anbarda mal çatmır.', detail);
    }
  };
  const waiting = (order: Row): Row[] => order.materials.filter((line: Row) => isStock(line) && openOf(line) > 0);

  step('reserve', ['production_order.issue'], (order) => {
    mustBe(order, 'approved', 'released');
    mustHave(order, waiting(order));
    for (const line of waiting(order)) line.reserved_qty = dec(openOf(line), 4);
    order.status = 'material_reserved';
  });
  step('unreserve', ['production_order.issue'], (order) => {
    mustBe(order, 'material_reserved');
    for (const line of order.materials) line.reserved_qty = '0.000';
    order.status = 'released';
  });
  step('issue', ['production_order.issue'], (order, { partial }) => {
    mustBe(order, ...WORKING);
    const lines = waiting(order);
    if (!partial) mustHave(order, lines);
    const taken = lines.map((line) => ({ line, qty: Math.min(openOf(line), thereFor(order, line)) }));
    if (!taken.some(({ qty }) => qty > 0)) refuse(409, lines.length > 0 ? 'insufficient_stock' : 'bad_status');
    for (const { line, qty } of taken.filter(({ qty }) => qty > 0)) {
      const move = { product_id: line.component_product_id, location_id: source(order), delta: -qty };
      books.stock.move({ ...move, reason: 'production_issue', ref_doc_no: order.po_no });
      line.issued_qty = dec(Number(line.issued_qty) + qty, 4);
      line.reserved_qty = dec(Math.max(0, Number(line.reserved_qty) - qty), 4);
    }
    order.status = 'in_production';
    spend(tables, order);
    return {
      materials: taken.map(({ line, qty }) => ({
        ...{ name: line.component_name, planned: dec(line.required_qty, 3), issued: dec(qty, 3) },
      })),
    };
  });
  const material = (order: Row, id: string): Row =>
    order.materials.find((line: Row) => line.id === id) ?? refuse(404, 'material_not_found', 'Sətir tapılmadı.');
  step('consume', ['production_order.issue'], (order, { lines }) => {
    mustBe(order, ...WORKING);
    for (const { qty } of lines) if (!(Number(qty) >= 0)) refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
    for (const { material_id, qty } of lines) material(order, material_id).consumed_qty = dec(qty, 4);
  });
  step('issue-method', ['production_order.create', 'production_order.issue'], (order, sent) => {
    if (!isOpen(order)) refuse(409, 'order_closed', 'Sifariş bağlanıb.');
    const { issue_method, operation_seq } = sent;
    Object.assign(material(order, sent.material_id), { issue_method, operation_seq });
  });
  step('substitute', ['production_order.create'], (order, { material_id, new_product_id, required_qty }) => {
    if (!isOpen(order)) refuse(409, 'order_closed', 'Sifariş bağlanıb.');
    const line = material(order, material_id);
    if (!isStock(line)) refuse(409, 'not_stock');
    if (Number(line.issued_qty) > 0) refuse(409, 'already_issued');
    if (!new_product_id && required_qty === null) refuse(422, 'nothing_to_change');
    if (required_qty !== null && !(Number(required_qty) > 0)) refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
    if (new_product_id) {
      const product = tables.products.find(({ id }) => id === new_product_id) ?? refuse(404, 'product_not_found');
      const { id: component_product_id, name_az: component_name, unit: uom, cost_price: unit_cost } = product;
      Object.assign(line, { component_product_id, component_name, uom, unit_cost });
    }
    if (required_qty !== null) line.required_qty = dec(required_qty, 4);
    line.reserved_qty = '0.000';
  });
  app.post(`${PATH}/:id/purchase-shortage`, async (c) => {
    const me = need(c, 'po.write');
    const order = one(c);
    const short = shortages(company, order);
    if (short.length === 0) refuse(409, 'no_shortage', 'Material çatışmazlığı yoxdur.');
    const { supplier_id } = await body(c);
    if (!tables.suppliers.some(({ id }) => id === supplier_id)) refuse(404, 'supplier_not_found');
    const lines = short.map((line) => ({
      ...{ product_id: line.component_product_id, qty: Number(line.shortage), unit_cost: null },
    }));
    const made = newPurchaseOrder(tables, { supplier_id, location_id: source(order), lines });
    note(order, 'purchase_from_shortage', me, { doc_no: made.doc_no });
    return c.json({ id: made.id, doc_no: made.doc_no, total: made.total }, 201);
  });

  // ---------------------------------------------------------------- finished goods

  /** Good ones go to the warehouse of finished goods, rejected ones to the one for damaged goods. */
  const store = (order: Row, good: number, rejected: number) => {
    const place = order.fg_location_id ?? refuse(409, 'no_fg_location', 'Anbarı seçin.');
    const damaged = settings.default_scrap_location_id ?? (rejected > 0 ? refuse(409, 'no_quarantine') : null);
    const move = { product_id: order.product_id, ref_doc_no: order.po_no };
    if (good > 0) books.stock.move({ ...move, location_id: place, delta: good, reason: 'production_receipt' });
    if (rejected > 0) books.stock.move({ ...move, location_id: damaged, delta: rejected, reason: 'qc_rejected' });
  };
  /** Good ones are worth what they have cost. */
  const value = (order: Row, good: number) => {
    spend(tables, order);
    if (good > 0) setCost(tables, find(tables.products, order.product_id), Number(order.unit_cost), good);
  };
  const receive = (order: Row, sent: Record<string, any>) => {
    mustBe(order, ...WORKING);
    const [accepted, rejected, scrap] = [sent.accepted_qty, sent.rejected_qty, sent.scrap_qty].map(Number);
    if (!(accepted > 0 && rejected >= 0 && scrap >= 0)) refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
    if (rejected + scrap > 0 && !sent.scrap_reason) refuse(422, 'scrap_reason_required', 'Səbəbi seçin.');
    if (sent.expiry_date && new Date(sent.expiry_date).toISOString().slice(0, 10) !== sent.expiry_date) {
      refuse(422, 'bad_date', 'Belə tarix yoxdur.');
    }
    const used = order.materials.filter(isStock);
    if (used.length > 0 && !used.some((line: Row) => Number(line.issued_qty) > 0)) refuse(409, 'materials_not_issued');
    const isDone = ({ status }: Row) => status === 'done' || status === 'cancelled';
    if (!operationsOf(tables, order).every(isDone)) refuse(409, 'operations_open');
    const held = order.requires_qc ? accepted : 0; // in no warehouse until it is decided on
    store(order, accepted - held, rejected);
    const add = (field: string, qty: number) => {
      order[field] = dec(Number(order[field]) + qty, 3);
    };
    add('accepted_qty', accepted);
    add('rejected_qty', rejected);
    add('scrap_qty', scrap);
    add('qc_hold_qty', held);
    if (held > 0) order.qc_status = 'pending';
    const all = sum(['accepted_qty', 'rejected_qty', 'scrap_qty'], (field) => order[field]);
    if (sent.finalize || all >= Number(order.planned_qty))
      Object.assign(order, { status: 'completed', completed_at: now() });
    else order.status = 'in_production';
    value(order, accepted - held);
    const receipts = tables.productionOrders.flatMap((row) => row.receipts);
    order.receipts.push({
      id: crypto.randomUUID(),
      receipt_no: numberAfter(receipts, 'receipt_no', 'HM'),
      received_at: now(),
      ...{ accepted_qty: dec(accepted, 3), rejected_qty: dec(rejected, 3), scrap_qty: dec(scrap, 3) },
      ...{ unit_cost: order.unit_cost, lot_no: sent.lot_no, expiry_date: sent.expiry_date },
      scrap_reason: sent.scrap_reason ?? null,
      ...{ qc_status: held > 0 ? 'pending' : 'not_required', qc_hold_qty: dec(held, 3) },
    });
  };
  step('receive', ['production_order.receive'], (order, sent) => {
    receive(order, sent);
    const { accepted_qty: accepted, rejected_qty: rejected, scrap_qty: scrap, scrap_reason: reason } = sent;
    return { accepted, rejected, scrap, reason };
  });
  step('qc', ['production_order.receive'], (order, { rejected_qty }) => {
    const held = Number(order.qc_hold_qty);
    const rejected = Number(rejected_qty);
    if (!(held > 0)) refuse(409, 'no_qc_hold');
    if (!(rejected >= 0 && rejected <= held)) refuse(422, 'bad_qc_qty');
    store(order, held - rejected, rejected);
    let left = rejected;
    for (const receipt of order.receipts.filter((row: Row) => Number(row.qc_hold_qty) > 0)) {
      const here = Math.min(left, Number(receipt.qc_hold_qty));
      const isAll = here === Number(receipt.qc_hold_qty);
      left -= here;
      receipt.accepted_qty = dec(Number(receipt.accepted_qty) - here, 3);
      receipt.rejected_qty = dec(Number(receipt.rejected_qty) + here, 3);
      Object.assign(receipt, {
        qc_hold_qty: '0.000',
        qc_status: isAll ? 'rejected' : here > 0 ? 'partial' : 'accepted',
      });
    }
    order.accepted_qty = dec(Number(order.accepted_qty) - rejected, 3);
    order.rejected_qty = dec(Number(order.rejected_qty) + rejected, 3);
    order.qc_hold_qty = '0.000';
    order.qc_status = rejected === held ? 'rejected' : rejected > 0 ? 'partial' : 'accepted';
    value(order, held - rejected);
  });
  orderFiles(company, { path: PATH, one, shown, note });
  orderVariance(company, PATH, one);
  return { step, receive };
}

/*
 * Keeps quality points, the checks made from them and the records of what did not pass. A check
 * copies the specs of its point when it is created, is measured one or more times while pending,
 * and is closed by a decision; a failing decision also opens a nonconformity that refers back to
 * it. Rows are stored with ids alone, and `pointOf`, `checkOf` and `ncrOf` add names and numbers
 * on the way out, so a renamed product shows at once in older rows.
 */
import type { Company } from '../company';
import { body, type Ctx, need, now, type Row, refuse } from '../kit';
import { numberAfter } from './goods';
import { sees } from './rights';

const PATH = '/manufacturing/quality';

/** What is checked, what came of it, and what did not pass. */
export function quality({ app, tables }: Company) {
  const { qualityPoints: points, qualityChecks: checks, ncrs, products, suppliers, productionOrders: orders } = tables;
  const productName = (id: string | null) => products.find((one) => one.id === id)?.name_az ?? null;
  const orderOf = (id: string | null) => orders.find((one) => one.id === id);

  // ---------------------------------------------------------------- points

  const pointOf = (row: Row) => ({ ...row, product_name: productName(row.product_id) });
  // The comma expression runs the rights check first and returns the rows after it, so a refusal
  // comes before anything is read.
  app.get(`${PATH}/points`, (c) => c.json((sees(c), points.map(pointOf))));
  app.post(`${PATH}/points`, async (c) => {
    need(c, 'manufacturing.quality');
    const row = { id: crypto.randomUUID(), ...(await body(c)) } as Row;
    points.push(row);
    return c.json(pointOf(row), 201);
  });
  app.put(`${PATH}/points/:id`, async (c) => {
    need(c, 'manufacturing.quality');
    const row =
      points.find((one) => one.id === c.req.param('id')) ??
      refuse(404, 'quality_point_not_found', 'Nəzarət nöqtəsi tapılmadı.');
    // The body is merged over the stored row, so fields that are not sent keep their values. The
    // id is put last so that the body cannot change it.
    return c.json(pointOf(Object.assign(row, await body(c), { id: row.id })));
  });

  // ---------------------------------------------------------------- checks

  const checkOf = (row: Row) => {
    // Point and order are looked up afresh at each reading and may be missing, in which case their
    // fields are null.
    const [point, order] = [points.find((one) => one.id === row.point_id), orderOf(row.po_id)];
    // The link is kept on the nonconformity, not on the check, so it has to be searched for from
    // this side.
    const ncr = ncrs.find((one) => one.check_id === row.id);
    return {
      ...row,
      point_name: point?.name ?? null,
      instructions: point?.instructions ?? null,
      product_name: productName(row.product_id),
      po_no: order?.po_no ?? null,
      po_qc_hold: Number(order?.qc_hold_qty ?? 0) > 0,
      supplier_name: suppliers.find((one) => one.id === row.supplier_id)?.name ?? null,
      ...{ ncr_id: ncr?.id ?? null, ncr_no: ncr?.ncr_no ?? null },
    };
  };
  const check = (c: Ctx) =>
    checks.find((one) => one.id === c.req.param('id')) ?? refuse(404, 'quality_check_not_found', 'Yoxlama tapılmadı.');

  app.get(`${PATH}/checks`, (c) => {
    sees(c);
    const result = c.req.query('result');
    return c.json(checks.filter((one) => !result || one.result === result).map(checkOf));
  });
  app.get(`${PATH}/checks/:id`, (c) => c.json((sees(c), checkOf(check(c)))));
  app.post(`${PATH}/checks`, async (c) => {
    need(c, 'manufacturing.quality', 'manufacturing.shopfloor');
    const sent = await body(c);
    const point = sent.point_id ? points.find((one) => one.id === sent.point_id) : undefined;
    // A point or an order is optional, but one that is named must exist. Both are looked up before
    // the row is made, so a refusal adds nothing.
    if (sent.point_id && !point) refuse(404, 'quality_point_not_found', 'Nəzarət nöqtəsi tapılmadı.');
    if (sent.po_id && !orderOf(sent.po_id)) refuse(404, 'production_order_not_found', 'Sifariş tapılmadı.');
    // Sent values override the empty defaults, but not what follows them: type and product are
    // resolved with fallbacks, and a new check is always pending with no measured values. The
    // product comes from the request, else from the point, else from the order.
    const row: Row = {
      id: crypto.randomUUID(),
      check_no: numberAfter(checks, 'check_no', 'KY'),
      ...{ point_id: null, po_id: null, wo_id: null, supplier_id: null, lot_no: null, qty: null, note: null },
      ...sent,
      point_type: point?.point_type ?? sent.point_type ?? 'final',
      product_id: sent.product_id ?? point?.product_id ?? orderOf(sent.po_id)?.product_id ?? null,
      measurements: (point?.specs ?? []).map((spec: Row) => ({ ...spec, value: null, ok: null })),
      ...{ result: 'pending', photo_count: 0, created_at: now(), checked_at: null, checked_by_name: null },
    };
    checks.unshift(row);
    return c.json(checkOf(row), 201);
  });
  app.post(`${PATH}/checks/:id/record`, async (c) => {
    const me = need(c, 'manufacturing.quality', 'manufacturing.shopfloor');
    const row = check(c);
    // A check can be saved again and again without a decision, as it then stays pending. Once
    // decided it is closed to further records.
    if (row.result !== 'pending') refuse(409, 'check_closed', 'Qərar artıq verilib.');
    const { measurements = [], result, decide, qty, rejected_qty, photo_count, note, ncr_title } = await body(c);
    // Limits are inclusive, and a null limit leaves that side open: with min 5 and max 10, a value
    // of 10 passes and 10.1 does not. A value not yet measured gives null, which is neither good
    // nor bad.
    const isFine = ({ value, min, max }: Row) =>
      value === null
        ? null
        : (min === null || Number(value) >= Number(min)) && (max === null || Number(value) <= Number(max));
    // The sent measurements replace the stored list as a whole, so a client must send them all
    // each time; leaving them out empties the list. Each `ok` is computed here and overrides the
    // one that was sent.
    Object.assign(row, {
      measurements: measurements.map((one: Row) => ({ ...one, ok: isFine(one) })),
      ...{ qty, photo_count, note },
    });
    // The result is the decision of the person and is not derived from the measurements, so a
    // check may pass with a value outside its limits.
    if (decide) Object.assign(row, { result, checked_at: now(), checked_by_name: me.name });
    // Takes over product, order, supplier and lot from the check. The affected quantity is what
    // was rejected, else the quantity checked, else zero.
    if (decide && result === 'fail') {
      ncrs.unshift({
        id: crypto.randomUUID(),
        ncr_no: numberAfter(ncrs, 'ncr_no', 'UY'),
        title: ncr_title ?? `${row.check_no}: yoxlamadan keçmədi`,
        ...{ product_id: row.product_id, po_id: row.po_id, supplier_id: row.supplier_id, lot_no: row.lot_no },
        qty_affected: rejected_qty ?? qty ?? '0',
        ...{ cause: null, decision: null, capa_action: null, capa_owner: null, capa_due: null, status: 'open' },
        ...{ created_at: now(), closed_at: null, check_id: row.id },
      });
    }
    return c.json(checkOf(row));
  });

  // ---------------------------------------------------------------- what did not pass

  const ncrOf = (row: Row) => ({
    ...row,
    product_name: productName(row.product_id),
    po_no: orderOf(row.po_id)?.po_no ?? null,
    check_no: checks.find((one) => one.id === row.check_id)?.check_no ?? null,
  });
  const ncr = (c: Ctx) =>
    ncrs.find((one) => one.id === c.req.param('id')) ?? refuse(404, 'ncr_not_found', 'Uyğunsuzluq tapılmadı.');
  // Keeps the closing time in step with the status. Saving a closed record again keeps its first
  // time, and any other status clears it, so reopening and closing gives a new one.
  const stamped = (row: Row) =>
    Object.assign(row, { closed_at: row.status === 'closed' ? (row.closed_at ?? now()) : null });

  app.get(`${PATH}/ncrs`, (c) => {
    sees(c);
    const status = c.req.query('status');
    return c.json(ncrs.filter((one) => !status || one.status === status).map(ncrOf));
  });
  app.get(`${PATH}/ncrs/:id`, (c) => c.json((sees(c), ncrOf(ncr(c)))));
  app.post(`${PATH}/ncrs`, async (c) => {
    need(c, 'manufacturing.quality');
    const made = { id: crypto.randomUUID(), ncr_no: numberAfter(ncrs, 'ncr_no', 'UY'), created_at: now() };
    // The body can override the prepared fields, and `stamped` runs after it so that a record
    // created as closed gets its closing time.
    const row = stamped({ ...made, check_id: null, closed_at: null, ...(await body(c)) });
    ncrs.unshift(row);
    return c.json(ncrOf(row), 201);
  });
  app.put(`${PATH}/ncrs/:id`, async (c) => {
    need(c, 'manufacturing.quality');
    const row = ncr(c);
    // The stored row is changed in place, and stamping must follow the merge because it reads the
    // new status.
    return c.json(ncrOf(stamped(Object.assign(row, await body(c), { id: row.id }))));
  });
}

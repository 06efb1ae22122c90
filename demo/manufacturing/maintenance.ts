import type { Company } from '../company';
import { body, type Ctx, dec, need, now, type Row, refuse, sum } from '../kit';
import { numberAfter } from './goods';
import { sees } from './rights';

const [EQUIPMENT, PATH] = ['/manufacturing/equipment', '/manufacturing/maintenance'];
const STEPS: Record<string, [from: string[], to: string]> = {
  start: [['planned'], 'in_progress'],
  finish: [['in_progress'], 'done'],
  cancel: [['planned', 'in_progress'], 'cancelled'],
};

/** The machines, and the work on them. */
export function maintenance({ app, tables, books }: Company) {
  const { equipment, maintenance: requests, workCenters, products } = tables;
  const centerName = (id: string | null) => workCenters.find((one) => one.id === id)?.name ?? null;

  const machine = (row: Row) => ({ ...row, work_center_name: centerName(row.work_center_id) });
  const checked = (sent: Record<string, any>, old?: Row) => {
    if (equipment.some((one) => one !== old && one.code === sent.code)) refuse(409, 'duplicate_code', 'Bu kod var.');
    return sent;
  };
  app.get(EQUIPMENT, (c) => c.json((sees(c), equipment.map(machine))));
  app.post(EQUIPMENT, async (c) => {
    need(c, 'manufacturing.maintenance');
    const sent = checked(await body(c));
    const row: Row = {
      id: crypto.randomUUID(),
      ...{ running_hours: sent.running_hours_offset, hours_since_service: '0', mtbf_hours: null, mttr_hours: null },
      ...{ breakdowns: 0, last_service_at: null },
      ...sent,
    };
    equipment.push(row);
    return c.json(machine(row), 201);
  });
  app.put(`${EQUIPMENT}/:id`, async (c) => {
    need(c, 'manufacturing.maintenance');
    const row =
      equipment.find((one) => one.id === c.req.param('id')) ??
      refuse(404, 'equipment_not_found', 'Avadanlıq tapılmadı.');
    return c.json(machine(Object.assign(row, checked(await body(c), row), { id: row.id })));
  });

  const shown = (row: Row) => ({
    ...row,
    equipment_name: equipment.find((one) => one.id === row.equipment_id)?.name ?? null,
    work_center_name: centerName(row.work_center_id),
  });
  const one = (c: Ctx) =>
    requests.find((row) => row.id === c.req.param('id')) ??
    refuse(404, 'maintenance_not_found', 'Təmir sorğusu tapılmadı.');

  app.get(PATH, (c) => {
    sees(c);
    const status = c.req.query('status');
    return c.json(requests.filter((row) => !status || row.status === status).map(shown));
  });
  app.get(`${PATH}/:id`, (c) => c.json((sees(c), shown(one(c)))));
  app.post(PATH, async (c) => {
    need(c, 'manufacturing.maintenance', 'manufacturing.shopfloor');
    const row: Row = {
      id: crypto.randomUUID(),
      req_no: numberAfter(requests, 'req_no', 'TS'),
      ...{ status: 'planned', started_at: null, finished_at: null, downtime_min: null, parts_cost: null },
      created_at: now(),
      ...(await body(c)),
    };
    requests.unshift(row);
    return c.json(shown(row), 201);
  });
  app.put(`${PATH}/:id`, async (c) => {
    need(c, 'manufacturing.maintenance');
    const row = one(c);
    if (!['planned', 'in_progress'].includes(row.status)) refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
    return c.json(shown(Object.assign(row, await body(c), { id: row.id })));
  });

  /** The spare parts leave their store. */
  const use = (row: Row) => {
    const place = row.parts_location_id ?? (row.parts.length > 0 ? refuse(422, 'no_location', 'Anbarı seçin.') : null);
    const parts = row.parts.map(({ product_id, qty }: Row) => ({
      product: products.find((one) => one.id === product_id) ?? refuse(404, 'product_not_found', 'Məhsul tapılmadı.'),
      qty: Number(qty),
    })) as { product: Row; qty: number }[];
    for (const { product, qty } of parts) {
      const available = books.stock.qty(product.id, place);
      if (available < qty) {
        const detail = { product: product.name_az, available: String(available), need: String(qty) };
        refuse(409, 'insufficient_stock', 'Anbarda mal çatmır.', detail);
      }
    }
    for (const { product, qty } of parts) {
      const move = { product_id: product.id, location_id: place, delta: -qty, reason: 'maintenance_parts' };
      books.stock.move({ ...move, ref_doc_no: row.req_no });
    }
    return dec(sum(parts, ({ product, qty }) => qty * Number(product.cost_price ?? 0)));
  };
  app.post(`${PATH}/:id/:action{start|finish|cancel}`, (c) => {
    need(c, 'manufacturing.maintenance');
    const row = one(c);
    const [from, status] = STEPS[c.req.param('action')];
    if (!from.includes(row.status)) refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
    if (status === 'in_progress') row.started_at = now();
    if (status === 'done') {
      const downtime_min = dec((Date.now() - Date.parse(row.started_at)) / 60_000, 0);
      Object.assign(row, { parts_cost: use(row), finished_at: now(), downtime_min });
      const served = equipment.find((one) => one.id === row.equipment_id);
      if (served) Object.assign(served, { hours_since_service: '0', last_service_at: now() });
    }
    row.status = status;
    return c.json(shown(row));
  });
}

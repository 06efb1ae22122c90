import type { Company } from '../company';
import { body, type Ctx, done, need, type Row, refuse } from '../kit';
import { sees } from './rights';

const OPEN = ['pending', 'ready', 'in_progress', 'paused'];
const PATH = '/manufacturing/work-centers';

/** Where operations are done, and why they stand still. */
export function workCenters({ app, tables }: Company) {
  const { workCenters: centers, downtimeReasons } = tables;
  const one = (c: Ctx) =>
    centers.find((row) => row.id === c.req.param('id')) ??
    refuse(404, 'work_center_not_found', 'İş mərkəzi tapılmadı.');
  const shown = (center: Row) => ({
    ...center,
    alternative_name: centers.find((row) => row.id === center.alternative_id)?.name ?? null,
  });
  const card = (center: Row) => {
    const here = (row: Row) => row.work_center_id === center.id;
    const [next] = tables.maintenance
      .filter((row) => here(row) && row.status === 'planned' && row.planned_start)
      .sort((a, b) => a.planned_start.localeCompare(b.planned_start));
    const equipmentName = (id: string) => tables.equipment.find((row) => row.id === id)?.name ?? null;
    return {
      ...shown(center),
      equipment: tables.equipment.filter(here),
      next_maintenance: next ? { ...next, equipment_name: equipmentName(next.equipment_id) } : null,
      queue: tables.productionSteps
        .filter((row) => here(row) && OPEN.includes(row.status))
        .map((row) => {
          const order = tables.productionOrders.find((po) => po.id === row.po_id);
          return { ...row, po_no: order?.po_no, product_name: order?.product_name ?? null };
        }),
    };
  };

  app.get(PATH, (c) => {
    sees(c);
    const all = c.req.query('include_inactive') === 'true';
    return c.json(centers.filter((row) => row.active || all).map(shown));
  });
  app.get(`${PATH}/:id`, (c) => c.json((sees(c), card(one(c)))));
  const writer = (c: Ctx) => need(c, 'manufacturing.plan', 'manufacturing.settings.manage');
  const checked = (sent: Record<string, any>, old?: Row) => {
    if (centers.some((row) => row !== old && row.code === sent.code)) refuse(409, 'duplicate_code', 'Bu kod var.');
    return sent;
  };
  app.post(PATH, async (c) => {
    writer(c);
    const center = { id: crypto.randomUUID(), ...checked(await body(c)) };
    centers.push(center);
    return c.json(shown(center), 201);
  });
  app.put(`${PATH}/:id`, async (c) => {
    writer(c);
    const center = one(c);
    return c.json(shown(Object.assign(center, checked(await body(c), center), { id: center.id })));
  });
  app.delete(`${PATH}/:id`, (c) => {
    writer(c);
    const center = one(c);
    const steps = tables.routings.flatMap((routing) => routing.operations as Row[]);
    if ([...steps, ...tables.productionSteps].some((row) => row.work_center_id === center.id)) {
      refuse(409, 'work_center_used', 'İş mərkəzi marşrutlarda və ya sifarişlərdə işlənir, silinmir.');
    }
    centers.splice(centers.indexOf(center), 1);
    return done(c);
  });

  const REASONS = '/manufacturing/downtime-reasons';
  app.get(REASONS, (c) => {
    sees(c);
    return c.json(downtimeReasons.filter((row) => row.kind === (c.req.query('kind') ?? 'downtime')));
  });
  const reason = (sent: Record<string, any>, old?: Row) => {
    const kind = old?.kind ?? 'downtime';
    if (downtimeReasons.some((row) => row !== old && row.kind === kind && row.code === sent.code)) {
      refuse(409, 'duplicate_code', 'Bu kod var.');
    }
    return { ...sent, kind };
  };
  app.post(REASONS, async (c) => {
    need(c, 'manufacturing.settings.manage');
    const row = { id: crypto.randomUUID(), ...reason(await body(c)) };
    downtimeReasons.push(row);
    return c.json(row, 201);
  });
  app.put(`${REASONS}/:id`, async (c) => {
    need(c, 'manufacturing.settings.manage');
    const row =
      downtimeReasons.find((one) => one.id === c.req.param('id')) ??
      refuse(404, 'reason_not_found', 'Səbəb tapılmadı.');
    return c.json(Object.assign(row, reason(await body(c), row), { id: row.id }));
  });
}

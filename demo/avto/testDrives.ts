import type { Company } from '../company';
import { body, type Ctx, find, need, now, type Row, refuse } from '../kit';
import { named, SEES_SALES } from './carBook';
import { addCarFile } from './cars';
import { moveLead } from './leads';

const OPEN = ['booked', 'started'];

export function testDrives({ app, tables }: Company) {
  const driveOf = (c: Ctx) => find(tables.avtoDrives, c.req.param('id'));
  const show = (drive: Row) => {
    const car = find(tables.avtoCars, drive.vehicle_id);
    return { ...drive, vehicle: { ...named(car), mileage_km: car.mileage_km ?? null } };
  };

  app.get('/avto/test-drives', (c) => {
    need(c, ...SEES_SALES);
    return c.json(
      tables.avtoDrives.map(({ id, vehicle_id, status, starts_at, ends_at }) => ({
        ...{ id, vehicle_id, status, starts_at, ends_at },
      })),
    );
  });
  app.get('/avto/test-drives/:id', (c) => {
    need(c, ...SEES_SALES);
    return c.json(show(driveOf(c)));
  });
  app.post('/avto/test-drives', async (c) => {
    const me = need(c, 'avto.sales');
    const { vehicle_id, lead_id, name, phone, starts_at, ends_at } = await body(c);
    const overlaps = tables.avtoDrives.some(
      (one) =>
        one.vehicle_id === vehicle_id &&
        OPEN.includes(one.status) &&
        one.starts_at < ends_at &&
        one.ends_at > starts_at,
    );
    if (overlaps) refuse(409, 'slot_taken', 'Bu vaxt avtomobil başqa test-drayvdadır.');
    const lead = lead_id ? find(tables.avtoLeads, lead_id) : null;
    const drive: Row = {
      ...{ id: crypto.randomUUID(), vehicle_id, lead_id: lead_id ?? null, status: 'booked', starts_at, ends_at },
      ...{ customer: lead?.customer ?? { name, phone }, start_km: null, fuel_pct: null, end_km: null },
      ...{ licence_file_id: null, signature_file_id: null, created_at: now() },
    };
    tables.avtoDrives.unshift(drive);
    moveLead(tables, lead_id, 'test_drive', me);
    return c.json(show(drive), 201);
  });
  app.post('/avto/test-drives/:id/files/:kind{licence|signature}', async (c) => {
    need(c, 'avto.sales');
    const drive = driveOf(c);
    const { file } = await c.req.parseBody();
    if (!(file instanceof File)) return refuse(422, 'file_missing', 'Fayl yoxdur.');
    const car = find(tables.avtoCars, drive.vehicle_id);
    const data = Buffer.from(await file.arrayBuffer());
    drive[`${c.req.param('kind')}_file_id`] = addCarFile(car, { kind: 'drive', type: file.type, data });
    return c.json(show(drive), 201);
  });
  app.post('/avto/test-drives/:id/:action{start|finish|cancel}', async (c) => {
    need(c, 'avto.sales');
    const drive = driveOf(c);
    const action = c.req.param('action');
    const from = { start: ['booked'], finish: ['started'], cancel: OPEN }[action] ?? [];
    if (!from.includes(drive.status)) refuse(409, 'wrong_status', 'Test-drayvın statusu buna icazə vermir.');
    if (action === 'start' && !drive.licence_file_id) refuse(409, 'licence_required', 'Vəsiqənin şəkli lazımdır.');
    const { start_km = drive.start_km, fuel_pct = drive.fuel_pct, end_km = drive.end_km } = await body(c);
    if (end_km && end_km < start_km) refuse(422, 'km_below_start', 'Yürüş çıxışdakından az ola bilməz.');
    const status = { start: 'started', finish: 'done', cancel: 'cancelled' }[action];
    if (end_km) find(tables.avtoCars, drive.vehicle_id).mileage_km = end_km;
    return c.json(show(Object.assign(drive, { start_km, fuel_pct, end_km, status })));
  });
}

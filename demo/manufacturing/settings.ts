/*
 * Serves and changes the single row of production settings, and can add a sample work center with
 * an order for it. The routes share the row object taken at the start, so a change is written into
 * that object and not put in its place.
 */
import type { Company } from '../company';
import { body, day, need, type Row, refuse, uuid } from '../kit';
import { madeId } from './goods';
import { newProductionOrder } from './orders';
import { sees } from './rights';

/** How the company produces. */
export function productionSettings({ app, tables }: Company) {
  const [settings] = tables.mfgSettings;
  const now = () => {
    const { id: _, ...shown } = settings;
    return shown;
  };
  app.get('/manufacturing/settings', (c) => c.json((sees(c), now())));
  app.patch('/manufacturing/settings', async (c) => {
    need(c, 'manufacturing.settings.manage');
    // The id comes last so that one in the body cannot replace it.
    Object.assign(settings, await body(c), { id: settings.id });
    return c.json(now());
  });
  app.post('/manufacturing/demo-seed', (c) => {
    need(c, 'manufacturing.settings.manage');
    // The id comes from a fixed text, and the check below relies on getting the same one each
    // time: a second call finds the row and is refused before anything is added.
    const id = uuid('sample work center');
    if (tables.workCenters.some((row) => row.id === id)) refuse(409, 'demo_exists', 'Nümunələr var.');
    // Fields not named here are taken over from the first work center.
    const center: Row = { ...tables.workCenters[0], id, code: 'NMN-1', name: 'Nümunə iş mərkəzi' };
    tables.workCenters.push(center);
    newProductionOrder(tables, { product_id: madeId('paxlava'), planned_qty: 10, due_date: day(14) });
    return c.json({ products: 0, work_centers: 1, orders: 1 });
  });
}

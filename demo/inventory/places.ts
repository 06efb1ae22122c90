/*
 * Lists, adds, changes and deletes the places where goods lie. Adding and changing share
 * `checked`, which lets through only the name, the code and whether the place is active. Deleting
 * is for places that no document names; their remaining stock is cleared to the place for damaged
 * goods first.
 */
import type { Company } from '../company';
import { body, done, find, need, nextNo, type Row, refuse } from '../kit';

/** Where goods lie. What a place holds goes to the damaged goods when it is given up. */
export function places({ app, tables, books }: Company) {
  const { locations } = tables;

  /** The places in use; those for damaged goods and the closed ones when they are asked for. */
  app.get('/locations', (c) => {
    need(c);
    const { include_inactive, include_damaged } = c.req.query();
    // This lifts both conditions, so the places for damaged goods come along without being asked
    // for.
    const all = include_inactive === 'true';
    return c.json(
      locations.filter((one) => all || (one.active && (!one.is_damaged_bucket || include_damaged === 'true'))),
    );
  });

  const checked = ({ name, code, active }: Record<string, any>, old: Row | null) => {
    if (!String(name ?? '').trim()) refuse(422, 'name_required', 'Məkanın adı yazılmayıb.');
    // `old` is skipped so that a place can keep its own code when it is changed. An empty code is
    // not compared, so several places may go without one.
    if (code && locations.some((one) => one !== old && one.code === code)) {
      refuse(409, 'code_exists', 'Bu kod başqa məkandadır.');
    }
    return { name, code: code ?? null, active: active ?? true };
  };
  app.post('/locations', async (c) => {
    need(c, 'admin.config');
    const fields = checked(await body(c), null);
    const row = { id: crypto.randomUUID(), location_type: 'warehouse', is_damaged_bucket: false, ...fields };
    locations.push(row);
    return c.json(row, 201);
  });
  app.patch('/locations/:id', async (c) => {
    need(c, 'admin.config');
    const row = find(locations, c.req.param('id'));
    // The old row is merged in first, so a change of the name alone passes the name check and
    // keeps the code and the active flag.
    return c.json(Object.assign(row, checked({ ...row, ...(await body(c)) }, row)));
  });

  const WORKS = ['salesOrders', 'purchaseOrders', 'shifts', 'scales', 'stockCounts', 'writeOffs'];
  app.delete('/locations/:id', (c) => {
    need(c, 'admin.config');
    const row = find(locations, c.req.param('id'));
    // The place for damaged goods must stay, as it receives what the others leave behind.
    const used =
      row.is_damaged_bucket ||
      row.location_type === 'car' ||
      tables.moneyNodes.some((node) => node.shop_location_id === row.id) ||
      WORKS.some((name) => tables[name]?.some((one) => one.location_id === row.id));
    if (used) refuse(409, 'location_in_use', 'Bu məkanda sənədlər var: onu silmək olmaz, passiv edin.');
    const damaged = locations.find((one) => one.is_damaged_bucket) as Row;
    // Clearing comes before the place leaves the list, under the next number of the stock
    // transfers.
    books.stock.clear(row.id, damaged.id, nextNo(tables.stockTransfers, 'KC'));
    locations.splice(locations.indexOf(row), 1);
    return done(c);
  });
}

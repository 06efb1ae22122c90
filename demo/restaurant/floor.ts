/*
 * Keeps restaurants, their areas and their tables as rows in the arrays of `tables`, and registers
 * the endpoints that list and change them. Reads go through `sees`; writes ask `need` for the
 * manage right before they touch a row. Updates alter the stored row in place, so other modules
 * that look it up find the change at once. A table's status is worked out by `house` from its open
 * orders, with the stored `state` as the fallback.
 */
import type { Company } from '../company';
import { body, done, find, need, type Row, refuse } from '../kit';
import type { House } from './house';
import { sees } from './rights';

const MANAGE = 'restaurant.settings.manage';
const TYPES = `full_service casual_dining fine_dining quick_service fast_food cafe bar bakery cloud_kitchen food_court
  mixed`.split(/\s+/);

/** The restaurants, their zones and tables. */
export function floor({ app, tables }: Company, house: House) {
  const { restaurants, diningAreas, restTables } = tables;
  // `own` is the id of the row being updated, so that it may keep its code. The caller picks the
  // scope: restaurants are compared with one another, tables just within their restaurant, so two
  // restaurants may both have a table T1.
  const codeIsFree = (rows: Row[], code: string, own?: string) => {
    if (rows.some((one) => one.code === code && one.id !== own)) refuse(409, 'duplicate_code', 'Bu kod tutulub.');
  };
  // Hands the body back unchanged, for use right where it is checked. An update has to send
  // `restaurant_type` too, because undefined is not in TYPES.
  const checked = (sent: Row, own?: string) => {
    if (!TYPES.includes(sent.restaurant_type)) refuse(422, 'bad_type', 'Növ düzgün deyil.');
    codeIsFree(restaurants, sent.code, own);
    return sent;
  };
  app.get('/restaurant/restaurants', (c) => c.json((sees(c), restaurants)));
  app.post('/restaurant/restaurants', async (c) => {
    need(c, MANAGE);
    const row = { ...checked((await body(c)) as Row), id: crypto.randomUUID() };
    restaurants.push(row);
    return c.json(row, 201);
  });
  app.put('/restaurant/restaurants/:id', async (c) => {
    need(c, MANAGE);
    const row = house.restaurant(c.req.param('id'));
    // The body is checked before `Object.assign` writes, so a refused update leaves the row as it
    // was. The id comes last and outweighs one in the body.
    return c.json(Object.assign(row, checked((await body(c)) as Row, row.id), { id: row.id }));
  });

  const shown = ({ state: _, restaurant_id: __, ...table }: Row) => table;
  const of = (rows: Row[], id: string | undefined) => rows.filter((one) => one.restaurant_id === id);
  const table = (id: string | undefined): Row =>
    restTables.find((one) => one.id === id) ?? refuse(404, 'table_not_found', 'Masa tapılmadı.');

  app.get('/restaurant/restaurants/:id/areas', (c) => c.json((sees(c), of(diningAreas, c.req.param('id')))));
  app.post('/restaurant/restaurants/:id/areas', async (c) => {
    need(c, MANAGE);
    const { id: restaurant_id } = house.restaurant(c.req.param('id'));
    const row = { ...(await body(c)), id: crypto.randomUUID(), restaurant_id };
    diningAreas.push(row);
    return c.json(row, 201);
  });
  app.delete('/restaurant/areas/:id', (c) => {
    need(c, MANAGE);
    const row = diningAreas.find((one) => one.id === c.req.param('id')) ?? refuse(404, 'area_not_found');
    diningAreas.splice(diningAreas.indexOf(row), 1);
    // Tables outlive their area; without this they would point to a row that is gone.
    for (const one of restTables) if (one.area_id === row.id) one.area_id = null;
    return done(c);
  });

  app.get('/restaurant/restaurants/:id/tables', (c) => {
    sees(c);
    const rows = of(restTables, c.req.param('id'));
    return c.json(rows.map((one) => ({ ...shown(one), status: house.tableStatus(one) })));
  });
  app.post('/restaurant/restaurants/:id/tables', async (c) => {
    need(c, MANAGE);
    const { id: restaurant_id } = house.restaurant(c.req.param('id'));
    const sent = await body(c);
    codeIsFree(of(restTables, restaurant_id), sent.code);
    // The fields after `...sent` win over the same names in the body.
    const row = { ...sent, id: crypto.randomUUID(), restaurant_id, state: 'available', qr_token: null };
    restTables.push(row);
    return c.json(shown(row), 201);
  });
  app.put('/restaurant/tables/:id', async (c) => {
    need(c, MANAGE);
    const row = table(c.req.param('id'));
    const sent = await body(c);
    codeIsFree(of(restTables, row.restaurant_id), sent.code, row.id);
    return c.json(shown(Object.assign(row, sent, { id: row.id })));
  });
  app.delete('/restaurant/tables/:id', (c) => {
    need(c, MANAGE);
    const row = table(c.req.param('id'));
    // `ordersAt` leaves out closed, cancelled and voided orders, so past orders don't keep a table
    // from being removed.
    if (house.ordersAt(row).length > 0) refuse(409, 'bad_status', 'Masada açıq sifariş var.');
    restTables.splice(restTables.indexOf(row), 1);
    return done(c);
  });
  app.post('/restaurant/tables/:id/rotate-qr', (c) => {
    need(c, MANAGE);
    find(restTables, table(c.req.param('id')).id).qr_token = crypto.randomUUID();
    return done(c);
  });
}

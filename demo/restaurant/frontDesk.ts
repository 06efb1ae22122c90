/*
 * Keeps reservations and the waitlist, two lists that work alike: a loop registers the same create
 * and status endpoints for both. The reads filter by the restaurant in the query, which
 * `house.asked` refuses if it is unknown.
 */
import type { Company } from '../company';
import { body, need, type Row, refuse } from '../kit';
import type { House } from './house';
import { sees } from './rights';

const PATH = '/restaurant/frontdesk';

/** Who comes at what time, and who waits at the door. */
export function frontDesk({ app, tables }: Company, house: House) {
  const { reservations, waitlist } = tables;
  const of = (rows: Row[], { id }: Row) => rows.filter((one) => one.restaurant_id === id);

  app.get(`${PATH}/reservations`, (c) => {
    sees(c);
    const day = c.req.query('res_date');
    // Without `res_date` the reservations of every day are returned.
    return c.json(of(reservations, house.asked(c)).filter((one) => !day || one.res_date === day));
  });
  app.get(`${PATH}/waitlist`, (c) => c.json((sees(c), of(waitlist, house.asked(c)))));
  for (const [name, rows, status, code] of [
    ['reservations', reservations, 'requested', 'reservation_not_found'],
    ['waitlist', waitlist, 'waiting', 'waitlist_not_found'],
  ] as const) {
    app.post(`${PATH}/${name}`, async (c) => {
      need(c, 'restaurant.pos');
      const sent = await body(c);
      // Called just for its refusal: nothing is stored for an unknown restaurant.
      house.restaurant(sent.restaurant_id);
      // The starting status overrides one sent in the body.
      const row = { ...sent, id: crypto.randomUUID(), status };
      rows.push(row);
      return c.json(row, 201);
    });
    app.post(`${PATH}/${name}/:id/status`, async (c) => {
      need(c, 'restaurant.pos');
      const row = rows.find((one) => one.id === c.req.param('id')) ?? refuse(404, code);
      return c.json(Object.assign(row, { status: (await body(c)).status }));
    });
  }
}

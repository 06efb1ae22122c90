/*
 * Stores routings and shows each with its time and cost. These figures are computed by `workOf` at
 * every reading and are not saved, so they follow changes in the tables. A write goes through
 * `checked` before the table is touched and through `settle` after it, which keeps a single
 * default among routings of the same product and recipe.
 */
import type { Company } from '../company';
import { body, type Ctx, dec, done, need, type Row, refuse } from '../kit';
import { workOf } from './costs';
import { sees } from './rights';

const PATH = '/manufacturing/routings';

/** By which operations products are made. */
export function productRoutings({ app, tables }: Company) {
  const { routings, products, boms, workCenters } = tables;
  const shown = (routing: Row) => {
    // Costs are shown for one run of the recipe, or for a quantity of 1 when the routing has no
    // recipe that can be found.
    const costing_qty = boms.find((one) => one.id === routing.bom_id)?.output_qty ?? '1';
    const { minutes, labor, machine } = workOf(tables, routing.operations, Number(costing_qty));
    return {
      ...routing,
      product_name: products.find((one) => one.id === routing.product_id)?.name_az ?? null,
      costing_qty,
      total_minutes: dec(minutes, 1),
      labor_cost: dec(labor),
      machine_cost: dec(machine),
    };
  };
  const one = (c: Ctx) =>
    routings.find((row) => row.id === c.req.param('id')) ?? refuse(404, 'routing_not_found', 'Marşrut tapılmadı.');

  app.get(PATH, (c) => {
    sees(c);
    const { bom_id, product_id } = c.req.query();
    return c.json(
      routings
        .filter((row) => (!bom_id || row.bom_id === bom_id) && (!product_id || row.product_id === product_id))
        .map(shown),
    );
  });
  app.get(`${PATH}/:id`, (c) => c.json((sees(c), shown(one(c)))));
  const checked = (sent: Record<string, any>) => {
    // Looks at the request alone, so an update must send the product again even if it has not
    // changed. Operations may be left out.
    if (!products.some((row) => row.id === sent.product_id)) refuse(404, 'product_not_found', 'Məhsul tapılmadı.');
    for (const step of sent.operations ?? []) {
      if (!workCenters.some((row) => row.id === step.work_center_id)) {
        refuse(404, 'work_center_not_found', 'İş mərkəzi tapılmadı.');
      }
    }
    return sent;
  };
  /** A product has one routing by default, and so has a recipe. */
  const settle = (routing: Row) => {
    // Only a routing saved as default affects others; saving one that is not can leave a product
    // without a default.
    if (!routing.is_default) return routing;
    for (const row of routings) {
      // Rivals share both product and recipe, so a product may have one default for each recipe
      // and another for none.
      const isRival = row !== routing && row.product_id === routing.product_id && row.bom_id === routing.bom_id;
      if (isRival) row.is_default = false;
    }
    return routing;
  };
  app.post(PATH, async (c) => {
    need(c, 'manufacturing.plan', 'bom.update', 'bom.create');
    const routing = { id: crypto.randomUUID(), ...checked(await body(c)) } as Row;
    routings.unshift(routing);
    return c.json(shown(settle(routing)), 201);
  });
  app.put(`${PATH}/:id`, async (c) => {
    need(c, 'manufacturing.plan', 'bom.update');
    const routing = one(c);
    // The body is checked before `Object.assign` changes anything, so a refusal leaves the stored
    // routing as it was. The id comes last and cannot be overwritten.
    return c.json(shown(settle(Object.assign(routing, checked(await body(c)), { id: routing.id }))));
  });
  app.delete(`${PATH}/:id`, (c) => {
    need(c, 'manufacturing.plan', 'bom.update');
    // `one` refuses an unknown id before the removal. Otherwise an index of -1 would take away the
    // last routing.
    routings.splice(routings.indexOf(one(c)), 1);
    return done(c);
  });
}

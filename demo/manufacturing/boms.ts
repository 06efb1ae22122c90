import type { Company } from '../company';
import { body, type Ctx, dec, done, need, now, type Row, refuse } from '../kit';
import { materialCost, treeOf } from './costs';
import { numberAfter } from './goods';
import { sees } from './rights';

const STEPS: Record<string, string[]> = {
  approved: ['draft'],
  active: ['approved'],
  archived: ['approved', 'active'],
};
/** Change orders to which a new version belongs. */
const OWNING = ['draft', 'pending', 'approved'];

/** Makes it the recipe by which its product is made from now on. */
export function activate({ boms }: Company['tables'], bom: Row) {
  bom.status = 'active';
  const others = boms.filter((one) => one.product_id === bom.product_id && one !== bom);
  if (!others.some((one) => one.is_default && one.status === 'active')) bom.is_default = true;
  if (bom.is_default) for (const one of others) one.is_default = false;
}

/** The recipes of what is made. */
export function recipes({ app, tables }: Company) {
  const { products, boms } = tables;
  const nameOf = (id: string | null) => products.find((one) => one.id === id)?.name_az ?? null;
  const shown = (bom: Row) => ({
    ...bom,
    product_name: nameOf(bom.product_id),
    lines: bom.lines.map((line: Row) => ({ ...line, component_name: nameOf(line.component_product_id) })),
  });
  const one = (c: Ctx) =>
    boms.find((row) => row.id === c.req.param('id')) ?? refuse(404, 'bom_not_found', 'Resept tapılmadı.');
  const owner = (bom: Row) => tables.ecos.find((eco) => eco.new_bom_id === bom.id && OWNING.includes(eco.status));

  const checked = (sent: Record<string, any>) => {
    const known = (id: string | null) => id === null || nameOf(id) !== null;
    if (!sent.product_id || !known(sent.product_id)) refuse(404, 'product_not_found', 'Məhsul tapılmadı.');
    for (const line of sent.lines ?? []) {
      if (!known(line.component_product_id)) refuse(404, 'product_not_found', 'Məhsul tapılmadı.');
      if (!(Number(line.qty) > 0)) refuse(422, 'bad_qty', 'Miqdar düzgün deyil.');
    }
    return sent;
  };

  app.get('/manufacturing/boms', (c) => {
    sees(c);
    const { status, product_id } = c.req.query();
    const found = boms.filter(
      (bom) => (!status || bom.status === status) && (!product_id || bom.product_id === product_id),
    );
    return c.json(
      found.map(({ lines, ...bom }) => ({
        ...bom,
        product_name: nameOf(bom.product_id),
        line_count: lines.length,
        estimated_cost_per_unit: lines.length > 0 ? dec(materialCost(tables, { ...bom, lines } as Row), 4) : null,
      })),
    );
  });
  app.get('/manufacturing/boms/:id', (c) => c.json((sees(c), shown(one(c)))));
  app.get('/manufacturing/boms/:id/tree', (c) => c.json((sees(c), treeOf(tables, one(c)))));
  app.post('/manufacturing/boms', async (c) => {
    need(c, 'bom.create');
    const sent = checked(await body(c));
    const bom = {
      id: crypto.randomUUID(),
      bom_no: numberAfter(boms, 'bom_no', 'RS'),
      version: 1,
      status: 'draft',
      created_at: now(),
      ...sent,
    } as Row;
    boms.unshift(bom);
    return c.json(shown(bom), 201);
  });
  app.put('/manufacturing/boms/:id', async (c) => {
    need(c, 'bom.update');
    const bom = one(c);
    if (!['draft', 'rejected'].includes(bom.status)) refuse(409, 'bom_not_editable', 'Resept kilidlidir.');
    return c.json(shown(Object.assign(bom, checked(await body(c)), { id: bom.id })));
  });
  app.post('/manufacturing/boms/:id/status', async (c) => {
    need(c, 'bom.approve');
    const [bom, { status }] = [one(c), await body(c)];
    if (!STEPS[status]?.includes(bom.status)) refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
    const eco = owner(bom);
    if (eco) refuse(409, 'bom_owned_by_eco', 'Bu versiya dəyişiklik sorğusunundur.', { eco_no: eco.eco_no });
    if (status === 'active') activate(tables, bom);
    else bom.status = status;
    return c.json(shown(bom));
  });
  app.delete('/manufacturing/boms/:id', (c) => {
    need(c, 'bom.delete');
    const bom = one(c);
    if (!['draft', 'rejected'].includes(bom.status)) refuse(409, 'bom_not_deletable', 'Bu resept silinmir.');
    boms.splice(boms.indexOf(bom), 1);
    return done(c);
  });
}

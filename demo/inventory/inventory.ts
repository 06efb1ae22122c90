import type { Company } from '../company';
import { body, done, find, need, type Row, refuse, resource, uuid } from '../kit';

const UNITS: [code: string, az: string, ru: string][] = [
  ['pcs', 'ədəd', 'штука'],
  ['kg', 'kiloqram', 'килограмм'],
  ['g', 'qram', 'грамм'],
  ['l', 'litr', 'литр'],
  ['m', 'metr', 'метр'],
  ['m2', 'kvadrat metr', 'квадратный метр'],
  ['box', 'qutu', 'коробка'],
  ['pack', 'paket', 'упаковка'],
];
const CURRENCIES: [code: string, symbol: string][] = [
  ['AZN', '₼'],
  ['USD', '$'],
  ['EUR', '€'],
];

const element = (type: string, x: number, y: number, w: number, h: number, fontSize: number, bold = false) => ({
  type,
  x,
  y,
  w,
  h,
  fontSize,
  bold,
  visible: true,
});

/** A label with the name above, the barcode in the middle and the price below. */
const label = (id: string, name: string, w: number, h: number, is_default = false): Row => ({
  id,
  name,
  page_w: w,
  page_h: h,
  is_default,
  elements: [
    element('name', 2, 1.5, w - 4, h * 0.2, h > 25 ? 8 : 6, true),
    element('barcode', 2, h * 0.25, w - 4, h * 0.42, 7),
    element('price', 2, h * 0.72, (w - 4) * 0.6, h * 0.22, h > 25 ? 13 : 9, true),
    element('unit', 2 + (w - 4) * 0.62, h * 0.75, (w - 4) * 0.38, h * 0.18, 6),
  ],
});
const scaleLabel = (id: string, name: string, w: number, h: number): Row => ({
  ...label(id, name, w, h),
  elements: [
    element('name', 2, 1.5, w - 4, h * 0.25, 7, true),
    element('plu', 2, h * 0.3, w - 4, h * 0.4, 16, true),
    element('price', 2, h * 0.74, w - 4, h * 0.22, 10, true),
  ],
});
const BUILT_IN = 9;

export function inventory({ app, tables }: Company) {
  tables.uoms = UNITS.map(([code, name_az, name_ru]) => ({
    id: uuid(`unit ${code}`),
    code,
    name_az,
    name_ru,
    active: true,
    allows_decimal: ['kg', 'g', 'l', 'm', 'm2'].includes(code),
  }));
  tables.currencies = CURRENCIES.map(([code, symbol]) => ({
    id: code,
    code,
    symbol,
    active: true,
    decimals: 2,
    is_base: code === 'AZN',
  }));
  tables.labelTemplates = [
    label('xp58mm-58x40', 'Termo 58×40', 58, 40),
    label('xp58mm-58x30', 'Termo 58×30', 58, 30),
    label('xp-40x20', 'Termo 40×20', 40, 20),
    label('xp58mm-58x25', 'Termo 58×25', 58, 25),
    label('xp350b-60x40', 'Rulon 60×40', 60, 40),
    label('xp350b-40x30', 'Rulon 40×30', 40, 30),
    scaleLabel('scale-58x40-plu', 'Tərəzi 58×40', 58, 40),
    scaleLabel('scale-40x20-plu', 'Tərəzi 40×20', 40, 20),
    label('a4-grid', 'A4 vərəqi', 70, 37),
    label('tpl-shelf', 'Rəf etiketi', 80, 50, true),
  ];
  const builtIn = new Set(tables.labelTemplates.slice(0, BUILT_IN).map((one) => one.id));

  resource(app, '/uoms', tables.uoms, { write: ['admin.config'], search: ['code', 'name_az'] });
  resource(app, '/currencies', tables.currencies, { write: ['admin.config'] });
  app.get('/label-templates', (c) => c.json((need(c), tables.labelTemplates)));
  app.put('/label-templates/:id', async (c) => {
    need(c, 'catalog.write');
    const id = c.req.param('id');
    const { name, page_w, page_h, elements, is_default } = await body(c);
    if (!name) return refuse(422, 'name_required', 'Şablonun adı yoxdur.');
    if (is_default) for (const one of tables.labelTemplates) one.is_default = false;
    const fields = { id, name, page_w, page_h, elements, is_default: Boolean(is_default) };
    const known = tables.labelTemplates.find((one) => one.id === id);
    if (!known) tables.labelTemplates.push(fields);
    return c.json(known ? Object.assign(known, fields) : fields);
  });
  app.delete('/label-templates/:id', (c) => {
    need(c, 'catalog.write');
    const known = find(tables.labelTemplates, c.req.param('id'));
    if (builtIn.has(known.id)) return refuse(409, 'template_built_in', 'Bu şablon silinmir.');
    tables.labelTemplates.splice(tables.labelTemplates.indexOf(known), 1);
    return done(c);
  });
}

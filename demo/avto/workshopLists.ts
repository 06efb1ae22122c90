/*
 * Fills the bays, job types and booking settings with their starting rows and registers the routes
 * that read and change them. `resource` serves the bays and job types from the very arrays set up
 * here, under shared rules and a check for unique names. Norms for a make or model live inside
 * their job type and have their own routes, while the settings are a single row that is merged on
 * saving.
 */
import type { Company } from '../company';
import { body, done, find, need, type Row, refuse, resource, uuid } from '../kit';

const USES = ['avto.service', 'avto.manage'];
const READS = [...USES, 'avto.mechanic', 'avto.view'];

/**
 * The last value tells whether the bay is in use and counts as true when left out. The order of
 * the rows becomes their `sort`, from 1 for the first lift to 6 for the wash.
 */
const BAYS: [string, string, string, boolean?][] = [
  ['lift1', 'Lift 1', 'lift'],
  ['lift2', 'Lift 2', 'lift'],
  ['lift3', 'Lift 3 (təmirdə)', 'lift', false],
  ['wheels', 'Təkər və açılış', 'other'],
  ['paint', 'Boya kamerası', 'paint'],
  ['wash', 'Yuma', 'wash'],
];
/**
 * The same key gives the same id each time, so other code can name a bay without looking it up.
 */
export const bayId = (key: string) => uuid(`bay ${key}`);

// name | category | hours | rate | every so many km | and months
const TYPES: Record<string, [string, string | null, number, number | null, number | null, number | null, boolean?]> = {
  oil: ['Yağ və filtr dəyişimi', 'Texniki xidmət', 0.7, null, 10_000, 12],
  brakes: ['Ön əyləc bəndlərinin dəyişimi', 'Əyləc', 1.2, null, 30_000, null],
  discs: ['Əyləc disklərinin dəyişimi', 'Əyləc', 2, null, 60_000, null],
  diagnosis: ['Kompüter diaqnostikası', 'Diaqnostika', 0.5, 60, null, null],
  belt: ['Vaxt kəmərinin dəyişimi', 'Mühərrik', 4.5, null, 90_000, 60],
  suspension: ['Ön asqının təmiri', 'Asqı', 3, null, null, null],
  alignment: ['Təkər açılışı', 'Təkər', 1, 45, 20_000, 12],
  conditioner: ['Kondisionerin doldurulması', 'Salon', 1, null, null, 24],
  paint: ['Qapının boyanması', 'Kuzov', 6, 50, null, null],
  wash: ['Kompleks yuma', null, 0.5, 30, null, null],
  carburettor: ['Karbürator tənzimi', 'Mühərrik', 1.5, null, null, null, false],
};
export const typeId = (key: string) => uuid(`job type ${key}`);

/** What the workshop has set up, in `tables.bays`, `tables.jobTypes` and `tables.bookingSettings`. */
export function workshopLists({ app, tables }: Company) {
  tables.bays = BAYS.map(([key, name, kind, active = true], i) => ({
    id: bayId(key),
    name,
    kind,
    sort: i + 1,
    active,
  }));
  // Hours and rates are kept as texts, 0.7 as "0.7", while a missing rate stays null instead of
  // becoming "null". Each type gets a `norms` array of its own.
  tables.jobTypes = Object.entries(TYPES).map(
    ([key, [name, category, norm_hours, rate, every_km, every_months, active = true]]) => ({
      id: typeId(key),
      ...{ name, category, norm_hours: String(norm_hours), rate: rate && String(rate) },
      ...{ every_km, every_months, active, norms: [] },
    }),
  );
  // Two exceptions to the type's own 4.5 hours: one for a make whatever the model, one for a
  // single model.
  find(tables.jobTypes, typeId('belt')).norms.push(
    { id: uuid('norm belt'), make: 'Tufan', model: null, norm_hours: '5.5' },
    { id: uuid('norm belt 2'), make: 'Kəpəz', model: 'K4', norm_hours: '3.8' },
  );
  tables.bookingSettings = [
    {
      id: 'settings',
      ...{ enabled: true, open_hour: 9, close_hour: 18, slot_minutes: 60, days_ahead: 14 },
      path: '/avto-book/xezer-servis',
    },
  ];

  // Takes the rows first and returns the check for `resource`. On a change `old` is the row itself
  // and is skipped, so saving it under its own name passes; for a new row `old` is null and each
  // row counts. Names are compared exactly. A new row starts with empty `norms` unless some are
  // sent.
  const unique = (rows: Row[]) => (fields: Row['x'], old: Row | null) => {
    if (rows.some((row) => row.id !== old?.id && row.name === fields.name)) {
      refuse(409, 'name_taken', 'Bu ad artıq var.');
    }
    return old ? fields : { norms: [], ...fields };
  };
  const rules = { read: READS, write: USES, bare: true, required: ['name'] };
  resource(app, '/avto/bays', tables.bays, { ...rules, check: unique(tables.bays) });

  app.post('/avto/job-types/:id/norms', async (c) => {
    need(c, ...USES);
    const type = find(tables.jobTypes, c.req.param('id'));
    // A missing model becomes null, as it is stored; left undefined it wouldn't equal the stored
    // null, and a second norm for the whole make would get in.
    const { make, model = null, norm_hours } = await body(c);
    if (type.norms.some((norm: Row) => norm.make === make && norm.model === model)) {
      refuse(409, 'norm_exists', 'Bu marka üçün norma artıq var.');
    }
    type.norms.push({ id: crypto.randomUUID(), make, model, norm_hours });
    return c.json(type, 201);
  });
  app.delete('/avto/job-norms/:id', (c) => {
    need(c, ...USES);
    const id = c.req.param('id');
    // The path doesn't name the type, so all types are gone through. An id that isn't there
    // changes nothing and is answered the same way.
    for (const type of tables.jobTypes) type.norms = type.norms.filter((norm: Row) => norm.id !== id);
    return done(c);
  });
  resource(app, '/avto/job-types', tables.jobTypes, { ...rules, check: unique(tables.jobTypes) });

  app.get('/avto/booking-settings', (c) => {
    need(c, ...USES);
    const { id: _, ...settings } = tables.bookingSettings[0];
    return c.json(settings);
  });
  app.put('/avto/booking-settings', async (c) => {
    need(c, ...USES);
    // The path is taken out of what is sent, so saving the settings can't move the booking page.
    const { path: _, ...sent } = await body(c);
    // Equal hours are refused too: 9 to 9 leaves no time to book. Fields that aren't sent keep
    // their value in the merge below.
    if (sent.close_hour <= sent.open_hour) refuse(422, 'hours_invalid', 'Bağlanış saatı açılışdan sonra olmalıdır.');
    const { id, ...settings } = Object.assign(tables.bookingSettings[0], sent);
    return c.json(settings);
  });
}

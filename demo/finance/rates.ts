import type { Company } from '../company';
import { body, type Ctx, day, dec, done, find, need, now, type Row, refuse, slice, uuid } from '../kit';

const CURRENCIES = ['USD', 'EUR', 'RUB', 'TRY', 'GBP', 'CNY', 'GEL', 'KZT', 'UAH', 'CHF', 'JPY', 'AED'];
/** What the central bank says today; it has no rate of the pound here. */
const CBAR: Record<string, number> = { USD: 1.7, EUR: 1.9725, RUB: 0.0212, TRY: 0.0405, CNY: 0.2388, GEL: 0.6271 };
/** Six decimals, of which four are always written. */
const exact = (rate: unknown) => dec(Number(rate), 6).replace(/0{1,2}$/, '');
const byDay = (a: Row, b: Row) => (a.rate_date < b.rate_date ? 1 : -1);

/** The newest rate up to a day, if there is any. */
export const findRate = ({ currencyRates }: Record<string, Row[]>, currency: string, on: string): Row | undefined =>
  currencyRates.filter((row) => row.currency_code === currency && row.rate_date <= on).sort(byDay)[0];
/** The rate that a document of a day takes. */
export const rateOn = (tables: Record<string, Row[]>, currency: string, on: string): Row =>
  findRate(tables, currency, on) ??
  refuse(409, 'fx_rate_missing', `${on} tarixinə ${currency} məzənnəsi yazılmayıb.`, { currency, date: on });
/** The same for a document that is booked: its rate can't be changed any more. */
export function takeRate(tables: Record<string, Row[]>, currency: string, on: string): number {
  const row = rateOn(tables, currency, on);
  row.used_at ??= now();
  return Number(row.rate);
}

export function currencyRates({ app, tables }: Company) {
  const write = (currency_code: string, rate_date: string, rate: unknown, more: object = {}): Row => {
    const row = { id: crypto.randomUUID(), currency_code, rate_date, rate: exact(rate), source: 'manual' };
    tables.currencyRates.push({ ...row, note: null, used_at: null, ...more });
    return tables.currencyRates[tables.currencyRates.length - 1];
  };
  tables.currencyRates = [];
  for (const ago of [0, 1, 2, 3, 4, 5, 30, 60, 90]) {
    for (const [n, code] of ['USD', 'EUR', 'TRY'].entries()) {
      if (code === 'EUR' && ago < 5) continue;
      const rate = CBAR[code] * (code === 'USD' ? 1 : 1 - ago / 1000);
      write(code, day(-ago), rate, { id: uuid(`rate ${n}.${ago}`), source: 'cbar', used_at: ago > 5 ? now() : null });
    }
  }
  const rateOf = (currency: string, date: string) =>
    tables.currencyRates.find((row) => row.currency_code === currency && row.rate_date === date);
  const unused = (row: Row) => {
    const { currency_code: currency, rate_date: date } = row;
    if (row.used_at) refuse(409, 'fx_rate_used', 'Məzənnə sənəddə işlənib.', { currency, date });
    return row;
  };
  const checked = ({ rate, currency_code, rate_date }: Record<string, any>, old?: Row) => {
    if (!(Number(rate) > 0)) refuse(422, 'invalid_rate', 'Məzənnə sıfırdan böyük olmalıdır.');
    const twin = rateOf(currency_code, rate_date);
    if (twin && twin !== old) refuse(409, 'fx_rate_exists', 'Bu günün məzənnəsi artıq var.');
  };
  const one = (c: Ctx) => find(tables.currencyRates, c.req.param('id'));

  app.get('/fx/document-rate', (c) => {
    need(c);
    const { currency = '', on = day() } = c.req.query();
    const { rate, rate_date } = rateOn(tables, currency, on);
    return c.json({ rate, rate_date });
  });
  app.get('/currency-rates', (c) => {
    need(c);
    const currency = c.req.query('currency');
    const rows = tables.currencyRates.filter((row) => !currency || row.currency_code === currency).sort(byDay);
    return c.json({ items: slice(c, rows, 200), total: rows.length });
  });
  app.get('/currency-rates/today', (c) => {
    need(c);
    const rate_date = c.req.query('on') ?? day();
    const rows = CURRENCIES.map((currency_code) => {
      const own = rateOf(currency_code, rate_date);
      const [last] = tables.currencyRates
        .filter((row) => row.currency_code === currency_code && row.rate_date < rate_date)
        .sort(byDay);
      const before = { last_rate: last?.rate ?? null, last_date: last?.rate_date ?? null };
      return { currency_code, rate: own?.rate ?? null, ...before, used: Boolean(own?.used_at) };
    });
    return c.json({ rate_date, rows });
  });
  app.post('/currency-rates/today', async (c) => {
    need(c, 'fx.rate.manage');
    const { rate_date, rates } = await body(c);
    const done: Record<string, string[]> = { created: [], updated: [], unchanged: [] };
    const changes = (rates as Row[]).map(({ currency_code, rate }) => {
      const own = rateOf(currency_code, rate_date);
      if (!(Number(rate) > 0)) refuse(422, 'invalid_rate', 'Məzənnə sıfırdan böyük olmalıdır.');
      const same = own && Number(own.rate) === Number(rate);
      if (own && !same) unused(own);
      return { own, same, currency_code, rate };
    });
    for (const { own, same, currency_code, rate } of changes) {
      done[same ? 'unchanged' : own ? 'updated' : 'created'].push(currency_code);
      if (!own) write(currency_code, rate_date, rate);
      else if (!same) Object.assign(own, { rate: exact(rate), source: 'manual' });
    }
    return c.json(done);
  });
  app.post('/currency-rates/import-cbar', async (c) => {
    need(c, 'fx.rate.manage');
    const { rate_date } = await body(c);
    const codes = Object.keys(CBAR).filter((code) => !rateOf(code, rate_date));
    for (const code of codes) write(code, rate_date, CBAR[code], { source: 'cbar' });
    return c.json({ imported: codes.length, codes });
  });
  app.get('/currency-rates/:id', (c) => c.json((need(c), one(c))));
  app.post('/currency-rates', async (c) => {
    need(c, 'fx.rate.manage');
    const sent = await body(c);
    checked(sent);
    return c.json(write(sent.currency_code, sent.rate_date, sent.rate, { note: sent.note ?? null }), 201);
  });
  app.put('/currency-rates/:id', async (c) => {
    need(c, 'fx.rate.manage');
    const [row, sent] = [unused(one(c)), await body(c)];
    checked(sent, row);
    return c.json(Object.assign(row, sent, { id: row.id, rate: exact(sent.rate), source: 'manual' }));
  });
  app.delete('/currency-rates/:id', (c) => {
    need(c, 'fx.rate.manage');
    tables.currencyRates.splice(tables.currencyRates.indexOf(unused(one(c))), 1);
    return done(c);
  });
}

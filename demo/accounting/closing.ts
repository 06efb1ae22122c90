import type { Company } from '../company';
import { body, type Ctx, day, may, need, now, past, type Row, refuse } from '../kit';

export const MODULES = ['sales', 'purchasing', 'inventory', 'payroll', 'cash_bank', 'fixed_assets', 'gl', 'tax'];
const CHIEF = 'Nigar Əliyeva';

/** How many months ago a month was. */
const since = (year: number, month: number) =>
  (Number(day().slice(0, 4)) - year) * 12 + Number(day().slice(5, 7)) - month;

/** Whether a module may post in a month: "open", "soft" or "hard". */
export function lockOf({ periodLocks }: Company['tables'], module: string, year: number, month: number): string {
  const set = periodLocks.find((one) => one.id === `${year}-${month}-${module}`);
  return (
    set?.status ?? (since(year, month) > 2 ? 'hard' : since(year, month) === 2 && module !== 'gl' ? 'soft' : 'open')
  );
}

/** Fiscal periods and the locks of each module: the months before the last one are closed. */
export function periods({ app, tables }: Company) {
  const thisYear = Number(day().slice(0, 4));
  const monthRow = (year: number, month: number, status = 'open'): Row => ({
    id: `${year}-${month}`,
    year,
    month,
    status,
    closed_at: status === 'closed' ? past(-30 * (since(year, month) - 1)) : null,
  });
  const year = (of: number) => Array.from({ length: 12 }, (_, i) => [of, i + 1] as const);
  tables.fiscalPeriods = [...year(thisYear - 1), ...year(thisYear)].map(([y, m]) =>
    monthRow(y, m, since(y, m) > 14 ? 'locked' : since(y, m) > 2 ? 'closed' : 'open'),
  );
  tables.periodLocks = [];

  const find = (y: number, m: number) => tables.fiscalPeriods.find((one) => one.year === y && one.month === m);
  const numbers = (c: Ctx) => [Number(c.req.param('year')), Number(c.req.param('month'))] as const;

  app.get('/accounting/fiscal-periods', (c) => {
    need(c, 'accounting.view');
    return c.json(tables.fiscalPeriods);
  });
  app.post('/accounting/fiscal-periods/:year/init', (c) => {
    need(c, 'accounting.close');
    const [y] = numbers(c);
    tables.fiscalPeriods.push(...year(y).flatMap(([, m]) => (find(y, m) ? [] : [monthRow(y, m)])));
    return c.json(tables.fiscalPeriods.filter((one) => one.year === y));
  });
  app.post('/accounting/fiscal-periods/:year/:month/:action', (c) => {
    need(c, 'accounting.close');
    const closes = c.req.param('action') === 'close';
    const row = find(...numbers(c));
    if (row?.status !== (closes ? 'open' : 'closed')) refuse(409, 'wrong_status', 'Ayın statusu dəyişib.');
    return c.json(
      Object.assign(row, closes ? { status: 'closed', closed_at: now() } : { status: 'open', closed_at: null }),
    );
  });

  const locksOf = (y: number, m: number) => ({
    year: y,
    month: m,
    fiscal_status: find(y, m)?.status ?? null,
    modules: MODULES.map((module) => {
      const set = tables.periodLocks.find((one) => one.id === `${y}-${m}-${module}`);
      const before = since(y, m) > 2;
      const status = lockOf(tables, module, y, m);
      const by = status === 'open' ? null : CHIEF;
      const changed_at = by && past(-30 * (since(y, m) - 1));
      return set ?? { module, status, changed_by: by, changed_at, reason: before ? 'month-end close' : null };
    }),
  });
  app.get('/finance/period-locks', (c) => {
    need(c, 'accounting.view');
    return c.json({ months: year(Number(c.req.query('year'))).map(([y, m]) => locksOf(y, m)) });
  });
  app.get('/finance/period-locks/:year/:month', (c) => {
    need(c, 'accounting.view');
    return c.json(locksOf(...numbers(c)));
  });
  const setLock = (y: number, m: number, module: string, change: object) => {
    const id = `${y}-${m}-${module}`;
    tables.periodLocks = tables.periodLocks.filter((one) => one.id !== id);
    tables.periodLocks.push({ id, module, changed_at: now(), ...change });
  };
  app.put('/finance/period-locks/:year/:month/:module', async (c) => {
    const me = need(c, 'accounting.close');
    const [y, m] = numbers(c);
    const { status, reason } = await body(c);
    const module = c.req.param('module');
    const lowered = locksOf(y, m).modules.find((one) => one.module === module)?.status === 'hard' && status !== 'hard';
    if (lowered && !may(me, 'accounting.period_reopen')) refuse(403, 'forbidden', 'Bu əməliyyata icazəniz yoxdur.');
    if (lowered && !reason) refuse(422, 'reason_required', 'Səbəb yazın.');
    setLock(y, m, module, { status, reason, changed_by: me.name });
    return c.json(locksOf(y, m));
  });
  return { locksOf, setLock };
}

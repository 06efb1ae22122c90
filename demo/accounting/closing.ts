import type { Company } from '../company';
import { body, type Ctx, day, may, need, now, past, type Row, refuse } from '../kit';

export const MODULES = ['sales', 'purchasing', 'inventory', 'payroll', 'cash_bank', 'fixed_assets', 'gl', 'tax'];
const CLOSE = 'closing_step_14';
const CHIEF = 'Nigar Əliyeva';

/** How many months ago a month was. */
export const since = (year: number, month: number) =>
  (Number(day().slice(0, 4)) - year) * 12 + Number(day().slice(5, 7)) - month;

/** Whether the books of a month are closed; those from before the fiscal periods are. */
export function isClosed({ fiscalPeriods }: Company['tables'], year: number, month: number): boolean {
  const row = fiscalPeriods.find((one) => Number(one.year) === year && Number(one.month) === month);
  return row ? row.status !== 'open' : since(year, month) > 2;
}
/** Whether a module may post in a month: "open", "soft" or "hard". */
export function lockOf(tables: Company['tables'], module: string, year: number, month: number): string {
  const set = tables.periodLocks.find((one) => one.id === `${year}-${month}-${module}`);
  if (set) return set.status;
  return isClosed(tables, year, month) ? 'hard' : since(year, month) === 2 && module !== 'gl' ? 'soft' : 'open';
}
/** Refuses to post a document in a month that is closed, or closed for its module. */
export function mustBeOpen(tables: Company['tables'], module: string, date: string) {
  const [year, month] = date.split('-').map(Number);
  if (isClosed(tables, year, month)) refuse(409, 'period_closed', 'Bu tarixin dövrü bağlıdır.');
  if (lockOf(tables, module, year, month) === 'hard') refuse(409, 'period_hard_closed', 'Bu ay bağlanıb.');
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
  tables.closingSteps = [];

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
    if (closes) drop(lastStep(...numbers(c)));
    else unlock(...numbers(c));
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
      const before = isClosed(tables, y, m);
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
  /** The last step of the month's close locks it; a month that is opened again has that step before it once more. */
  const lastStep = (y: number, m: number) => `${y}-${String(m).padStart(2, '0')}-6`;
  const drop = (id: string) => {
    tables.closingSteps = tables.closingSteps.filter((one) => one.id !== id);
  };
  function lock(y: number, m: number, changed_by: string | null) {
    for (const module of MODULES) setLock(y, m, module, { status: 'hard', reason: CLOSE, changed_by });
    const row = find(y, m);
    if (row?.status === 'open') Object.assign(row, { status: 'closed', closed_at: now() });
  }
  function unlock(y: number, m: number) {
    tables.periodLocks = tables.periodLocks.filter(
      ({ id, reason }) => !id.startsWith(`${y}-${m}-`) || reason !== CLOSE,
    );
    drop(lastStep(y, m));
    tables.closingSteps.push({ id: lastStep(y, m), status: 'not_started' });
  }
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
  return { locksOf, lock };
}

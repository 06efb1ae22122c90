import type { Company } from '../company';
import { body, day, need, now, past, type Row, refuse } from '../kit';
import { monthAt } from './periods';

const id = (tax: string, period: string) => `${tax} ${period}`;

/** Whether a tax is locked for a period, since when, and why it was last unlocked. VAT is, once its month is filed. */
export function lockOf({ tables }: Pick<Company, 'tables'>, tax: string, period: string) {
  const changed = tables.taxLocks.find((one) => one.id === id(tax, period));
  if (changed) return { locked: changed.locked, locked_at: changed.locked_at, unlock_reason: changed.unlock_reason };
  const none = { locked: false, locked_at: null, unlock_reason: null };
  if (tax !== 'vat' || period > monthAt(-2)) return none;
  if (period === monthAt(-4)) return { ...none, unlock_reason: 'Təchizatçının qaiməsi gec gəlib' };
  return { locked: true, locked_at: past(-30), unlock_reason: null };
}

/** Refuses what would change the VAT of a month that is locked. */
export function mustBeUnlocked(company: Pick<Company, 'tables'>, date: string) {
  if (lockOf(company, 'vat', date.slice(0, 7)).locked) refuse(409, 'tax_period_locked', 'ƏDV dövrü kilidlidir.');
}

/** What posts VAT, each on the day on which it is sent. */
const POSTS = new RegExp(
  `^/(${[
    'sales(/[^/]+/return)?',
    '(sales-orders|field/orders)/[^/]+/(complete|deliver)',
    'purchase-orders/[^/]+/receive',
    'purchase-returns/[^/]+/confirm',
    'quick-buy',
  ].join('|')})$`,
);

/** Stands before the documents' own endpoints. */
export function taxLock(company: Company) {
  const { app, tables } = company;
  tables.taxLocks = [];
  app.use(async (c, next) => {
    if (c.req.method === 'POST' && POSTS.test(c.req.path)) mustBeUnlocked(company, day());
    await next();
  });

  const change = (tax: string, period: string, fields: object) => {
    const row: Row = { id: id(tax, period), ...lockOf(company, tax, period), ...fields };
    tables.taxLocks = [...tables.taxLocks.filter((one) => one.id !== row.id), row];
  };
  app.post('/tax/filings/:tax/:period/:action{lock|unlock}', async (c) => {
    const { tax, period, action } = c.req.param();
    const { locked } = lockOf(company, tax, period);
    if (action === 'lock') {
      need(c, 'finance.tax_reports.lock');
      if (locked) refuse(409, 'already_locked', 'Dövr artıq kilidlidir.');
      change(tax, period, { locked: true, locked_at: now() });
    } else {
      need(c, 'finance.tax_reports.unlock');
      const reason = String((await body(c)).reason ?? '').trim();
      if (!locked) refuse(409, 'not_locked', 'Dövr kilidli deyil.');
      if (reason.length < 3) refuse(422, 'reason_required', 'Səbəb yazın.');
      change(tax, period, { locked: false, locked_at: null, unlock_reason: reason });
    }
    return c.body(null, 204);
  });
}

import type { Company } from '../company';
import { body, day, dec, need, notFound, type Row, refuse, round2 } from '../kit';
import { payrollTaxOf } from '../payroll/taxes';
import { assetsOf } from './assets';
import { exciseOf } from './declarations';
import { vatOf } from './entries';
import { filingOf, PAYMENT_ONLY, periodsIn, ruleOf, rulesOf } from './filingBook';
import { advanceOf } from './money';
import { withheldOf } from './otherTaxes';
import { endOf, monthAt, mustBePeriod, startOf } from './periods';
import { profitOf } from './profit';
import { EDIT, report, sees } from './report';
import { papersOf } from './trade';
import { warningsOf } from './vat';

/** What is due, what was done, and the lock of each period. */
export function taxFilings(company: Company) {
  const { app, tables } = company;

  /** What a tax comes to; null where nothing is paid. */
  function reckoner() {
    const papers = papersOf(company);
    const assets = (period: string, ago = 0) => assetsOf(tables, Number(period.slice(0, 4)) - ago);
    const amounts: Record<string, (period: string) => number | null> = {
      vat: (month) => vatOf(company, month, papers).payable,
      profit_tax: (year) => profitOf(company, year).profit_tax,
      profit_tax_advance: (quarter) => advanceOf(tables, quarter),
      property_tax: (year) => assets(year).property.annual_tax,
      property_tax_advance: (quarter) => round2(assets(quarter, 1).property.annual_tax / 5),
      land_tax: (year) => assets(year).land.total,
      excise: (month) => exciseOf(tables, month).total,
      wht_other: (quarter) => withheldOf(tables, quarter).total,
      payroll_social_pay: (month) => payrollTaxOf(company, month, 'social'),
      payroll_income_tax_pay: (month) => payrollTaxOf(company, month, 'income'),
    };
    return ({ tax_code, period, amount }: Row): string | null => {
      const found = amount ?? (startOf(period) <= day() ? amounts[tax_code]?.(period) : null);
      return found === null || found === undefined ? null : dec(found);
    };
  }
  const errorsOf = (tax: string, period: string): number => {
    if (tax === 'vat') return warningsOf(company, period).problems;
    return tax === 'profit_tax' && endOf(period) < day()
      ? profitOf(company, period).warnings.unmapped_accounts.length
      : 0;
  };
  /** The state of a tax as the list of all taxes tells it. */
  function stateOf(row: Row, errors: number): string {
    const { tax_code, period, status, amount } = row;
    if (status === 'paid') return 'paid';
    if (status === 'filed') return Number(amount) > 0 ? 'filed_unpaid' : 'filed';
    if (startOf(period) > day()) return 'future';
    if (PAYMENT_ONLY.includes(tax_code)) return endOf(period) < day() || row.due < day(30) ? 'unpaid' : 'future';
    return endOf(period) >= day() || errors > 0 ? 'preparing' : 'ready';
  }

  app.get('/tax/calendar', (c) => {
    sees(c, 'accounting.view', 'accounting.post');
    const year = Number(day().slice(0, 4));
    const amountOf = reckoner();
    const rows = rulesOf(tables).flatMap((rule) =>
      [year - 1, year]
        .flatMap((of) => periodsIn(rule, String(of)))
        .map((period) => filingOf(company, rule.tax_code, period)),
    );
    const toPay = (row: Row) => row.status === 'filed' && ruleOf(tables, row.tax_code)?.pay_day !== null;
    const upcoming = rows
      .filter((row) => (row.status === 'open' || toPay(row)) && row.due > day(-90) && row.due <= day(45))
      .map((row) => ({ ...row, amount: amountOf(row) }) as Row)
      .sort((a, b) => (a.due < b.due ? -1 : 1));
    const done = rows.filter((row) => (row.paid_at ?? row.filed_at ?? '').startsWith(monthAt(0)));
    return c.json({
      upcoming,
      due_in_3_days: upcoming.filter((row) => row.due >= day() && row.due <= day(3)),
      done_this_month: done.map((row) => ({ ...row, amount: amountOf(row) })),
    });
  });

  app.get('/tax/centre', (c) => {
    sees(c);
    const year = c.req.query('year') ?? day().slice(0, 4);
    const amountOf = reckoner();
    const items = rulesOf(tables).flatMap((rule) =>
      periodsIn(rule, year).map((period): Row => {
        const filing = filingOf(company, rule.tax_code, period);
        const row: Row = { ...filing, amount: amountOf(filing) };
        const errors = row.status === 'open' && startOf(period) <= day() ? errorsOf(rule.tax_code, period) : 0;
        const { id, tax_code, due, locked, amount } = row;
        return {
          id,
          tax_code,
          period,
          frequency: rule.frequency,
          due,
          status: stateOf(row, errors),
          locked,
          errors,
          amount,
        };
      }),
    );
    return report(c, { items }, `Vergi hesabatları ${year}`, () => [
      ['Vergi', 'Dövr', 'Müddət', 'Status', 'Məbləğ'],
      ...items.map((row) => [row.tax_code, row.period, row.due, row.status, row.amount]),
    ]);
  });

  app.get('/tax/filings/:tax/:period', (c) => {
    sees(c);
    const { tax, period } = c.req.param();
    if (!ruleOf(tables, tax)) return notFound();
    const filing = filingOf(company, tax, mustBePeriod(period, 'month', 'quarter', 'year'));
    return c.json(filing.status === 'paid' ? { ...filing, amount: reckoner()(filing) } : filing);
  });
  app.put('/tax/filings/:tax/:period', async (c) => {
    need(c, EDIT);
    const { tax, period } = c.req.param();
    const { due: _, locked: __, locked_at: ___, unlock_reason: ____, ...row } = filingOf(company, tax, period);
    const { status, receipt_no, filed_at, paid_at, amount, note } = await body(c);
    if (!['open', 'filed', 'paid'].includes(status)) refuse(422, 'invalid_status', 'Belə status yoxdur.');
    if (status !== 'open' && !receipt_no) refuse(422, 'receipt_required', 'Qəbz nömrəsini yazın.');
    const changed = { ...row, status, receipt_no, filed_at, paid_at, amount, note } as Row;
    tables.taxFilings = [...tables.taxFilings.filter((one) => one.id !== row.id), changed];
    return c.json(filingOf(company, tax, period));
  });
}

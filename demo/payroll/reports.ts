import type { Company } from '../company';
import { hides } from '../hr/staff';
import { type Ctx, dec, groups, need, type Row, sum } from '../kit';
import { pdf } from '../pdf';
import { sheet } from '../sheet';
import { filingOf } from '../tax/filingBook';
import { dayIn, endOf, monthsOf, mustBePeriod, shiftMonth, startOf } from '../tax/periods';
import { workday } from '../tax/settings';
import { COUNTED, monthOfRun } from './earnings';
import type { Priced } from './pricing';
import { SEES } from './runs';

/** What the payroll comes to for the law and the year, and the return that is filed for it. */
export function payrollReports(company: Company) {
  const { app, tables } = company;
  /** The results that count, by month. */
  const resultsIn = (fits: (month: string) => boolean) =>
    tables.payrollRuns
      .filter((run) => COUNTED.includes(run.status) && fits(monthOfRun(run)))
      .flatMap((run) => (run.results as Priced[]).map((row) => ({ month: monthOfRun(run), row })));
  const amount = (row: Priced, ...codes: string[]) =>
    sum(
      row.lines.filter((line) => codes.includes(line.code)),
      (line) => line.amount,
    );
  const both = (row: Priced, of: string) => amount(row, `${of}_EMPLOYEE`, `${of}_EMPLOYER`);
  const yearOf = (c: Ctx) => c.req.query('year') ?? '';

  const statutory = (c: Ctx): Row[] =>
    groups(
      resultsIn((month) => month.startsWith(yearOf(c))),
      ({ month }) => month,
    )
      .sort(([a], [b]) => a.localeCompare(b))
      .map(([month, found]) => {
        const all = (of: (row: Priced) => number) => dec(sum(found, ({ row }) => of(row)));
        return hides(c, ['gross', 'income_tax', 'spf_total', 'unemployment_total', 'medical_total'])({
          ...{ id: month, month: Number(month.slice(5)), employees: found.length, gross: all((row) => row.gross) },
          ...{ income_tax: all((row) => row.income_tax), spf_total: all((row) => both(row, 'SPF')) },
          unemployment_total: all((row) => both(row, 'UNEMPLOYMENT')),
          medical_total: all((row) => both(row, 'MEDICAL')),
        });
      });
  app.get('/hr/payroll/reports/statutory', (c) => c.json((need(c, ...SEES), { months: statutory(c) })));
  app.get('/hr/payroll/reports/statutory.xlsx', (c) => {
    need(c, ...SEES);
    return sheet(c, [
      ['Ay', 'İşçi', 'Hesablanıb'],
      ...statutory(c).map((row) => [row.month, row.employees, row.gross]),
    ]);
  });
  app.get('/hr/payroll/reports/ytd', (c) => {
    need(c, ...SEES);
    const names = ['gross', 'income_tax', 'spf_employee', 'net_pay', 'employer_cost'] as const;
    const found = resultsIn((month) => month.startsWith(yearOf(c)));
    return c.json(
      groups(found, ({ row }) => row.employee_id).map(([employee_id, of]) =>
        hides(
          c,
          names,
        )({
          ...{ id: employee_id, employee_id, employee_no: of[0].row.employee_no, name: of[0].row.employee_name },
          months: of.length,
          ...Object.fromEntries(names.map((name) => [name, dec(sum(of, ({ row }) => row[name]))])),
        }),
      ),
    );
  });

  // ---------------------------------------------------------------- the return for hired work

  const COLUMNS: [name: string, of: (row: Priced) => number][] = [
    ['gross', (row) => row.gross],
    ['income_tax', (row) => row.income_tax],
    ['dsmf_ee', (row) => amount(row, 'SPF_EMPLOYEE')],
    ['unemp_ee', (row) => amount(row, 'UNEMPLOYMENT_EMPLOYEE')],
    ['med_ee', (row) => amount(row, 'MEDICAL_EMPLOYEE')],
    ['dsmf_er', (row) => amount(row, 'SPF_EMPLOYER')],
    ['unemp_er', (row) => amount(row, 'UNEMPLOYMENT_EMPLOYER')],
    ['med_er', (row) => amount(row, 'MEDICAL_EMPLOYER')],
  ];
  function declaration(period: string) {
    const months = monthsOf(period);
    const found = resultsIn((month) => months.includes(month));
    const rows: Row[] = groups(found, ({ row }) => row.employee_id).map(([id, of]) => {
      const employee = tables.employees.find((one) => one.id === id) as Row;
      return {
        ...{
          id,
          employee_id: id,
          name: employee.name,
          fin: employee.fin_code,
          role_title: employee.role_title ?? null,
        },
        ...Object.fromEntries(COLUMNS.map(([name, value]) => [name, dec(sum(of, ({ row }) => value(row)))])),
      };
    });
    // Who is in no run has a simple payslip, if any.
    const simple = tables.payslips.filter(
      (one) =>
        months.includes(one.period) &&
        one.status !== 'draft' &&
        !found.some(({ month, row }) => month === one.period && row.employee_id === one.employee_id),
    );
    const legacy = groups(simple, (one) => one.employee_id).map(([id, of]): Row => {
      const { name, fin_code, role_title } = tables.employees.find((one) => one.id === id) as Row;
      const all = (field: string) => dec(sum(of, (one) => one[field]));
      return {
        ...{ id, employee_id: id, name, fin: fin_code, role_title, gross: all('gross_pay') },
        ...{ income_tax: all('income_tax'), dsmf_ee: all('dsmf_employee'), unemp_ee: all('unemployment_employee') },
        ...{ med_ee: all('medical_employee'), dsmf_er: all('dsmf_employer') },
        ...{ unemp_er: all('unemployment_employee'), med_er: all('medical_employee') },
      };
    });
    const all = [...rows, ...legacy];
    const totals = Object.fromEntries(COLUMNS.map(([name]) => [name, dec(sum(all, (row) => row[name]))]));
    const part = (...names: string[]) => sum(names, (name) => totals[name]);
    const [employee, employer] = [
      part('income_tax', 'dsmf_ee', 'unemp_ee', 'med_ee'),
      part('dsmf_er', 'unemp_er', 'med_er'),
    ];
    const last = months.at(-1) as string;
    const dueOf = (tax: string) => filingOf(company, tax, last).due;
    const within = (date?: string | null) => !!date && date >= startOf(period) && date <= endOf(period);
    const change = (date: string) => (one: Row) => ({ employee_id: one.id, name: one.name, date: one[date] ?? date });
    const left = tables.staffStatuses.filter((one) => one.status === 'TERMINATED' && within(one.effective_from));
    return {
      locked: months.every((month) =>
        tables.payrollRuns.some((run) => run.status === 'CLOSED' && monthOfRun(run) === month),
      ),
      warnings: {
        missing_fin: all.filter((row) => !row.fin).map((row) => row.name),
        no_statutory_rule: [],
        legacy_source: legacy.map((row) => row.name),
      },
      rows: all,
      totals,
      statutory_rules: [...new Set(found.map(({ row }) => row.trace.rule_code))],
      ...{ employee_part: dec(employee), employer_part: dec(employer), total_to_pay: dec(employee + employer) },
      deadlines: {
        payroll_social_pay: dueOf('payroll_social_pay'),
        payroll_income_tax_pay: dueOf('payroll_income_tax_pay'),
        payroll_unified: workday(tables, dayIn(shiftMonth(last, 1), 20)),
      },
      hires: tables.employees.filter((one) => within(one.hired_at)).map(change('hired_at')),
      dismissals: left.map((one) => ({
        employee_id: one.employee_id,
        name: tables.employees.find((row) => row.id === one.employee_id)?.name ?? null,
        date: one.effective_from,
      })),
    };
  }
  const TAX = 'finance.tax_reports.view';
  app.get('/tax/payroll/frequency', (c) => c.json((need(c, TAX), { frequency: 'monthly' })));
  app.get('/tax/payroll', (c) => {
    need(c, TAX);
    const { period, format } = c.req.query();
    const answer = declaration(mustBePeriod(period, 'month', 'quarter'));
    const rows = answer.rows.map((row) => [row.fin ?? '—', row.name, row.gross, row.income_tax]);
    if (format === 'xlsx') return sheet(c, [['FİN', 'Ad', 'Hesablanıb', 'Gəlir vergisi'], ...rows]);
    if (format === 'pdf') return pdf(c, [`Vahid bəyannamə ${period}`, ...rows.map((row) => row.join(' · '))]);
    return c.json(answer);
  });
}

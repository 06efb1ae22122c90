import { lastDay, monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { hides, salaryOn } from '../hr/staff';
import { body, type Ctx, dec, done, find, need, type Row, refuse, round2, sum } from '../kit';

/** The payroll runs that are paid or will be as they stand. */
export const COUNTED = ['APPROVED', 'PAID', 'CLOSED'];
export const monthOfRun = ({ period_year, period_month }: Row) =>
  `${period_year}-${String(period_month).padStart(2, '0')}`;

/** What everybody has earned in each month. */
export function earningsOf(company: Company) {
  const { tables } = company;
  /** The months of an employee: those of the payroll, and those entered from before it. */
  function monthsOf(employee: string, before = '9999'): Row[] {
    const paid = tables.payrollRuns
      .filter((run) => COUNTED.includes(run.status) && monthOfRun(run) < before)
      .flatMap((run) => {
        const result: Row | undefined = run.results.find((one: Row) => one.employee_id === employee);
        if (!result) return [];
        const overtime = result.lines.find((line: Row) => line.code === 'ONSHORE_OVERTIME_HOURS')?.amount ?? 0;
        return [
          {
            id: `${employee} ${run.id}`,
            ...{ period_year: run.period_year, period_month: run.period_month, gross_earnings: dec(result.gross) },
            ...{ vacation_eligible_earnings: null, days_worked: result.days_worked, overtime_pay: dec(overtime) },
            source: 'PAYROLL',
          } as Row,
        ];
      });
    const months = new Set(paid.map(monthOfRun));
    const entered = tables.earnings.filter(
      (one) => one.employee_id === employee && monthOfRun(one) < before && !months.has(monthOfRun(one)),
    );
    return [...entered, ...paid].sort((a, b) => monthOfRun(a).localeCompare(monthOfRun(b)));
  }
  /** What a day has brought in the year up to the last month that was paid before this one. A missing month is no zero. */
  function averageOf(employee: string, month: string) {
    const one = find(tables.employees, employee);
    const known = monthsOf(employee, month);
    const last = known.length > 0 ? monthOfRun(known.at(-1) as Row) : shift(month, -1);
    const count = Number(tables.hrSettings[0].vacation_reference_months);
    const months = Array.from({ length: count }, (_, i) => shift(last, i - count + 1)).filter(
      (of) => of > monthOf(one.hired_at),
    );
    const found = known.filter((row) => months.includes(monthOfRun(row)));
    const missing = months.filter((of) => !found.some((row) => monthOfRun(row) === of));
    // Who has just begun is paid by the salary.
    const salary = Number(salaryOn(company, employee, lastDay(month))?.monthly_base_salary ?? 0);
    const gross = sum(found, (row) => row.vacation_eligible_earnings ?? row.gross_earnings) || salary;
    return {
      months,
      /** For a working day, and for a day of the calendar. */
      daily: gross / (sum(found, (row) => row.days_worked ?? 21) || 21),
      ofCalendar: gross / (found.length || 1) / Number(tables.hrSettings[0].vacation_days_per_month),
      blockers: missing.length > 0 ? [`earnings history missing for ${missing.join(', ')}`] : ([] as string[]),
    };
  }
  return { monthsOf, averageOf };
}

const AMOUNTS = ['gross_earnings', 'vacation_eligible_earnings', 'overtime_pay'];

export function earnings(company: Company) {
  const { app, tables } = company;
  const { monthsOf } = earningsOf(company);
  const mayEdit = (c: Ctx) => (need(c, 'hr.write'), need(c, 'payroll.view_amounts'));
  const at = '/hr/employees/:id/earnings-history';
  app.get(at, (c) => {
    need(c, 'hr.read', 'hr.write', 'payroll.run', 'payroll.view_amounts');
    return c.json(monthsOf(find(tables.employees, c.req.param('id')).id).map(hides(c, AMOUNTS)));
  });

  const keep = (employee: string, year: number, month: number, fields: object | null) => {
    const id = `earnings ${employee} ${year}-${month}`;
    tables.earnings = tables.earnings.filter((one) => one.id !== id);
    const period = { period_year: year, period_month: month, source: 'IMPORTED' };
    if (fields) tables.earnings.push({ id, employee_id: employee, ...fields, ...period });
  };
  const isPaid = (employee: string, year: number, month: number) =>
    monthsOf(employee).some(
      (row) => row.source === 'PAYROLL' && row.period_year === year && row.period_month === month,
    );
  const asked = (c: Ctx) => {
    mayEdit(c);
    const { id } = find(tables.employees, c.req.param('id'));
    const [year, month] = [Number(c.req.param('year')), Number(c.req.param('month'))];
    if (isPaid(id, year, month)) refuse(409, 'payroll_month', 'The payroll has written this month');
    return [id, year, month] as const;
  };
  app.put(`${at}/:year/:month`, async (c) => {
    const [id, year, month] = asked(c);
    const sent = await body(c);
    if (!(Number(sent.gross_earnings) >= 0)) refuse(422, 'invalid_amount', 'The amount is no number');
    keep(id, year, month, sent);
    return c.json({ saved: 1 });
  });
  app.delete(`${at}/:year/:month`, (c) => {
    const [id, year, month] = asked(c);
    keep(id, year, month, null);
    return done(c);
  });

  /** All rows or none. */
  app.post('/hr/earnings-history/import', async (c) => {
    mayEdit(c);
    const rows: Record<string, any>[] = (await body(c)).rows;
    const read = rows.map(({ employee_no, ...row }, i) => {
      const employee = tables.employees.find((one) => one.employee_no === employee_no);
      const { period_year: year, period_month: month } = row;
      const numbers = [...AMOUNTS, 'days_worked'].map((name) => row[name]);
      const error = !employee
        ? `${employee_no}: belə işçi yoxdur`
        : !(year >= 2000 && month >= 1 && month <= 12)
          ? 'il və ya ay düzgün deyil'
          : row.gross_earnings == null || numbers.some((value) => value != null && !/^\d+(\.\d+)?$/.test(value))
            ? 'məbləğ düzgün deyil'
            : isPaid(employee.id, year, month)
              ? 'bu ayı əmək haqqı hesablaması yazıb'
              : null;
      return { row: i + 1, error, employee, year, month, fields: row };
    });
    const errors = read.filter((one) => one.error).map(({ row, error }) => ({ row, error }));
    if (errors.length > 0) refuse(422, 'invalid_rows', 'Some rows are wrong', { errors });
    for (const { employee, year, month, fields } of read) keep((employee as Row).id, year, month, fields);
    return c.json({ saved: read.length });
  });
}

/** What was earned before the first payroll run; one employee lacks a month. */
export function exampleEarnings({ tables }: Company, first: string): Row[] {
  const salaryIn = (employee: string, month: string) =>
    tables.salaries
      .filter((row) => row.employee_id === employee && row.effective_from <= `${month}-31`)
      .sort((a, b) => a.effective_from.localeCompare(b.effective_from))
      .at(-1)?.monthly_base_salary;
  return tables.employees.flatMap((one, i) =>
    Array.from({ length: 16 }, (_, n) => {
      const month = shift(first, -n - 1);
      const salary = Number(salaryIn(one.id, month) ?? 0);
      if (!salary || (i === 13 && n === 2)) return [];
      const [year, number] = month.split('-').map(Number);
      const overtime = n % 6 ? 0 : round2(salary / 10);
      return {
        id: `earnings ${one.id} ${year}-${number}`,
        employee_id: one.id,
        ...{ period_year: year, period_month: number, source: 'IMPORTED', days_worked: '21' },
        ...{ gross_earnings: dec(salary + overtime), overtime_pay: overtime ? dec(overtime) : null },
        vacation_eligible_earnings: null,
      };
    }).flat(),
  );
}

import { lastDay } from '../books/assets';
import type { Company } from '../company';
import { calendarOf } from '../hr/calendar';
import { salaryOn } from '../hr/staff';
import { type Ctx, dec, done, find, need, type Row, refuse, round2, sum, uuid } from '../kit';
import { ruleOn, statutoryLines, total } from './statutory';

/** A month's payslips without a run: the salary less what the law takes and the advances. */
export function slipsOf(company: Company) {
  const { tables } = company;
  const { normOf } = calendarOf(company);
  return (period: string, status = 'draft') => {
    const staff = tables.employees.filter((one) => one.active && one.hired_at <= lastDay(period));
    const due = staff.filter((one) => salaryOn(company, one.id, lastDay(period)));
    const known = tables.payslips.filter((one) => one.period === period);
    const missing = due.filter((one) => !known.some((row) => row.employee_id === one.id));
    const { working_days } = normOf(Number(period.slice(0, 4)), Number(period.slice(5)));
    for (const one of missing) {
      const gross = Number(salaryOn(company, one.id, lastDay(period))?.monthly_base_salary);
      const lines = statutoryLines(ruleOn(company, lastDay(period)) as Row, { gross });
      const amount = (code: string) => lines.find((line) => line.code === code)?.amount ?? 0;
      const own = tables.salaryAdvances.filter(
        (row) => row.employee_id === one.id && row.status === 'outstanding' && row.advance_date.startsWith(period),
      );
      const advances = sum(own, (row) => row.amount);
      tables.payslips.push({
        id: uuid(`payslip ${one.id} ${period}`),
        ...{ employee_id: one.id, period, status, gross_pay: dec(gross), income_tax: dec(amount('INCOME_TAX')) },
        ...{ dsmf_employee: dec(amount('SPF_EMPLOYEE')), dsmf_employer: dec(amount('SPF_EMPLOYER')) },
        ...{ unemployment_employee: dec(amount('UNEMPLOYMENT_EMPLOYEE')) },
        ...{ medical_employee: dec(amount('MEDICAL_EMPLOYEE')), advance_deductions: dec(advances) },
        ...{ other_deductions: '0.00', net_pay: dec(round2(gross - total(lines, 'DEDUCTION') - advances)) },
        ...{ working_days, days_present: working_days - (advances ? 1 : 0), notes: advances ? 'Avans tutulub' : null },
      });
    }
    return { period, generated: missing.length, skipped: due.length - missing.length };
  };
}

export function simplePayslips(company: Company) {
  const { app, tables } = company;
  const calculate = slipsOf(company);
  const RUNS = 'payroll.run';
  app.get('/payslips', (c) => {
    need(c, RUNS);
    return c.json(tables.payslips.filter((one) => one.period === c.req.query('period')));
  });
  app.post('/payroll/run', (c) => {
    need(c, RUNS);
    return c.json(calculate(c.req.query('period') as string));
  });
  const draft = (c: Ctx) => {
    need(c, RUNS);
    const one = find(tables.payslips, c.req.param('id'));
    if (one.status !== 'draft') refuse(409, 'wrong_status', 'The payslip is approved already');
    return one;
  };
  app.put('/payslips/:id/approve', (c) => c.json(Object.assign(draft(c), { status: 'approved' })));
  app.delete('/payslips/:id', (c) => {
    tables.payslips.splice(tables.payslips.indexOf(draft(c)), 1);
    return done(c);
  });
}

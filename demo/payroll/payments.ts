import { monthOf } from '../books/assets';
import type { Company } from '../company';
import { salaryOn } from '../hr/staff';
import { body, day, dec, find, later, mustDate, need, page, type Row, refuse, sum, timeOf } from '../kit';
import { sheet } from '../sheet';
import { monthOfRun } from './earnings';
import { earlierPayments, isOfRun, payingOf } from './runs';

const RUNS = 'payroll.run';

/** Salaries and advances that are paid one by one out of an account, and how much of a month is paid. */
export function salaryPayments(company: Company) {
  const { app, tables } = company;
  const pay = payingOf(company);
  const nameOf = (id: string) => tables.employees.find((one) => one.id === id)?.name ?? null;
  later(tables, 'salaryPayments', () => earlierPayments(company));

  app.get('/employee-advances', (c) => {
    need(c, RUNS);
    return page(c, tables.salaryAdvances, {}, (one) => ({ ...one, employee_name: nameOf(one.employee_id) }));
  });
  app.post('/employee-advances', async (c) => {
    const me = need(c, RUNS);
    const sent = await body(c);
    const { name } = find(tables.employees, sent.employee_id);
    if (!(sent.amount > 0)) refuse(422, 'invalid_amount', 'The amount must be above 0');
    mustDate(me, sent.advance_date, 'backdate.salary_advance');
    pay(sent.account, sent.amount, { title: `Avans: ${name}`, date: sent.advance_date, by: me });
    const row = { id: crypto.randomUUID(), ...sent, amount: dec(sent.amount), status: 'outstanding' } as Row;
    tables.salaryAdvances.unshift(row);
    return c.json(row, 201);
  });
  app.post('/employee-advances/:id/settle', (c) => {
    need(c, RUNS);
    const one = find(tables.salaryAdvances, c.req.param('id'));
    if (one.status !== 'outstanding') refuse(409, 'wrong_status', 'The advance is settled already');
    return c.json(Object.assign(one, { status: 'settled' }));
  });

  const paidTo = (employee: string, period: string) =>
    sum(
      tables.salaryPayments.filter((one) => one.employee_id === employee && one.period === period),
      (one) => one.amount,
    );
  app.get('/salary-payments', (c) => (need(c, RUNS), page(c, tables.salaryPayments)));
  app.get('/salary-payments/export.xlsx', (c) => {
    need(c, RUNS);
    const rows = tables.salaryPayments.map((one) => [nameOf(one.employee_id), one.period, one.amount, one.account]);
    return sheet(c, [['İşçi', 'Ay', 'Məbləğ', 'Hesab'], ...rows]);
  });
  app.post('/salary-payments', async (c) => {
    const me = need(c, RUNS);
    const sent = await body(c);
    const { id, name } = find(tables.employees, sent.employee_id);
    if (!(sent.amount > 0)) refuse(422, 'invalid_amount', 'The amount must be above 0');
    mustDate(me, sent.doc_date, 'backdate.salary_payment');
    const salary = Number(salaryOn(company, id, `${sent.period}-31`)?.monthly_base_salary ?? 0);
    const inRun = tables.salaryPayments.some(
      (one) => one.employee_id === id && one.period === sent.period && isOfRun(one),
    );
    if (inRun || (salary > 0 && paidTo(id, sent.period) >= salary))
      refuse(409, 'salary_already_paid', `${name} is paid already`);
    pay(sent.account, sent.amount, { title: `Maaş: ${name}`, date: sent.doc_date, by: me });
    const row = {
      id: crypto.randomUUID(),
      ...sent,
      amount: dec(sent.amount),
      created_at: timeOf(sent.doc_date),
    } as Row;
    tables.salaryPayments.unshift(row);
    return c.json(row, 201);
  });

  app.get('/hr/salary-summary', (c) => {
    need(c, RUNS);
    const { period = monthOf(day()) } = c.req.query();
    const staff = tables.employees.filter((one) => one.active && one.hired_at <= `${period}-31`);
    return c.json(
      staff.map((one) => {
        const salary = Number(salaryOn(company, one.id, `${period}-31`)?.monthly_base_salary ?? 0);
        const paid = paidTo(one.id, period);
        const own = tables.salaryAdvances.filter(
          (row) => row.employee_id === one.id && monthOf(row.advance_date) === period,
        );
        const advances = sum(own, (row) => row.amount);
        const whole = tables.payrollRuns.some(
          (run) => ['PAID', 'CLOSED'].includes(run.status) && !run.employee_id && monthOfRun(run) === period,
        );
        const balance = whole && paid > 0 ? 0 : salary - paid - advances;
        return {
          ...{ employee_id: one.id, employee_name: one.name, role_title: one.role_title ?? null },
          ...{ monthly_salary: dec(salary), salary_paid: dec(paid), advances_this_month: dec(advances) },
          ...{ total_paid: dec(paid + advances), balance: dec(balance) },
          status: balance <= 0 ? 'paid' : paid + advances > 0 ? 'partial' : 'not_paid',
        };
      }),
    );
  });
}

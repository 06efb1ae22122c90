import { monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { hides } from '../hr/staff';
import { body, type Ctx, day, dec, done, find, need, type Row, refuse, round2, sum, uuid } from '../kit';
import { COUNTED, monthOfRun } from './earnings';
import { runsOf, SEES } from './runs';

const two = (n: number) => String(n).padStart(2, '0');
const isAmount = (value: unknown) => Number(value) > 0;

/** The instalments of a loan: the last one is what is left. */
export function loanOf(no: number, employee_id: string, principal: number, installment: number, start: string): Row {
  const count = Math.ceil(principal / installment);
  return {
    id: uuid(`payroll loan ${no}`),
    loan_no: `BR-${1001 + no}`,
    ...{ employee_id, principal: dec(principal), installment: dec(installment), start, status: 'ACTIVE' },
    installments: Array.from({ length: count }, (_, i) => ({
      period: shift(start, i),
      amount: dec(Math.min(installment, round2(principal - i * installment))),
      ...{ paid_amount: '0.00', status: 'PENDING' },
    })),
  };
}

/** What the office enters between two runs: amounts of one month, loans, and differences of earlier months. */
export function payrollInputs(company: Company) {
  const { app, tables } = company;
  const { price } = runsOf(company);
  const nameOf = (row: Row) => ({ employee_name: tables.employees.find((one) => one.id === row.employee_id)?.name });
  const employee = (sent: Record<string, any>) =>
    sent.employee_id ? find(tables.employees, sent.employee_id) : refuse(422, 'employee_required', 'Who is it?');
  const paid = (month: string) =>
    tables.payrollRuns.find((run) => !run.employee_id && COUNTED.includes(run.status) && monthOfRun(run) === month);

  app.get('/hr/payroll/inputs', (c) => {
    need(c, ...SEES);
    const { year, month } = c.req.query();
    const asked = `${year}-${month.padStart(2, '0')}`;
    const bonuses = tables.payrollBonuses
      .filter((one) => one.month === asked)
      .map((one) => ({ ...one, component: 'EXTRA', label: 'Satış bonusu', amount: dec(one.amount), source: 'SYSTEM' }));
    const rows = [...tables.payrollInputs.filter((one) => one.month === asked), ...bonuses];
    return c.json(rows.map((one) => hides(c, ['amount'])({ ...one, ...nameOf(one) } as Row)));
  });
  app.post('/hr/payroll/inputs', async (c) => {
    need(c, 'payroll.run');
    const { year, month, reason: _, ...sent } = await body(c);
    const period = `${year}-${two(month)}`;
    employee(sent);
    if (!isAmount(sent.amount)) refuse(422, 'invalid_amount', 'The amount must be above 0');
    if (paid(period)) refuse(409, 'month_approved', 'The month is approved: enter an adjustment');
    const row = { id: crypto.randomUUID(), ...sent, amount: dec(sent.amount), month: period, source: 'MANUAL' };
    tables.payrollInputs.push(row as Row);
    return c.json(row, 201);
  });
  app.delete('/hr/payroll/inputs/:id', (c) => {
    need(c, 'payroll.run');
    const row = find(tables.payrollInputs, c.req.param('id'));
    if (row.source !== 'MANUAL') refuse(409, 'not_manual', 'It was not entered by hand');
    if (paid(row.month)) refuse(409, 'month_approved', 'The month is approved');
    tables.payrollInputs.splice(tables.payrollInputs.indexOf(row), 1);
    return done(c);
  });

  // ---------------------------------------------------------------- loans

  const shownLoan = (c: Ctx, loan: Row) => {
    const left = sum(loan.installments as Row[], (one) => Number(one.amount) - Number(one.paid_amount));
    const balance = dec(['WRITTEN_OFF', 'CANCELLED'].includes(loan.status) ? 0 : left);
    return hides(c, ['principal', 'installment', 'balance'])({
      ...{ ...loan, ...nameOf(loan), balance },
      installments: loan.installments.map(hides(c, ['amount', 'paid_amount'])),
    } as Row);
  };
  app.get('/hr/loans', (c) => c.json((need(c, ...SEES), tables.payrollLoans.map((loan) => shownLoan(c, loan)))));
  app.post('/hr/loans', async (c) => {
    need(c, 'payroll.run');
    const sent = await body(c);
    const { id } = employee(sent);
    const [principal, installment] = [Number(sent.principal), Number(sent.installment)];
    if (!(installment > 0 && installment <= principal)) refuse(422, 'invalid_amount', 'The instalment is too large');
    const start = `${sent.start_year}-${two(sent.start_month)}`;
    const loan = loanOf(tables.payrollLoans.length, id, principal, installment, start);
    tables.payrollLoans.unshift(loan);
    return c.json(shownLoan(c, loan), 201);
  });
  app.post('/hr/loans/:id/write-off', async (c) => {
    need(c, 'payroll.approve');
    const loan = find(tables.payrollLoans, c.req.param('id'));
    const { reason } = await body(c);
    if (!reason) refuse(422, 'reason_required', 'A reason is needed');
    if (loan.status !== 'ACTIVE') refuse(409, 'wrong_status', 'The loan is not active');
    return c.json(shownLoan(c, Object.assign(loan, { status: 'WRITTEN_OFF', reason })));
  });

  // ---------------------------------------------------------------- differences of earlier months

  const shownRetro = (c: Ctx, row: Row) => hides(c, ['difference'])({ ...row, ...nameOf(row) } as Row);
  app.get('/hr/retro-adjustments', (c) =>
    c.json((need(c, ...SEES), tables.retroAdjustments.map((row) => shownRetro(c, row)))),
  );
  app.get('/hr/retro-adjustments/preview/:employee/:year/:month', (c) => {
    need(c, 'payroll.run');
    const one = find(tables.employees, c.req.param('employee'));
    const month = `${c.req.param('year')}-${two(Number(c.req.param('month')))}`;
    const was = paid(month)?.results.find((row: Row) => row.id === one.id);
    const is = price(one, month).priced;
    if (!was || !is) return c.json({ ok: false, reason: `${month}: təsdiqlənmiş hesablama yoxdur` });
    return c.json({
      ok: true,
      ...{ gross_difference: dec(is.gross - was.gross), net_difference: dec(is.net_pay - was.net_pay), reason: null },
    });
  });
  app.post('/hr/retro-adjustments', async (c) => {
    need(c, 'payroll.run');
    const { year, month, ...sent } = await body(c);
    employee(sent);
    const original = `${year}-${two(month)}`;
    if (!Number(sent.difference)) refuse(422, 'invalid_amount', 'The difference must not be 0');
    if (!paid(original)) refuse(409, 'month_not_approved', 'The month is still open: change its own amounts');
    const row = { id: crypto.randomUUID(), ...sent, original, status: 'PENDING', settled_into: null } as Row;
    tables.retroAdjustments.unshift(row);
    return c.json(shownRetro(c, row), 201);
  });
  const pending = (c: Ctx) => {
    const row = find(tables.retroAdjustments, c.req.param('id'));
    if (row.status !== 'PENDING') refuse(409, 'wrong_status', 'It is settled or cancelled already');
    return row;
  };
  app.post('/hr/retro-adjustments/:id/settle', async (c) => {
    need(c, 'payroll.approve');
    const row = pending(c);
    const { year, month } = await body(c);
    const settled_into = `${year}-${two(month)}`;
    if (settled_into <= row.original) refuse(422, 'month_too_early', 'Choose a later month');
    if (paid(settled_into)) refuse(409, 'month_approved', 'That month is approved');
    return c.json(shownRetro(c, Object.assign(row, { status: 'SETTLED', settled_into })));
  });
  app.post('/hr/retro-adjustments/:id/cancel', async (c) => {
    need(c, 'payroll.run');
    const row = pending(c);
    const { reason } = await body(c);
    if (!reason) refuse(422, 'reason_required', 'A reason is needed');
    return c.json(shownRetro(c, Object.assign(row, { status: 'CANCELLED' })));
  });
}

/** The month `n` months from this one. */
export const monthAt = (n: number) => shift(monthOf(day()), n);

import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { startAs } from 'demo/user';
import { initI18n } from '@/i18n/i18n';
import { shiftMonth } from '@/ui/days';
import { addRecord, fetchUnusedVacation, saveUnusedVacation } from '../hr/records';
import { lineTitle } from './payLines';
import { calculateRun, createRun, fetchResult, fetchRun, moveRun, payRun, type RunCard, reopenRun } from './runs';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('payroll-head');
});
const loses = (match: string) => company.faults.next({ kind: 'drop', match });
const cents = (amount: unknown) => Math.round(Number(amount) * 100);
const total = <R>(rows: readonly R[], of: (row: R) => unknown) => rows.reduce((sum, row) => sum + cents(of(row)), 0);

const lastMonth = shiftMonth(day().slice(0, 7), -1);
const [year, month] = lastMonth.split('-').map(Number);
const wanted = { year, month, run_type: 'REGULAR', employee_id: null } as const;

/** The whole company's pay of last month, up to where somebody must approve it. */
async function submitted(): Promise<RunCard> {
  await signInAs(company, 'payroll-clerk');
  loses('POST /hr/payroll/runs');
  const { id } = (await createRun(wanted)) as { id: string };
  await calculateRun(id);
  loses('POST /hr/payroll/runs');
  await moveRun(id, 'submit');
  return fetchRun(id);
}

test('a payslip adds up, and the run is the sum of them', async () => {
  const { run, results } = await submitted();
  expect(new Set([run.total_net, ...results.map((one) => one.net_pay)])).toEqual(new Set([null])); // not the clerk's business
  await signInAs(company, 'payroll-head');
  const seen = await fetchRun(run.id);
  expect(cents(seen.run.total_net)).toBe(total(seen.results, (one) => one.net_pay));
  expect(cents(seen.run.total_gross)).toBe(total(seen.results, (one) => one.gross));
  for (const { employee_id, gross, net_pay } of seen.results.slice(0, 6)) {
    const { lines } = await fetchResult(run.id, employee_id);
    const of = (kind: string) =>
      total(
        lines.filter((line) => line.kind === kind),
        (line) => line.amount,
      );
    expect([of('EARNING'), of('EARNING') - of('DEDUCTION')]).toEqual([cents(gross), cents(net_pay)]);
  }
});

test('a run is approved by somebody else than who has calculated it, and its money leaves the bank once', async () => {
  const { run } = await submitted();
  await signInAs(company, 'owner');
  const { places, balance } = company.books.money;
  const held = () => total(places(), balance);
  const before = held();
  loses('POST /hr/payroll/runs');
  await moveRun(run.id, 'approve');
  const [{ employee_id }] = (await fetchRun(run.id)).results;
  const byHand = { id: 'by hand', employee_id, period: lastMonth, amount: '100.00', note: null };
  company.tables.salaryPayments.push(byHand);
  await expect(payRun(run.id, 'cash', day())).rejects.toMatchObject({ status: 422 });
  loses('POST /hr/payroll/runs');
  await payRun(run.id, 'bank', day());
  await expect(payRun(run.id, 'bank', day())).rejects.toBeTruthy();
  const paid = await fetchRun(run.id);
  expect(paid.run.status).toBe('PAID');
  expect(before - held()).toBe(cents(paid.run.total_net) - cents(byHand.amount));
});

test('who has calculated a run does not approve it', async () => {
  await signInAs(company, 'owner');
  const { id } = (await createRun(wanted)) as { id: string };
  await calculateRun(id);
  await moveRun(id, 'submit');
  await expect(moveRun(id, 'approve')).rejects.toMatchObject({ code: 'approver_must_differ' });
});

/** What somebody gets for last month in a settlement of his own. */
async function settled(employee: string) {
  await signInAs(company, 'owner');
  const { id } = (await createRun({
    ...wanted,
    run_type: 'FINAL_SETTLEMENT',
    employee_id: employee,
  })) as RunCard['run'];
  await calculateRun(id);
  return fetchResult(id, employee);
}

test('who leaves is paid up to his last day, and the vacation that his card promises', async () => {
  await signInAs(company, 'owner');
  const one = company.tables.employees[16];
  const lines = async () =>
    Object.fromEntries((await settled(one.id)).lines.map((line) => [line.code, Number(line.amount)]));
  const whole = await lines();
  await moveRun(company.tables.payrollRuns[0].id, 'cancel');
  await saveUnusedVacation(one.id, lastMonth, { days: '4', leave_type_id: null, deduct_balance: false, note: null });
  await addRecord('status', one.id, { status: 'TERMINATED', effective_from: `${lastMonth}-15`, reason: 'Ərizə' });
  const [promised] = await fetchUnusedVacation(one.id);
  const last = await lines();
  expect(last.UNUSED_VACATION_COMPENSATION).toBe(Number(promised.gross_amount));
  expect(last.UNUSED_VACATION_COMPENSATION).toBeGreaterThan(0);
  expect(last.ONSHORE_HOURS / whole.ONSHORE_HOURS).toBeCloseTo(0.5, 0);
});

test('a sick leave that is approved after the timesheet is not paid beside the hours of its days', async () => {
  const one = company.tables.employees[16];
  const whole = await settled(one.id);
  await moveRun(company.tables.payrollRuns[0].id, 'cancel');
  const days = { start_date: `${lastMonth}-01`, end_date: `${lastMonth}-31` };
  const { id: leave_type_id } = company.tables.leaveTypes.find((type) => type.category === 'MEDICAL' && type.paid)!;
  company.tables.leaveRequests.push({ id: 'sick', employee_id: one.id, leave_type_id, status: 'approved', ...days });
  const codes = ({ lines }: typeof whole) => lines.map((line) => line.code);
  expect(codes(whole)).toContain('ONSHORE_HOURS');
  expect(codes(await settled(one.id)).filter((code) => /HOURS|SICK/.test(code))).toEqual(['SICK_PAY']);
});

test('a month is paid to somebody by one run only', async () => {
  await signInAs(company, 'payroll-clerk');
  const { id } = (await createRun(wanted)) as { id: string };
  await calculateRun(id);
  const [first, second] = (await fetchRun(id)).results;
  const leaves = { ...wanted, run_type: 'FINAL_SETTLEMENT' } as const;
  await createRun({ ...leaves, employee_id: first.employee_id });
  await expect(moveRun(id, 'submit')).rejects.toMatchObject({ code: 'run_has_blockers' });
  await calculateRun(id);
  await moveRun(id, 'submit');
  await expect(createRun({ ...leaves, employee_id: second.employee_id })).rejects.toMatchObject({
    code: 'salary_already_paid',
  });
});

test.each([
  [
    'a raise on the 16th counts from then on',
    [
      ['2020-01-01', 1000],
      [`${lastMonth}-16`, 2000],
    ],
    true,
  ],
  ['a first salary on the 16th is no change', [[`${lastMonth}-16`, 2000]], false],
])('%s', async (_, salaries, noted) => {
  const one = company.tables.employees[16];
  company.tables.salaries = salaries.map(([effective_from, monthly_base_salary], i) => ({
    ...{ id: `${i}`, employee_id: one.id, effective_from, monthly_base_salary },
  }));
  const { base_salary, warnings } = await settled(one.id);
  const days = new Date(Date.UTC(year, month, 0)).getUTCDate();
  const blended = (15 * 1000 + (days - 15) * 2000) / days;
  expect(Number(base_salary)).toBeCloseTo(noted ? blended : 2000, 2);
  expect(warnings.some((text) => text.startsWith('salary changed'))).toBe(noted);
});

test('an approved run that is reopened gives the loans their instalments back', async () => {
  const { run } = await submitted();
  const taken = () => JSON.stringify(company.tables.payrollLoans);
  const before = taken();
  await signInAs(company, 'payroll-head');
  await moveRun(run.id, 'approve');
  expect(taken()).not.toBe(before);
  loses('POST /hr/payroll/runs');
  await reopenRun(run.id, 'Bonus unudulub');
  expect(taken()).toBe(before);
});

test.each([
  ['NO_SUCH_LINE', 'Shift pay', 'Shift pay'],
  ['EXTRA', 'Bayram mükafatı', expect.stringMatching(/· Bayram mükafatı$/)],
  ['LOAN', 'Loan (KR-1001)', expect.stringMatching(/· KR-1001$/)],
  ['ONSHORE_HOURS', 'Onshore hours', expect.not.stringContaining('·')],
])('a line of pay says what tells it from others: %s, %s', (code, label, title) => {
  expect(lineTitle({ code, label })).toEqual(title);
});

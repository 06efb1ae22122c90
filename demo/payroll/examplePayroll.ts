import { lastDay } from '../books/assets';
import type { Company } from '../company';
import { day, dec, later, type Row, uuid } from '../kit';
import { exampleEarnings } from './earnings';
import { loanOf, monthAt } from './inputs';
import { slipsOf } from './payslips';
import { runsOf } from './runs';

/** How the pay of the months before this one stands; the last one waits for its run. */
const RUNS: Record<number, string> = {
  [-8]: 'CLOSED',
  [-7]: 'CLOSED',
  [-6]: 'CLOSED',
  [-5]: 'CLOSED',
  [-4]: 'PAID',
  [-3]: 'APPROVED',
  [-2]: 'CALCULATED',
  [-1]: 'CANCELLED',
};

/** Eight months of pay, and what was entered for them. */
export function tellPayroll(company: Company) {
  const { tables } = company;
  const { create } = runsOf(company);
  const staff = tables.employees;
  const row = (key: string, one: Row, fields: object): Row => ({ id: uuid(key), employee_id: one.id, ...fields });

  later(tables, 'earnings', () => exampleEarnings(company, monthAt(-8)));
  const run = (n: number, status: string, more: object = {}) => {
    const [period_year, period_month] = monthAt(n).split('-').map(Number);
    return create({ period_year, period_month, status, calculated_by: uuid('person payroll-clerk'), ...more });
  };
  for (const [n, status] of Object.entries(RUNS).sort(([a], [b]) => Number(a) - Number(b))) run(Number(n), status);
  const final = (i: number) => ({ run_type: 'FINAL_SETTLEMENT', employee_id: staff.at(i)?.id });
  run(-2, 'REOPENED', { ...final(-2), reopen_reason: 'Məzuniyyət günləri yenidən sayılmalıdır' });
  run(-1, 'UNDER_REVIEW', final(-8));
  run(0, 'DRAFT', final(-1));

  // All but two are paid into a bank account.
  for (const [i, one] of staff.entries())
    if (i > 1 && i !== 5 && i !== 16)
      tables.staffAccounts.push(
        row(`account ${i}`, one, {
          ...{ bank_name: 'Xəzər Bank', iban: `AZ21XZRB0000000000137010${1940 + i}`, swift_bic: 'XZRBAZ22' },
          ...{ split_percent: '100', is_primary: true, active: true },
        }),
      );
  (staff.at(-6) as Row).fin_code = null;
  const suspended = tables.staffStatuses.find((one) => one.status === 'SUSPENDED') as Row;
  suspended.effective_from = `${monthAt(-2)}-01`;
  const order = { order_reference: '2-1188/2025', order_date: day(-90), issuing_authority: 'Yasamal rayon məhkəməsi' };
  tables.alimonies.push(
    row('alimony too much', staff[24], {
      ...{ alimony_type: 'FIXED', rate: null, fixed_amount: '1900.00', recipient_name: 'A. Süleymanova', ...order },
      ...{ effective_from: `${monthAt(-2)}-01`, effective_to: lastDay(monthAt(-2)) },
    }),
  );

  tables.salaryAdvances = Array.from({ length: 210 }, (_, i): Row => {
    const one = staff[(i * 7) % 40];
    const n = -Math.floor(i / 24);
    const month = monthAt(n);
    const advance_date = [`${month}-${String(28 - (i % 24)).padStart(2, '0')}`, day()].sort()[0];
    const settled = n <= -3;
    return row(`salary advance ${i}`, one, {
      ...{ amount: dec(40 + ((i * 7) % 9) * 10), advance_date, account: ['cash', 'transfer', 'card'][i % 3] },
      ...{ note: i % 6 ? null : 'Ailə vəziyyəti', location_id: tables.locations[1].id },
      ...{ status: settled ? 'settled' : 'outstanding', settled_month: settled ? month : null },
    });
  }).sort((a, b) => b.advance_date.localeCompare(a.advance_date));

  const loan = (no: number, one: Row, principal: number, part: number, from: number, status = 'ACTIVE') => {
    const made = Object.assign(loanOf(no, one.id, principal, part, monthAt(from)), { status });
    if (['ACTIVE', 'FULLY_REPAID'].includes(status))
      for (const paid of made.installments.filter((of: Row) => of.period <= monthAt(-3)))
        Object.assign(paid, { paid_amount: paid.amount, status: 'PAID' });
    return made;
  };
  tables.payrollLoans = [
    loan(0, staff[10], 600, 60, -6),
    loan(1, staff[14], 1000, 250, -1),
    loan(2, staff[3], 300, 100, -6, 'FULLY_REPAID'),
    loan(3, staff[11], 400, 50, -5, 'WRITTEN_OFF'),
    loan(4, staff[8], 200, 50, 1, 'CANCELLED'),
  ];

  const input = (one: Row, n: number, component: string, amount: string, label: string | null, source = 'MANUAL') =>
    row(`payroll input ${one.id} ${n} ${component}`, one, { month: monthAt(n), component, amount, label, source });
  tables.payrollInputs = [
    input(staff[10], -1, 'EXTRA', '75.00', 'Bayram mükafatı'),
    input(staff[11], -1, 'OTHER_DEDUCTION', '20.00', 'Telefon'),
    input(staff[3], -1, 'LIFE_INSURANCE', '100.00', null),
    input(staff[15], -1, 'EXTRA', '40.00', 'Yanacaq kartı', 'IMPORT'),
    input(staff[2], -2, 'LIFE_INSURANCE', '900.00', null),
    input(staff[6], 0, 'VACATION_OVERRIDE', '310.00', 'Köhnə sistemdən'),
  ];
  const retro = (i: number, one: Row, difference: string, reason: string, status: string, into: number | null = null) =>
    row(`retro ${i}`, one, {
      ...{ original: monthAt(-5), component: 'Artıq iş', difference, reason, status },
      settled_into: into === null ? null : monthAt(into),
    });
  tables.retroAdjustments = [
    retro(0, staff[10], '48.50', 'Gecə növbəsi yazılmayıb', 'PENDING'),
    retro(1, staff[17], '-35.00', 'Gün iki dəfə sayılıb', 'PENDING'),
    retro(2, staff[14], '60.00', 'Bayram günü işləyib', 'SETTLED', -4),
    retro(3, staff[8], '15.00', 'Səhv yazılıb', 'CANCELLED'),
  ];

  const calculate = slipsOf(company);
  calculate(monthAt(-9), 'paid');
  calculate(monthAt(0), 'approved');
  for (const one of tables.payslips.slice(-6)) one.status = 'draft';
}

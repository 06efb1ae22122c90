import { lastDay, monthOf } from '../books/assets';
import type { Company } from '../company';
import { calendarOf } from '../hr/calendar';
import { sheetsOf } from '../hr/monthSheets';
import { salaryOn, statusOn } from '../hr/staff';
import { tripsOf } from '../hr/trips';
import { dec, type Row, round2, sum } from '../kit';
import { earningsOf, monthOfRun } from './earnings';
import { type Line, lineOf, ruleOn, statutoryLines, total } from './statutory';

// What somebody is paid for a month. Runs, payslips, reports and the declaration all read what comes out here:
//
//   const { priced, excluded } = pricingOf(company).price(employee, '2026-03');

const n = (value: unknown) => Number(value ?? 0);
const NOT_PAID: (string | undefined)[] = ['SUSPENDED', 'MATERNITY_LEAVE'];
const LEAVE: Record<string, [code: string, label: string]> = {
  PAID: ['VACATION', 'Vacation pay'],
  MEDICAL: ['SICK_PAY', 'Sick pay'],
  EDUCATIONAL: ['EDUCATION_LEAVE', 'Education leave pay'],
};

/** What a month takes of a loan; who leaves pays back all that is left. */
export const instalmentsIn = (loan: Row, month: string, final: boolean): Row[] =>
  loan.installments.filter(
    (one: Row) => one.period === month || (final && (one.status !== 'PAID' || one.paid_in === month)),
  );

export function pricingOf(company: Company) {
  const { tables } = company;
  const sheets = sheetsOf(company);
  const { leaveDays, monthDays, normOf } = calendarOf(company);
  const { quote } = tripsOf(company);
  const { averageOf } = earningsOf(company);
  const settings = () => tables.hrSettings[0];
  const of = (table: string, employee: Row) => tables[table].filter((one) => one.employee_id === employee.id);
  const inForce = (rows: Row[], month: string) =>
    rows.filter(
      (one) => one.effective_from <= lastDay(month) && (!one.effective_to || one.effective_to >= `${month}-01`),
    );

  /** Why somebody is left out of the month. */
  function exclusion(employee: Row, month: string, final: boolean): [reason: string, detail?: string] | null {
    const status = statusOn(company, employee.id, `${month}-01`);
    const settled = tables.payrollRuns.some(
      (run) => run.employee_id === employee.id && run.status !== 'CANCELLED' && monthOfRun(run) === month,
    );
    if (employee.hired_at > lastDay(month) || status === 'TERMINATED')
      return ['NOT_EMPLOYED', 'not employed in the month'];
    if (!final && settled) return ['FINAL_SETTLEMENT'];
    if (!final && NOT_PAID.includes(status)) return ['NOT_PAYABLE_STATUS', 'employee is suspended'];
    if (!salaryOn(company, employee.id, lastDay(month))) return ['NO_COMPENSATION', 'no salary in force in the month'];
    const sheet = sheets.sheetOf(employee, month);
    if (!final && settings().payroll_basis === 'TIMESHEET' && !['APPROVED', 'LOCKED'].includes(sheet?.status))
      return ['TIMESHEET_NOT_APPROVED', "the month's timesheet is not approved"];
    const unpriced = tripsIn(employee, month).find((trip) => !quote(trip, month).ok);
    return unpriced
      ? ['CANNOT_BE_PRICED', `business trip ${unpriced.trip_no}: ${quote(unpriced, month).blockers.join('; ')}`]
      : null;
  }
  const tripsIn = (employee: Row, month: string) =>
    of('businessTrips', employee).filter(
      (one) =>
        ['approved', 'completed'].includes(one.status) &&
        monthOf(one.start_date) <= month &&
        monthOf(one.end_date) >= month,
    );

  /** Hours and allowances by their pay rules. */
  function worked(employee: Row, month: string, rate: number, salary: number, warnings: string[]) {
    let [exempt, uninsured] = [0, 0];
    const bySchedule = settings().payroll_basis === 'FIXED_SALARY' || !sheets.sheetOf(employee, month);
    const hours = bySchedule ? { ONSHORE_HOURS: sheets.expected(employee, month) } : sheets.totals(employee, month);
    const lines = Object.entries(hours).flatMap(([code, quantity]) => {
      if (quantity === 0) return [];
      const rule = tables.payRules.find((one) => one.category_code === code);
      if (!rule?.active) {
        warnings.push(rule ? `${code} pay rule is inactive — not paid` : `${code} has no pay rule — not paid`);
        return [];
      }
      const factor = n(rule.multiplier);
      const flat = n(rule.flat_amount) * (n(rule.gross_up_factor) || 1);
      const told = (...parts: (number | string)[]) => parts.join(' × ');
      const [amount, formula] = {
        HOURLY_RATE: [quantity * rate * factor, told(quantity, dec(rate, 4), factor)],
        OVERTIME_RATE: [quantity * rate * 2 * factor, told(quantity, dec(rate, 4), 2 * factor)],
        FLAT_PER_UNIT: [quantity * flat * factor, told(quantity, dec(flat))],
        FIXED_MONTHLY: [flat, dec(flat)],
        MONTHLY_SALARY_MULTIPLE: [salary * factor, told(dec(salary), factor)],
      }[rule.basis as string] as [number, string];
      const free = Math.min(amount, quantity * n(rule.exempt_per_unit));
      if (rule.exempt_income_tax) exempt += free;
      if (rule.exempt_contributions) uninsured += free;
      return [lineOf('EARNING', code, rule.label, amount, formula)];
    });
    return { lines, exempt, uninsured };
  }

  /** Leave and trips, by the average earnings. */
  function absences(employee: Row, month: string, warnings: string[]): Line[] {
    const leave = of('leaveRequests', employee).filter(
      (one) => one.status === 'approved' && monthOf(one.start_date) <= month && monthOf(one.end_date) >= month,
    );
    const paid = leave.flatMap((one) => {
      const type = tables.leaveTypes.find((row) => row.id === one.leave_type_id) as Row;
      const days = leaveDays(type, one.start_date, one.end_date).filter(({ date }) => date.startsWith(month)).length;
      const known = LEAVE[type.category];
      if (!known && type.paid)
        warnings.push(`${type.name}: ${days} day(s) of a paid ${type.category} leave are not priced by payroll`);
      if (!known || !type.paid) return [];
      const { ofCalendar } = averageOf(employee.id, month);
      const share = type.category === 'MEDICAL' ? n(settings().sick_pay_percent) / 100 : 1;
      const count = one.half_day ? 0.5 : days;
      const formula = `${count} × ${dec(ofCalendar * share, 4)}`;
      return [lineOf('EARNING', known[0], `${known[1]} (${one.request_no})`, count * ofCalendar * share, formula)];
    });
    const trips = tripsIn(employee, month).flatMap((trip) =>
      quote(trip, month).lines.map((line) =>
        lineOf(
          'EARNING',
          line.code,
          `${line.label} (${trip.trip_no})`,
          n(line.amount),
          `${line.quantity} × ${line.rate}`,
        ),
      ),
    );
    const days = sum(trips, (line) => Number(line.formula?.split(' ')[0]));
    if (days > 0) warnings.push(`${days} business-trip day(s) paid at average earnings, not as hours`);
    return [...paid, ...trips];
  }

  /** What was entered for the month: bonuses, deductions, and a pay typed by hand in place of the calculated one. */
  function entered(employee: Row, month: string, salary: number, lines: Line[]): Line[] {
    const OVERRIDES: Record<string, string> = { VACATION_OVERRIDE: 'VACATION', SICK_OVERRIDE: 'SICK_PAY' };
    const inputs = of('payrollInputs', employee).filter((one) => one.month === month);
    const replaced = inputs.map((one) => OVERRIDES[one.component]).filter(Boolean);
    const components = inForce(of('staffComponents', employee), month).map((one) => {
      const amount = one.method === 'FIXED_AMOUNT' ? n(one.amount) : salary * n(one.percent);
      const [kind, code] = one.kind === 'EARNING' ? ['EARNING', 'EXTRA'] : ['DEDUCTION', 'OTHER_DEDUCTION'];
      return lineOf(kind, code, one.component_name, amount);
    });
    return [
      ...lines.filter((line) => !replaced.includes(line.code)),
      ...components,
      ...(employee.hard_conditions_allowance
        ? [lineOf('EARNING', 'HARD_CONDITIONS', 'Hard working conditions', salary * n(settings().hard_conditions_rate))]
        : []),
      ...inputs.map((one) => {
        const code = OVERRIDES[one.component] ?? one.component;
        const kind = ['OTHER_DEDUCTION', 'LIFE_INSURANCE'].includes(code) ? 'DEDUCTION' : 'EARNING';
        return lineOf(kind, code, one.label ?? '', n(one.amount));
      }),
      ...of('payrollBonuses', employee)
        .filter((one) => one.month === month && n(one.amount) > 0)
        .map((one) => lineOf('EARNING', 'EXTRA', 'Satış bonusu', n(one.amount))),
      ...of('unusedVacations', employee)
        .filter((one) => one.paid_by_payroll && monthOfRun(one) === month)
        .map((one) => {
          const formula = `${one.days} × ${one.average_daily}`;
          return lineOf('EARNING', 'UNUSED_VACATION_COMPENSATION', 'Unused vacation', n(one.gross_amount), formula);
        }),
      ...of('retroAdjustments', employee)
        .filter((one) => one.status === 'SETTLED' && one.settled_into === month)
        .map((one) => lineOf('EARNING', 'RETRO', `${one.component} (${one.original})`, n(one.difference))),
    ];
  }

  /** Advances and instalments, as far as the pay reaches; what is left waits for the next month. */
  function owed(employee: Row, month: string, final: boolean, left: number, warnings: string[]) {
    const advances = of('salaryAdvances', employee).filter((one) =>
      one.status === 'settled' ? one.settled_month === month : monthOf(one.advance_date) <= month,
    );
    const instalments = of('payrollLoans', employee)
      .filter((loan) => ['ACTIVE', 'FULLY_REPAID'].includes(loan.status))
      .map((loan) => {
        const due = sum(instalmentsIn(loan, month, final), (one) => one.amount);
        return lineOf('DEDUCTION', 'LOAN', `Loan (${loan.loan_no})`, due);
      })
      .filter((line) => line.amount > 0);
    const lines = [
      ...advances.map((one) => lineOf('DEDUCTION', 'ADVANCE', 'Salary advance', n(one.amount), one.advance_date)),
      ...instalments,
    ];
    return lines.filter((line) => {
      if (line.amount > left) {
        warnings.push(`${line.label}: ${dec(line.amount)} deferred — net pay would go below zero`);
        return false;
      }
      left = round2(left - line.amount);
      return true;
    });
  }

  function price(employee: Row, month: string, final = false) {
    const out = exclusion(employee, month, final);
    if (out) {
      const [reason_code, detail = null] = out;
      return { excluded: { employee_id: employee.id, employee_name: employee.name, reason_code, detail } };
    }
    const warnings: string[] = [];
    const [year, number] = month.split('-').map(Number);
    const inMonth = monthDays(year, number)
      .filter(({ date }) => statusOn(company, employee.id, date) !== 'TERMINATED')
      .flatMap(({ date }) => salaryOn(company, employee.id, date)?.monthly_base_salary ?? []);
    const salary = round2(sum(inMonth, n) / (inMonth.length || 1));
    if (inMonth.some((one) => n(one) !== n(inMonth[0])))
      warnings.push('salary changed inside the month — base blended by calendar days');
    const norm = normOf(year, number);
    const own = inForce(of('schedules', employee), month).find((one) => one.standard_hours_month);
    const hours = n(own?.standard_hours_month ?? norm.norm_hours);
    const rate = salary / hours;

    const work = worked(employee, month, rate, salary, warnings);
    const lines = entered(employee, month, salary, [...work.lines, ...absences(employee, month, warnings)]);
    const gross = total(lines, 'EARNING');
    const life = total(
      lines.filter((line) => line.code === 'LIFE_INSURANCE'),
      'DEDUCTION',
    );
    const sick = total(
      lines.filter((line) => line.code === 'SICK_PAY'),
      'EARNING',
    );
    const rule = ruleOn(company, lastDay(month)) as Row;
    const limit = round2(gross * n(settings().life_insurance_max_share));
    if (life > limit)
      warnings.push(
        `life insurance ${dec(life)} exceeds the permitted ${dec(limit)} (${settings().life_insurance_max_share} of gross)`,
      );
    const uninsured = work.uninsured + sick;
    lines.push(...statutoryLines(rule, { gross, untaxed: work.exempt, uninsured, life }));
    const tax = lines.find((line) => line.code === 'INCOME_TAX')?.amount ?? 0;
    for (const one of inForce(of('alimonies', employee), month))
      lines.push(
        one.alimony_type === 'FIXED'
          ? lineOf('DEDUCTION', 'ALIMONY', 'Alimony', n(one.fixed_amount))
          : lineOf(
              'DEDUCTION',
              'ALIMONY',
              'Alimony',
              (gross - tax) * n(one.rate),
              `${dec(gross - tax)} × ${n(one.rate)}`,
            ),
      );
    const before = round2(gross - total(lines, 'DEDUCTION'));
    lines.push(...owed(employee, month, final, Math.max(0, before), warnings));

    const sumOf = (...codes: string[]) =>
      round2(
        sum(
          lines.filter((line) => codes.includes(line.code)),
          (line) => line.amount,
        ),
      );
    const named = ['INCOME_TAX', 'SPF_EMPLOYEE', 'MEDICAL_EMPLOYEE', 'UNEMPLOYMENT_EMPLOYEE', 'ALIMONY'];
    return {
      priced: {
        ...{
          id: employee.id,
          employee_id: employee.id,
          employee_no: employee.employee_no,
          employee_name: employee.name,
        },
        ...{ base_salary: salary, gross, income_tax: tax, spf_employee: sumOf('SPF_EMPLOYEE') },
        ...{ medical_employee: sumOf('MEDICAL_EMPLOYEE'), unemployment_employee: sumOf('UNEMPLOYMENT_EMPLOYEE') },
        alimony: sumOf('ALIMONY'),
        other: total(
          lines.filter((line) => !named.includes(line.code)),
          'DEDUCTION',
        ),
        net_pay: round2(gross - total(lines, 'DEDUCTION')),
        employer_cost: round2(gross + total(lines, 'EMPLOYER')),
        blockers: before < 0 ? ['statutory deductions exceed gross'] : [],
        warnings,
        trace: {
          ...{ base_salary: salary, norm_hours: dec(hours), norm_source: own ? 'SCHEDULE' : norm.source },
          ...{ hourly_rate: dec(rate, 4), rule_code: rule.code },
        },
        lines,
        days_worked: String(norm.working_days),
      },
    };
  }
  return { price };
}
export type Priced = NonNullable<ReturnType<ReturnType<typeof pricingOf>['price']>['priced']>;

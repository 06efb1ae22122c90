/*
 * Works out what an employee's leave would be paid in a given month, and stores nothing. The
 * payroll's daily average is the base; the kind of absence picks the pay code and decides whether
 * the sick pay percentage applies. Reasons against paying are gathered as blockers instead of
 * refusing the request, so such an answer has ok false and no lines.
 */
import { lastDay } from '../books/assets';
import type { Company } from '../company';
import { dec, find, need } from '../kit';
import { earningsOf } from '../payroll/earnings';
import { hides, SEES, salaryOn, statusOn } from './staff';

const CODES: Record<string, [code: string, label: string]> = {
  VACATION: ['VACATION', 'Vacation pay'],
  SICK: ['SICK', 'Sick pay'],
  EDUCATION: ['EDUCATION', 'Education leave pay'],
  UNUSED_VACATION: ['UNUSED_VACATION', 'Unused vacation'],
};

/** What an absence is paid, as the payroll reckons it. */
export function payQuotes(company: Company) {
  const { app, tables } = company;
  const { averageOf } = earningsOf(company);
  app.get('/hr/employees/:id/leave-pay/quote', (c) => {
    need(c, ...SEES);
    const one = find(tables.employees, c.req.param('id'));
    const { kind = 'VACATION', days = '0', year, month, leave_start } = c.req.query();
    const paid = `${year}-${String(month).padStart(2, '0')}`;
    const { months, ofCalendar, blockers: warnings } = averageOf(one.id, paid);
    // Hired by the month's end and not terminated on its first day is enough: somebody whose
    // termination starts on the 15th still counts.
    const employed = one.hired_at <= lastDay(paid) && statusOn(company, one.id, `${paid}-01`) !== 'TERMINATED';
    const blockers = [
      ...(salaryOn(company, one.id, lastDay(paid)) ? [] : ['no salary in force in the month']),
      ...(employed ? [] : ['not employed in the month']),
      ...(one.employment_status === 'SUSPENDED' ? ['employee is suspended'] : []),
      ...(kind === 'SICK' && !leave_start ? [`gross and days worked needed for ${months.at(-1) ?? paid}`] : []),
    ];
    // With an average of 40 and a sick pay percentage of 80, a sick day is paid 32.
    const rate = kind === 'SICK' ? (ofCalendar * Number(tables.hrSettings[0].sick_pay_percent)) / 100 : ofCalendar;
    const [code, label] = CODES[kind] ?? CODES.VACATION;
    const hide = hides(c, ['amount']);
    const amount = dec(Number(days) * rate);
    // The hiding replaces top-level fields alone, so the line is passed through it here and the
    // quote around it again below.
    const line = hide({ id: code, code, label, quantity: days, rate: dec(rate, 4), amount });
    return c.json(
      hide({
        id: 'quote',
        ok: blockers.length === 0,
        amount,
        daily_rate: dec(rate, 4),
        basis: { rule: months.length > 0 ? 'AVERAGE' : 'SALARY', months },
        blockers,
        warnings,
        lines: blockers.length > 0 ? [] : [line],
      }),
    );
  });
}

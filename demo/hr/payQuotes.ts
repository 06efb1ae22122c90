import { monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { day, dec, find, need } from '../kit';
import { hides, SEES, salaryOn } from './staff';

const CODES: Record<string, [code: string, label: string]> = {
  VACATION: ['VACATION', 'Vacation pay'],
  SICK: ['SICK', 'Sick pay'],
  EDUCATION: ['EDUCATION', 'Education leave pay'],
  UNUSED_VACATION: ['UNUSED_VACATION', 'Unused vacation'],
};

/** What an absence is paid: by the average of the year before, or the salary of who has just begun. */
export function payQuotes(company: Company) {
  const { app, tables } = company;
  app.get('/hr/employees/:id/leave-pay/quote', (c) => {
    need(c, ...SEES);
    const one = find(tables.employees, c.req.param('id'));
    const { kind = 'VACATION', days = '0', year, month, leave_start } = c.req.query();
    const paid = `${year}-${String(month).padStart(2, '0')}`;
    const months = Array.from({ length: 12 }, (_, i) => shift(paid, i - 12)).filter(
      (of) => of >= monthOf(one.hired_at),
    );
    const now = salaryOn(company, one.id, day());
    const blockers = [
      ...(now ? [] : ['no salary in force in the month']),
      ...(one.active ? [] : ['not employed in the month']),
      ...(one.employment_status === 'SUSPENDED' ? ['employee is suspended'] : []),
      ...(kind === 'SICK' && !leave_start ? [`gross and days worked needed for ${months.at(-1) ?? paid}`] : []),
    ];
    const salary = Number(now?.monthly_base_salary ?? 0);
    const rate = kind === 'SICK' ? salary / 21 : salary / 30.4;
    const [code, label] = CODES[kind] ?? CODES.VACATION;
    const hide = hides(c, ['amount']);
    const amount = dec(Number(days) * rate);
    const line = hide({ id: code, code, label, quantity: days, rate: dec(rate, 4), amount });
    return c.json(
      hide({
        id: 'quote',
        ok: blockers.length === 0,
        amount,
        daily_rate: dec(rate, 4),
        basis: { rule: months.length > 0 ? 'AVERAGE' : 'SALARY', months },
        blockers,
        warnings: months.length > 0 && months.length < 12 ? [`earnings history missing for ${shift(paid, -12)}`] : [],
        lines: blockers.length > 0 ? [] : [line],
      }),
    );
  });
}

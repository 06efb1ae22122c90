import type { Company } from '../company';
import { day, later, type Row, uuid } from '../kit';
import { vatOfMonth } from './entries';
import { lockOf } from './lock';
import { advanceOf } from './money';
import { dayIn, endOf, monthAt, monthsOf, quarterOf, shiftMonth } from './periods';
import { workday } from './settings';
import { papersOf, pastMonths } from './trade';

// What was filed and paid of each tax for each period, and by when it must be.

export const PAYMENT_ONLY = [
  ...['profit_tax_advance', 'property_tax_advance', 'payroll_social_pay', 'payroll_income_tax_pay'],
];

/** The day by which a period is filed or paid; null when there is no such day. */
function dueBy(tables: Company['tables'], rule: Row, period: string, what: 'return' | 'pay'): string | null {
  const [n, offset] = [rule[`${what}_day`], rule[`${what}_month_offset`]];
  if (n === null || offset === null) return null;
  const last = monthsOf(period).at(-1) as string;
  return workday(tables, dayIn(shiftMonth(last, Number(offset)), Number(n)));
}
/** The rule of a tax on a day: the newest of those that are valid by then. */
export function ruleOf({ taxRules }: Company['tables'], tax: string, date = day()): Row | undefined {
  const own = taxRules.filter((rule) => rule.tax_code === tax).sort((a, b) => (a.valid_from > b.valid_from ? -1 : 1));
  return own.find((rule) => rule.valid_from <= date) ?? own.at(-1);
}
/** The taxes that the company follows, each by its rule of today. */
export const rulesOf = (tables: Company['tables']): Row[] =>
  [...new Set(tables.taxRules.map((rule) => rule.tax_code as string))]
    .map((tax) => ruleOf(tables, tax) as Row)
    .filter((rule) => rule.enabled);

/** The periods of a rule that lie in a year. */
export const periodsIn = (rule: Row, year: string): string[] => {
  if (rule.frequency === 'annual') return [year];
  const months = monthsOf(year);
  return rule.frequency === 'quarterly' ? [...new Set(months.map(quarterOf))] : months;
};

/** A filing as it stands; one that nobody has touched is open. */
export function filingOf({ tables }: Pick<Company, 'tables'>, tax: string, period: string): Row {
  const id = `${tax} ${period}`;
  const none = { status: 'open', receipt_no: null, filed_at: null, paid_at: null, amount: null, note: null };
  const row = tables.taxFilings.find((one) => one.id === id) ?? { id, tax_code: tax, period, ...none };
  const rule = ruleOf(tables, tax, endOf(period));
  const [returned, paid] = rule ? (['return', 'pay'] as const).map((what) => dueBy(tables, rule, period, what)) : [];
  const due = (row.status === 'open' ? (returned ?? paid) : (paid ?? returned)) ?? null;
  return { ...row, due, ...lockOf({ tables }, tax, period) };
}

/** Two years of filings: what was due is done, but for what still shows what can happen. */
export function filingBook(company: Company) {
  const { tables } = company;
  later(tables, 'taxFilings', () => {
    const papers = papersOf(company);
    const paidOf = (tax: string, period: string): number | null => {
      if (tax === 'vat') return vatOfMonth(papers, period).payable;
      return tax === 'profit_tax_advance' ? advanceOf(tables, period) : null; // the others' is reckoned when it is asked for
    };
    const [last, lastQuarter] = [monthAt(-1), quarterOf(shiftMonth(monthsOf(quarterOf(monthAt(0)))[0], -1))];
    // The pay of the last two months isn't approved yet.
    const ofPay = ['payroll_social_pay', 'payroll_income_tax_pay'].flatMap((tax) => [
      `${tax} ${last}`,
      `${tax} ${monthAt(-2)}`,
    ]);
    const open = [`vat ${last}`, `excise ${last}`, ...ofPay];
    const years = [...new Set([...pastMonths(), monthAt(0)].map((month) => month.slice(0, 4)))];
    return rulesOf(tables).flatMap((rule) => {
      const { tax_code, pay_day } = rule;
      return years
        .flatMap((year) => periodsIn(rule, year))
        .flatMap((period): Row[] => {
          const id = `${tax_code} ${period}`;
          const days = (['return', 'pay'] as const).map((what) => dueBy(tables, rule, period, what));
          const due = days.filter((one) => one !== null).sort()[0];
          const now = tax_code === 'nka_reconciliation' && period === last; // something is done this month, too
          if (open.includes(id) || !due || (due >= day() && !now)) return [];
          const before = (date: string) => new Date(Date.parse(date) - 2 * 86_400_000).toISOString().slice(0, 10);
          const at = now ? day() : before(due);
          const paid = pay_day !== null && !(tax_code === 'wht_other' && period === lastQuarter);
          return [
            {
              id,
              tax_code,
              period,
              status: paid ? 'paid' : 'filed',
              receipt_no: `V-${uuid(id).slice(0, 6).toUpperCase()}`,
              filed_at: PAYMENT_ONLY.includes(tax_code) ? null : at,
              paid_at: paid ? at : null,
              amount: paid ? paidOf(tax_code, period) : null,
              note: null,
            },
          ];
        });
    });
  });
}

import type { Company } from '../company';
import { day, type Row, refuse, resource, uuid } from '../kit';
import { EDIT, VIEW } from './report';

/** Days without work that are the same each year, as "MM-DD". */
const HOLIDAYS = [
  ['01-01', 'Yeni il'],
  ['01-02', 'Yeni il'],
  ['03-08', 'Qadınlar günü'],
  ['03-20', 'Novruz bayramı'],
  ['03-21', 'Novruz bayramı'],
  ['03-22', 'Novruz bayramı'],
  ['03-23', 'Novruz bayramı'],
  ['03-24', 'Novruz bayramı'],
  ['05-09', 'Qələbə günü'],
  ['05-28', 'Müstəqillik Günü'],
  ['06-15', 'Milli Qurtuluş günü'],
  ['06-26', 'Silahlı Qüvvələr günü'],
  ['11-08', 'Zəfər Günü'],
  ['12-31', null],
] as const;

type Due = [day: number, month: number] | null;
/** Tax, how often, when it is filed and when it is paid: a day, and a month counted from the period's last one. */
const rules = (
  soon: number,
  late: number,
): [tax: string, frequency: string, returned: Due, paid: Due, more?: object][] => [
  ['vat', 'monthly', [20, 1], [20, 1]],
  ['profit_tax', 'annual', [31, 3], [31, 3]],
  ['profit_tax_advance', 'quarterly', null, [15, 1]],
  ['property_tax', 'annual', [31, 3], [31, 3]],
  ['property_tax_advance', 'quarterly', null, [15, -1]],
  ['land_tax', 'annual', [15, 5], [15, 8]],
  ['excise', 'monthly', [28, 1], [28, 1], { confirmed: false }],
  ['road_tax', 'monthly', [20, 1], [20, 1], { enabled: false }],
  ['mining_tax', 'monthly', [20, 1], [20, 1], { enabled: false, confirmed: false }],
  ['annual_fs', 'annual', [30, 6], null],
  ['wht_other', 'quarterly', [20, 1], [20, 1]],
  ['simplified_tax', 'quarterly', [20, 1], [20, 1], { enabled: false, note: 'Şirkət ƏDV ödəyicisidir.' }],
  ['nka_reconciliation', 'monthly', [10, 1], null],
  ['transfer_pricing', 'annual', [31, 3], null],
  ['payroll_social_pay', 'monthly', null, [soon, 1]],
  ['payroll_income_tax_pay', 'monthly', null, [late, 1]],
];
/** Those of the excises stand under the code of the goods. */
const RATES: [code: string, rate: string, more?: object][] = [
  ['vat', '18.00'],
  ['profit_tax', '20.00'],
  ['property_tax', '1.00'],
  ['simplified_tax', '2.00', { threshold: '200000.00' }],
  ['wht_individual', '14.00', { confirmed: false, note: 'check_with_accountant' }],
  ['wht_non_resident', '10.00'],
  ['profit_advance', '2.00', { note: 'Rübün satışından' }],
  ['excise.2203', '0.4000'],
  ['excise.2208', '4.0000', { confirmed: false }],
];

const works = (date: string, holidays: readonly Row[]) =>
  ![0, 6].includes(new Date(date).getUTCDay()) && !holidays.some((one) => one.day === date);
/** What falls on a day without work is due on the next one with it. */
export function workday(tables: Company['tables'], date: string): string {
  let due = date;
  while (!works(due, tables.taxHolidays)) due = new Date(Date.parse(due) + 86_400_000).toISOString().slice(0, 10);
  return due;
}

/** The rate of a tax on a day, in per cent; null for one that nobody has entered. */
export function rateOf({ taxRates }: Company['tables'], code: string, date = day()): Row | null {
  const valid = taxRates.filter((row) => row.code === code && row.valid_from <= date);
  return valid.sort((a, b) => (a.valid_from > b.valid_from ? -1 : 1))[0] ?? null;
}

/** When which tax is due, at which rate, and the days on which nothing is. */
export function taxSettings({ app, tables }: Company) {
  const year = Number(day().slice(0, 4));
  tables.taxHolidays = [year - 1, year, year + 1].flatMap((of) =>
    HOLIDAYS.map(([date, name]): Row => ({ id: uuid(`holiday ${of} ${date}`), day: `${of}-${date}`, name })),
  );
  // Something is always due in a few days, and something was a few days ago.
  const soon = day([2, 3, 1].find((n) => works(day(n), tables.taxHolidays)) ?? 2);
  const late = day([-4, -5, -6].find((n) => works(day(n), tables.taxHolidays)) ?? -4);
  const valid_from = `${year - 4}-01-01`;
  const dayOf = (date: string) => Number(date.slice(8));
  tables.taxRules = rules(dayOf(soon), dayOf(late)).map(
    ([tax_code, frequency, returned, paid, more]): Row => ({
      id: uuid(`tax rule ${tax_code}`),
      tax_code,
      frequency,
      return_day: returned?.[0] ?? null,
      return_month_offset: returned?.[1] ?? null,
      pay_day: paid?.[0] ?? null,
      pay_month_offset: paid?.[1] ?? null,
      enabled: true,
      valid_from,
      confirmed: true,
      note: null,
      ...more,
    }),
  );
  tables.taxRates = RATES.map(
    ([code, rate, more]): Row => ({
      id: uuid(`tax rate ${code}`),
      code,
      rate,
      threshold: null,
      valid_from,
      confirmed: true,
      note: null,
      ...more,
    }),
  );

  const rights = { read: [VIEW], write: [EDIT], bare: true };
  resource(app, '/tax/settings/rules', tables.taxRules, {
    ...rights,
    required: ['tax_code', 'frequency', 'valid_from'],
  });
  resource(app, '/tax/settings/rates', tables.taxRates, { ...rights, required: ['code', 'rate', 'valid_from'] });
  resource(app, '/tax/settings/holidays', tables.taxHolidays, {
    ...rights,
    required: ['day'],
    check: (fields, old) => {
      if (!old && tables.taxHolidays.some((one) => one.day === fields.day)) {
        refuse(409, 'duplicate_day', 'Bu gün siyahıda artıq var.');
      }
      return fields;
    },
  });
}

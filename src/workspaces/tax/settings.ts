import type { Amount } from '@/core/amount';
import { api, del, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined } from '@/ui/format';
import { rateName } from './setting/labels';

const PATH = '/tax/settings';

// ---------------------------------------------------------------- when a tax is due

export type TaxRule = {
  id: string;
  tax_code: string;
  frequency: string;
  /** Day and month, counted from the period's; without both there is no such deadline. */
  return_day: number | null;
  return_month_offset: number | null;
  pay_day: number | null;
  pay_month_offset: number | null;
  enabled: boolean;
  valid_from: string;
  /** By the accountant. */
  confirmed: boolean;
  note: string | null;
};
const RULES = `${PATH}/rules`;
const rule = (id: string) => `${RULES}/${pathId(id)}`;
export const fetchTaxRules = (signal?: AbortSignal) => api<TaxRule[]>(RULES, { signal });
export const fetchTaxRule = (id: string) => api<TaxRule>(rule(id));

type RuleBody = Omit<TaxRule, 'id'>;
const createRule = createsRecord({
  kind: 'tax_rule',
  forOne: true,
  of: ({ tax_code }: RuleBody) => tax_code,
  list: async (tax, signal) => (await fetchTaxRules(signal)).filter((one) => one.tax_code === tax),
  same: sameFields,
  name: ({ tax_code, valid_from }) => joined(codeText('tax.code.', tax_code), fmtDate(valid_from)),
  send: (body, signal) => post<unknown>(RULES, body, { signal }),
});
/** Without an id a new one. */
export const saveTaxRule = savesRecord(createRule, (id, body) => put<unknown>(rule(id), body));

// ---------------------------------------------------------------- rates

export type TaxRate = {
  id: string;
  /** Of a tax; of an excise "excise." and its own code. */
  code: string;
  rate: Amount;
  threshold: Amount | null;
  valid_from: string;
  confirmed: boolean;
  /** A text, or the name of a text of the seed notes. */
  note: string | null;
};
const RATES = `${PATH}/rates`;
const rate = (id: string) => `${RATES}/${pathId(id)}`;
export const fetchTaxRates = (signal?: AbortSignal) => api<TaxRate[]>(RATES, { signal });
export const fetchTaxRate = (id: string) => api<TaxRate>(rate(id));

type RateBody = Omit<TaxRate, 'id'>;
const createRate = createsRecord({
  kind: 'tax_rate',
  forOne: true,
  of: ({ code }: RateBody) => code,
  list: async (code, signal) => (await fetchTaxRates(signal)).filter((one) => one.code === code),
  same: sameFields,
  name: ({ code, valid_from }) => joined(rateName(code), fmtDate(valid_from)),
  send: (body, signal) => post<unknown>(RATES, body, { signal }),
});
/** Without an id a new one. */
export const saveTaxRate = savesRecord(createRate, (id, body) => put<unknown>(rate(id), body));

// ---------------------------------------------------------------- holidays

/** A day on which nothing is due. */
export type TaxHoliday = { id: string; day: string; name: string | null };
const HOLIDAYS = `${PATH}/holidays`;
export const fetchTaxHolidays = (signal?: AbortSignal) => api<TaxHoliday[]>(HOLIDAYS, { signal });
export const addTaxHoliday = createsRecord({
  kind: 'tax_holiday',
  of: ({ day }: Omit<TaxHoliday, 'id'>) => day,
  list: async (day, signal) => (await fetchTaxHolidays(signal)).filter((one) => one.day === day),
  same: sameFields,
  name: ({ name, day }) => name || fmtDate(day),
  send: (body, signal) => post<unknown>(HOLIDAYS, body, { signal }),
});
export const deleteTaxHoliday = changesState({
  kind: 'tax_holiday_deletion',
  decides: false,
  of: (id: string) => id,
  read: async (id, signal) => (await fetchTaxHolidays(signal)).find((one) => one.id === id) ?? null,
  reached: (there) => there === null,
  send: (id, signal) => del<void>(`${HOLIDAYS}/${pathId(id)}`, undefined, { signal }),
});

import type { Amount } from '@/core/amount';
import { api, del, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { writeNumber } from '@/ui/format';
import { dec, numberOf } from '@/ui/numbers';

/** What customers can pay in. */
export const FX_CURRENCIES = ['AZN', 'USD', 'EUR', 'RUB', 'TRY', 'GBP', 'CNY', 'GEL', 'AED'] as const;
/** What rates are kept of. */
export const RATE_CURRENCIES = [
  ...['USD', 'EUR', 'RUB', 'TRY', 'GBP', 'CNY', 'GEL', 'KZT', 'UAH', 'CHF', 'JPY', 'AED'],
] as const;

/** Manats for one unit, and the day that the rate is of. */
export type DocRate = { rate: Amount; rate_date: string };
/** Refused with "fx_rate_missing" when there is none on that day or before it. */
export const fetchDocRate = (currency: string, on: string) =>
  api<DocRate>(`/fx/document-rate${query({ currency, on })}`);

// ---------------------------------------------------------------- the table of rates

export type CurrencyRate = {
  id: string;
  currency_code: string;
  rate_date: string;
  rate: Amount;
  /** "cbar" for one that was imported, or it was typed. */
  source: string;
  note: string | null;
  /** A posted document has used it: it can't be changed any more. */
  used_at: string | null;
};
export type RateInput = { rate_date: string; currency_code: string; rate: number; note: string | null };

const RATES = '/currency-rates';
const rate = (id: string) => `${RATES}/${pathId(id)}`;

export const fetchCurrencyRates = async (currency?: string | null, signal?: AbortSignal) =>
  (await api<{ items: CurrencyRate[] }>(RATES + query({ limit: 200, currency }), { signal })).items;
export const fetchCurrencyRate = (id: string, signal?: AbortSignal) => api<CurrencyRate>(rate(id), { signal });
const createCurrencyRate = createsRecord({
  kind: 'currency_rate',
  forOne: true,
  of: ({ currency_code }: RateInput) => currency_code,
  list: fetchCurrencyRates,
  same: (there, { rate_date, rate: typed }) => there.rate_date === rate_date && numberOf(there.rate) === typed, // a colleague's may differ
  name: ({ currency_code, rate }) => `${currency_code} ${dec(rate)}`,
  send: (body, signal) => post<CurrencyRate>(RATES, body, { signal }),
});
/** Without an id a new one. */
export const saveCurrencyRate = savesRecord<RateInput, CurrencyRate, CurrencyRate>(createCurrencyRate, (id, body) =>
  put<CurrencyRate>(rate(id), body),
);
export const deleteCurrencyRate = changesState({
  kind: 'currency_rate_delete',
  decides: false,
  of: (id: string) => id,
  read: fetchCurrencyRate,
  reached: (there) => there === null,
  send: (id, signal) => del<void>(rate(id), undefined, { signal }),
});

export const importCbarRates = (rate_date: string) =>
  post<{ imported: number; codes: string[] }>(`${RATES}/import-cbar`, { rate_date });

export type TodayRates = {
  rate_date: string;
  rows: {
    currency_code: string;
    rate: Amount | null;
    /** The latest one before that day. */
    last_rate: Amount | null;
    last_date: string | null;
    used: boolean;
  }[];
};
export const fetchTodayRates = (on?: string | null) => api<TodayRates>(`${RATES}/today${query({ on })}`);
/** The rates as they were typed. */
export const saveTodayRates = (rate_date: string, rates: { currency_code: string; rate: string }[]) =>
  post<Record<'created' | 'updated' | 'unchanged', string[]>>(`${RATES}/today`, { rate_date, rates });

/** Four decimals after a comma, in every language. */
export const fmtRate = (rate: Amount | null | undefined) =>
  rate === null || rate === undefined || rate === '' ? '' : writeNumber(numberOf(rate), { decimals: 4, mark: ',' });

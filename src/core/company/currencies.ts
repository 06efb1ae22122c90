import { api, del, type PageResult, post, put } from '../api';
import { changesState, createsRecord, savesRecord } from '../booked';
import { pathId } from '../paths';

export type CurrencyInput = {
  code: string;
  symbol: string | null;
  active: boolean;
  decimals?: number | null;
  /** Reports are made in it. */
  is_base?: boolean;
};
export type Currency = CurrencyInput & { id: string };

const items = async <T>(path: string, signal?: AbortSignal) => (await api<PageResult<T>>(path, { signal })).items;
export const fetchCurrencies = (signal?: AbortSignal) => items<Currency>('/currencies?limit=200', signal);

const createCurrency = createsRecord({
  kind: 'currency',
  of: (_: CurrencyInput) => 'all',
  list: (_, signal) => fetchCurrencies(signal),
  same: (currency, { code }) => currency.code === code,
  name: (currency) => currency.code,
  send: (body, signal) => post<Currency>('/currencies', body, { signal }),
});
export const saveCurrency = savesRecord(createCurrency, (id, body) => put<void>(`/currencies/${pathId(id)}`, body));
export const deleteCurrency = changesState({
  kind: 'currency_deletion',
  decides: true, // one that is not used any more looks like a deleted one
  of: (id: string) => id,
  read: async (id, signal) => (await fetchCurrencies(signal)).find((currency) => currency.id === id) ?? null,
  // A deleted one may stay for its history.
  reached: (currency) => currency === null || !currency.active,
  send: (id, signal) => del<void>(`/currencies/${pathId(id)}`, undefined, { signal }),
});

import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId } from '@/core/paths';

/** The depreciation of a year that the tax rules allow, for assets of one group. Rates are in percent. */
export type TaxGroup = {
  group: string;
  locked: boolean;
  /** On 1 January, and where it comes from: "previous_year" can't be typed over. */
  opening: Amount;
  opening_source: string;
  additions: Amount;
  disposals: Amount;
  repairs: Amount;
  repair_limit_pct: Amount;
  repair_limit: Amount;
  /** Added to the base. */
  repairs_over_limit: Amount;
  /** On 31 December. */
  base: Amount;
  rate: Amount;
  rate_chosen: boolean;
  max_effective: Amount;
  depreciation: Amount;
  /** What was not used in earlier years, what of it is used now, and what later years get. */
  carry_forward_in: Amount;
  carry_forward_used: Amount;
  carry_forward_out: Amount;
  closing: Amount;
  /** A balance below 0 becomes income. */
  negative_income: Amount;
  assets: {
    id: string;
    /** Another kind than "card" comes from the former list. */
    kind: string;
    asset_no?: string | null;
    name: string;
    share: Amount;
    closing: Amount;
  }[];
};
export type TaxBook = {
  locked: boolean;
  previous_year_open: boolean;
  groups: TaxGroup[];
  total: Record<
    | 'opening'
    | 'additions'
    | 'disposals'
    | 'repairs_over_limit'
    | 'base'
    | 'depreciation'
    | 'carry_forward_out'
    | 'closing'
    | 'negative_income',
    Amount
  >;
  accounting_depreciation: Amount;
  disposal_rule: 'proceeds' | 'residual';
  coefficient?: Amount | null;
};

const at = (year: number, end = '') => `/fixed-assets/tax-book/${year}${end}`;
export const fetchFaTaxBook = (year: number, signal?: AbortSignal) => api<TaxBook>(at(year), { signal });
/** For `FaExports`. */
export const taxBookReport = (year: number) => at(year, '/export');

/** Each a decimal text, or null for the server's own figure. */
export type TaxChoice = { rate: string | null; carry_forward_used: string | null; opening: string | null };
export const saveFaTaxChoice = (year: number, group: string, body: TaxChoice) =>
  put<unknown>(at(year, `/${pathId(group)}`), body);

/** Nobody can open it again. */
export const closeFaTaxYear = changesState({
  kind: 'asset_tax_year',
  decides: true,
  of: (year: number) => String(year),
  read: (year, signal) => fetchFaTaxBook(Number(year), signal),
  reached: (book) => book?.locked === true,
  send: (year, signal) => post<unknown>(at(year, '/close'), undefined, { signal }),
});

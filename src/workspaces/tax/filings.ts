import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { Tone } from '@/ui/theme';

/** What was filed and paid of one tax for one period. */
export type TaxFiling = {
  /** Such as "vat". */
  tax_code: string;
  /** A month, a quarter or a year. */
  period: string;
  due: string | null;
  /** "open", "filed" or "paid". */
  status: string;
  /** From the state's portal. */
  receipt_no: string | null;
  filed_at: string | null;
  paid_at: string | null;
  amount: Amount | null;
  locked: boolean;
  note?: string | null;
  locked_at?: string | null;
  /** Of the last unlock. */
  unlock_reason?: string | null;
};

/** Taxes that are paid and never filed. */
export const PAYMENT_ONLY: ReadonlySet<string> = new Set([
  ...['profit_tax_advance', 'property_tax_advance', 'payroll_social_pay', 'payroll_income_tax_pay'],
]);

const filingPath = (tax: string, period: string) => `/tax/filings/${pathId(tax)}/${pathId(period)}`;
export const fetchFiling = (tax: string, period: string, signal?: AbortSignal) =>
  api<TaxFiling>(filingPath(tax, period), { signal });
export type FilingBody = Pick<TaxFiling, 'status' | 'receipt_no' | 'filed_at' | 'paid_at' | 'amount'> & {
  note: string | null;
};
/** Sent again it says the same, so a lost answer does no harm. */
export const saveFiling = (tax: string, period: string, body: FilingBody) =>
  put<TaxFiling>(filingPath(tax, period), body);

// ---------------------------------------------------------------- the lock

type Period = { tax: string; period: string };
/** From then on nothing is posted that would change the tax of the period. */
export const lockFiling = changesState({
  kind: 'tax_lock',
  decides: true,
  of: ({ tax, period }: Period) => ({ id: `${tax} ${period}`, tax, period }),
  read: ({ tax, period }, signal) => fetchFiling(tax, period, signal),
  reached: (filing) => filing?.locked === true,
  send: ({ tax, period }, signal) => post<void>(`${filingPath(tax, period)}/lock`, undefined, { signal }),
});
export const unlockFiling = changesState({
  kind: 'tax_unlock',
  decides: true,
  of: ({ tax, period }: Period & { reason: string }) => ({ id: `${tax} ${period}`, tax, period }),
  read: ({ tax, period }, signal) => fetchFiling(tax, period, signal),
  reached: (filing, { reason }) => filing?.locked === false && filing.unlock_reason === reason,
  send: ({ tax, period, reason }, signal) => post<void>(`${filingPath(tax, period)}/unlock`, { reason }, { signal }),
});

// ---------------------------------------------------------------- all taxes

export type TaxCalendar = {
  /** Still to be filed or paid. */
  upcoming: TaxFiling[];
  done_this_month: TaxFiling[];
  /** Those of the upcoming ones that are due first. */
  due_in_3_days: TaxFiling[];
};
export const fetchTaxCalendar = () => api<TaxCalendar>('/tax/calendar');

export type TaxCentreRow = {
  tax_code: string;
  period: string;
  /** "monthly", "quarterly" or "annual". */
  frequency: string;
  due: string | null;
  /** More than a filing has: see `TAX_TONE`. */
  status: string;
  locked: boolean;
  /** How much the server found wrong with the report. */
  errors: number;
  amount: Amount | null;
};
export const centrePath = (year: number) => `/tax/centre${query({ year })}`;
export const fetchTaxCentre = async (year: number) => (await api<{ items: TaxCentreRow[] }>(centrePath(year))).items;

/** How a tax of a period stands; a filing that is open has no colour. */
export const TAX_TONE: Record<string, Tone> = {
  future: 'grey',
  preparing: 'blue',
  ready: 'purple',
  filed: 'green',
  paid: 'green',
  unpaid: 'orange',
  filed_unpaid: 'orange',
};

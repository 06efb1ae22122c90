import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { fmtDate, joined } from '@/ui/format';

export const TAX_TYPES = ['vat', 'withholding', 'simplified'] as const;
export const CALC_METHODS = ['on_top', 'included', 'withheld', 'turnover', 'none'] as const;
export const RECOVERABILITIES = ['full', 'partial', 'none'] as const;

/** One version of a tax code; those that follow each other share the `code`. */
export type TaxCode = {
  id: string;
  code: string;
  name: string;
  name_ru: string | null;
  tax_type: (typeof TAX_TYPES)[number];
  /** Per cent. */
  rate: Amount | null;
  calc_method: (typeof CALC_METHODS)[number];
  recoverability: (typeof RECOVERABILITIES)[number];
  /** Of a partial one. */
  recoverable_pct: Amount | null;
  input_account_id: string | null;
  input_account_code?: string | null;
  output_account_id: string | null;
  output_account_code?: string | null;
  report_line: string | null;
  valid_from: string;
  /** Null is open-ended. */
  valid_to: string | null;
  confirmed: boolean;
  active: boolean;
  note: string | null;
};
const PATH = '/finance/tax-codes';
/** Every version of every code. */
export const fetchTaxCodes = (signal?: AbortSignal) => api<TaxCode[]>(PATH, { signal });

export type TaxCodeBody = Omit<TaxCode, 'id' | 'input_account_code' | 'output_account_code'>;
const createVersion = createsRecord({
  kind: 'tax_code',
  forOne: true,
  of: ({ code }: TaxCodeBody) => code,
  list: async (code, signal) => (await fetchTaxCodes(signal)).filter((one) => one.code === code),
  same: sameFields,
  name: ({ code, valid_from }) => joined(code, fmtDate(valid_from)),
  send: (body, signal) => post<unknown>(PATH, body, { signal }),
});
/** Without an id a new code, or a new version of one. */
export const saveTaxCode = savesRecord(createVersion, (id, body) => put<unknown>(`${PATH}/${pathId(id)}`, body));

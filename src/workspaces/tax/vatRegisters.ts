import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { query } from '@/core/paths';

// The VAT of a month as the ledger has it, entry by entry.

export type VatRegisterKind = 'sales' | 'purchase';
export type VatRegisterRow = {
  id: string;
  journal_entry_id: string;
  doc_no: string | null;
  entry_date: string;
  party_name: string | null;
  voen: string | null;
  /** Null where the entry doesn't tell what was taxed. */
  base: Amount | null;
  tax_code: string | null;
  vat: Amount;
  /** "posting", "manual" or "rebuild". */
  source: string;
  /** Of a purchase: its VAT is taken off. */
  recoverable?: boolean | null;
};
/** A register beside the accounts that must say the same. */
export type VatReconRow = {
  kind: VatRegisterKind;
  account_codes: string[];
  gl: Amount;
  register_total: Amount;
  difference: Amount;
};
export type VatRegisters = {
  locked: boolean;
  locked_at: string | null;
  taxable_sales: Amount;
  output_vat: Amount;
  input_vat: Amount;
  input_recoverable: Amount;
  input_not_recoverable: Amount;
  /** Below 0 the state owes it. */
  payable: Amount;
  reconciliation: VatReconRow[];
  /** Rows without a taxed amount. */
  unbased_rows: number;
  sales: VatRegisterRow[];
  purchases: VatRegisterRow[];
};

const PATH = '/finance/vat/registers';
/** `period`: a month. */
export const fetchVatRegisters = (period: string, signal?: AbortSignal) =>
  api<VatRegisters>(PATH + query({ period }), { signal });
/** Adds the rows that entries of the ledger lack. Done twice it adds nothing more. */
export const rebuildVatRegisters = changesState({
  kind: 'vat_registers',
  decides: false,
  of: (period: string) => period,
  read: fetchVatRegisters,
  reached: (there) => there?.reconciliation.every((row) => Number(row.difference) === 0) === true,
  send: (period, signal) => post<{ added: number }>(`${PATH}/rebuild${query({ period })}`, undefined, { signal }),
});
export const vatRegistersExportPath = (period: string, kind: VatRegisterKind) =>
  `${PATH}.xlsx${query({ period, kind })}`;

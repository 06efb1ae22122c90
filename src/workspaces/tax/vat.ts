import type { Amount } from '@/core/amount';
import { api, del, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

/** A line of the declaration. */
export type VatDeclarationLine = {
  line_code: string;
  label: string;
  /** What it is made of: "standard", "zero", "input_recoverable"… */
  source_key: string;
  net: Amount;
  vat: Amount;
};
/** A document in one of the report's registers. */
export type VatReportRow = {
  doc_id: string;
  doc_no: string | null;
  is_return: boolean;
  date: string;
  /** Null is a private person. */
  counterparty: string | null;
  voen: string | null;
  net: Amount;
  vat: Amount;
  /** Of a sale: "eqaime" and others. */
  doc_type?: string | null;
  /** The supplier's e-invoice. */
  eqaime_no?: string | null;
  eqaime_date?: string | null;
  /** Of a purchase: its VAT is taken off. */
  recoverable?: boolean | null;
  /** Of what is free of VAT: "zero", "exempt", "outside"… */
  vat_type?: string | null;
};
/** What the deposit account for VAT held and how it moved. */
export type VatDeposit = Record<'opening' | 'received' | 'paid_suppliers' | 'paid_budget' | 'closing', Amount>;
export type VatReport = {
  locked: boolean;
  declaration: VatDeclarationLine[];
  deposit: VatDeposit;
  warnings?: {
    purchases_without_eqaime: { count: number; vat: Amount };
    customers_without_voen: { count: number; names: string[] };
    lines_without_vat_type: { count: number };
  } | null;
  sales_register?: VatReportRow[];
  purchase_register?: VatReportRow[];
  zero_exempt_register?: VatReportRow[];
};
/** `period`: a month. */
export const vatReportPath = (period: string) => `/tax/vat${query({ period })}`;
export const fetchVatReport = (period: string) => api<VatReport>(vatReportPath(period));

// ---------------------------------------------------------------- the deposit, written by hand

export const DEPOSIT_KINDS = ['opening', 'received', 'paid_suppliers', 'paid_budget'] as const;
export type DepositKind = (typeof DEPOSIT_KINDS)[number];
export type VatDepositEntry = { id: string; kind: DepositKind; amount: Amount; note: string | null };

const ENTRIES = '/tax/vat/deposit-entries';
export const fetchDepositEntries = (period: string, signal?: AbortSignal) =>
  api<VatDepositEntry[]>(ENTRIES + query({ period }), { signal });
/** `amount`: with a point. */
type NewEntry = Omit<VatDepositEntry, 'id' | 'amount'> & { period: string; amount: string };
export const addDepositEntry = createsRecord({
  kind: 'vat_deposit_entry',
  decides: true,
  of: ({ period }: NewEntry) => period,
  list: fetchDepositEntries,
  same: sameFields,
  name: ({ note }) => note ?? '',
  send: (entry, signal) => post<VatDepositEntry>(ENTRIES, entry, { signal }),
});
export const deleteDepositEntry = changesState({
  kind: 'vat_deposit_deletion',
  decides: false,
  of: ({ id, period }: { id: string; period: string }) => ({ id, period }),
  read: async ({ id, period }, signal) =>
    (await fetchDepositEntries(period, signal)).find((entry) => entry.id === id) ?? null,
  reached: (entry) => entry === null,
  send: ({ id }, signal) => del<void>(`${ENTRIES}/${pathId(id)}`, undefined, { signal }),
});

// ---------------------------------------------------------------- lines without a VAT type

export type UntypedVatLine = {
  line_id: string;
  /** "sale", or the kind of a purchase. */
  kind: string;
  doc_id: string;
  doc_no: string | null;
  date: string;
  product: string;
  gross: Amount;
};
export const fetchUntypedLines = (period: string, signal?: AbortSignal) =>
  api<UntypedVatLine[]>(`/tax/vat/untyped-lines${query({ period })}`, { signal });
type LineType = Pick<UntypedVatLine, 'kind' | 'line_id'> & { vat_type: string };
export const setLineVatType = (choice: LineType) => put<void>('/tax/vat/line-type', choice);

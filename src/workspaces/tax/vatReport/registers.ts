import type { VatReport, VatReportRow } from '../vat';

export const REGISTERS = ['sales', 'purchases', 'zero'] as const;
/** `only`: of purchases "yes" or "no", whether their VAT is recoverable; of what is free of VAT its type. */
export type Shown = { register: (typeof REGISTERS)[number]; only: string | null };

const BEHIND: Partial<Record<string, Shown>> = {
  standard: { register: 'sales', only: null },
  payable: { register: 'sales', only: null },
  zero: { register: 'zero', only: 'zero' },
  exempt: { register: 'zero', only: 'exempt' },
  outside: { register: 'zero', only: 'outside' },
  input_recoverable: { register: 'purchases', only: 'yes' },
  input_unrecoverable: { register: 'purchases', only: 'no' },
};
/** The documents that make up a line of the declaration; null where the report doesn't have them. */
export const behind = (source: string): Shown | null => BEHIND[source] ?? null;

/** A purchase of which nobody knows whether its VAT is recoverable is neither "yes" nor "no". */
export function rowsOf(report: VatReport, { register, only }: Shown): VatReportRow[] {
  if (register === 'sales') return report.sales_register ?? [];
  if (register === 'purchases') {
    return (report.purchase_register ?? []).filter((row) => only === null || row.recoverable === (only === 'yes'));
  }
  return (report.zero_exempt_register ?? []).filter((row) => only === null || row.vat_type === only);
}

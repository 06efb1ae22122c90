import { amountOf, isBadMoney, numberOf } from '@/ui/numbers';
import type { CostKind, ExtraCostLine } from '../extraCosts';

/** One extra cost as it is typed. */
export type CostRow = {
  key: number;
  kind: CostKind;
  label: string;
  amount: string;
  vat: string;
  currency: string;
  payeeId: string | null;
  eqaimeNo: string;
};

export const blankCostRow = (key: number, kind: CostKind, payeeId: string | null): CostRow => ({
  key,
  kind,
  label: '',
  amount: '',
  vat: '',
  currency: 'AZN',
  payeeId,
  eqaimeNo: '',
});
export const nextKey = (rows: readonly CostRow[]) => Math.max(0, ...rows.map((row) => row.key)) + 1;

export const isFilled = (row: CostRow) => numberOf(row.amount) > 0 || numberOf(row.vat) > 0;
/** VAT alone needs no payee. */
export const costPayeesOk = (rows: readonly CostRow[]) =>
  rows.every((row) => !(numberOf(row.amount) > 0) || row.payeeId);
/** No typed amount is left out because it can't be read. */
export const costNumbersOk = (rows: readonly CostRow[]) => !rows.some((row) => isBadMoney(row.amount, row.vat));

export const costRowsPayload = (rows: readonly CostRow[], supplier: string): ExtraCostLine[] =>
  rows.filter(isFilled).map((row) => ({
    kind: row.kind,
    label: row.label.trim() || null,
    amount: amountOf(row.amount),
    vat_amount: amountOf(row.vat),
    currency_code: row.currency && row.currency !== 'AZN' ? row.currency : null,
    payee_id: row.payeeId && row.payeeId !== supplier ? row.payeeId : null,
    eqaime_no: row.eqaimeNo.trim() || null,
  }));

import type { Amount } from '@/core/amount';
import { isRefusal } from '@/core/api';
import { shiftIsSent } from '../shiftStore';
import { createSaleReturn, fetchSaleReturns, type SaleReturn } from '../till';
import type { SaleReturnInput } from './rules';

type Lines = readonly { sale_line_id: string; qty: Amount }[];
const listed = (lines: Lines) =>
  lines
    .map(({ sale_line_id, qty }) => `${sale_line_id} ${Number(qty)}`)
    .sort()
    .join();

/**
 * Makes the returns of one sale, of which the server already has `made`. A return carries no id: after a lost answer the
 * next attempt first looks whether the server has it, or the customer would get the money twice.
 */
export function saleReturner(saleId: string, made: readonly SaleReturn[]) {
  const known = new Set(made.map(({ id }) => id));
  let unsure: string | null = null;
  return async (input: SaleReturnInput, approval?: string): Promise<Pick<SaleReturn, 'doc_no' | 'refund_amount'>> => {
    if (!(await shiftIsSent())) throw new Error('no_answer'); // the money would be missing in another shift
    if (unsure !== null) {
      const returns = await fetchSaleReturns(saleId);
      const found = returns.find(({ id, lines }) => !known.has(id) && listed(lines) === unsure);
      if (found) return found;
      unsure = null;
    }
    try {
      return await createSaleReturn(saleId, input, approval);
    } catch (e) {
      if (!isRefusal(e)) unsure = listed(input.lines);
      throw e;
    }
  };
}

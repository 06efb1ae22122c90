import type { Amount } from '@/core/amount';
import { createsRecord } from '@/core/booked';
import { shiftIsSent } from '../shiftStore';
import { createSaleReturn, fetchSaleReturns } from '../till';
import type { SaleReturnInput } from './rules';

const listed = (lines: readonly { sale_line_id: string; qty: Amount }[]) =>
  lines
    .map(({ sale_line_id, qty }) => `${sale_line_id} ${Number(qty)}`)
    .sort()
    .join();

type Return = Omit<SaleReturnInput, 'admin_passcode'> & { sale: string };
type Consent = { passcode: string | null; approval?: string };

const sendReturn = createsRecord({
  kind: 'sale_return',
  of: ({ sale }: Return) => sale,
  list: fetchSaleReturns,
  same: (made, { lines }) => listed(made.lines) === listed(lines),
  send: ({ sale, ...input }, signal, consent?: Consent) =>
    createSaleReturn(sale, { ...input, admin_passcode: consent?.passcode ?? null }, consent?.approval, signal),
});

/** Makes a return of a sale, once: the customer would otherwise get the money twice. */
export async function giveBack(sale: string, { admin_passcode, ...input }: SaleReturnInput, approval?: string) {
  if (!(await shiftIsSent())) throw new Error('no_answer'); // the money would be missing in another shift
  return sendReturn({ sale, ...input }, { passcode: admin_passcode, approval });
}

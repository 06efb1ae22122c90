import type { Amount } from '@/core/amount';
import { createsRecord, sameGoods } from '@/core/booked';
import { shiftIsSent } from '../shiftStore';
import { createSaleReturn, fetchSaleReturns } from '../till';
import type { SaleReturnInput } from './rules';

const goodsOf = (lines: readonly { sale_line_id: string; qty: Amount }[]) =>
  lines.map(({ sale_line_id, qty }) => ({ product_id: sale_line_id, qty }));

type Return = Omit<SaleReturnInput, 'admin_passcode'> & { sale: string };
type Consent = { passcode: string | null; approval?: string };

const sendReturn = createsRecord({
  kind: 'sale_return',
  decides: true,
  of: ({ sale }: Return) => sale,
  list: fetchSaleReturns,
  same: (made, { lines }) => sameGoods(goodsOf(made.lines), goodsOf(lines)),
  send: ({ sale, ...input }, signal, consent?: Consent) =>
    createSaleReturn(sale, { ...input, admin_passcode: consent?.passcode ?? null }, consent?.approval, signal),
});

/** Makes a return of a sale, once: the customer would otherwise get the money twice. */
export async function giveBack(sale: string, { admin_passcode, ...input }: SaleReturnInput, approval?: string) {
  if (!(await shiftIsSent())) throw new Error('no_answer'); // the money would be missing in another shift
  return sendReturn({ sale, ...input }, { passcode: admin_passcode, approval });
}

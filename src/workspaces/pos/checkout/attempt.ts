import { ApiError, isRefusal } from '@/core/api';
import { UnsureError } from '@/core/sendOnce';
import { timeLimit } from '@/core/timeLimit';
import { randomUUID } from '@/platform/device';
import { fetchSaleCredit } from '@/workspaces/credit/calls';
import { useSaleExtras } from '../cart';
import { NeedsConnectionError, type SaleInput, type SaleResult, submitSale } from '../submitSale';
import { fetchReturnableSale, type Sale } from '../till';
import { forgetSale, noteSale } from '../unsureSales';
import { nameOf } from './tender';

/** The sale of an earlier attempt. Who pays at once does not wait for a server that can't say: null then, too. */
async function findSale(id: string, mustKnow: boolean): Promise<Sale | null> {
  try {
    return await timeLimit(mustKnow ? 15_000 : 4000, (signal) => fetchReturnableSale(id, signal));
  } catch (e) {
    if (!mustKnow || (e instanceof ApiError && e.status === 404)) return null;
    throw e instanceof ApiError ? e : new UnsureError('unknown');
  }
}

async function bankOf({ id, tenders }: Sale): Promise<string | null> {
  if (!tenders.some(({ type }) => type === 'partner_credit')) return null;
  return timeLimit(4000, (signal) => fetchSaleCredit(id, signal)).then(
    (credit) => credit.partner_name,
    () => null,
  );
}

/** Sells what is in the cart once, however often it is tried. Gives the earlier sale when that one has gone through. */
export async function sellOnce(input: SaleInput): Promise<SaleResult> {
  const { totals, customerId, couponId, tenders } = input;
  const of = JSON.stringify([
    totals.lines.map((l) => [l.product.id, l.qty, l.lineTotal]),
    customerId,
    couponId,
    tenders,
  ]);
  const { attempt, customer } = useSaleExtras.getState();
  const customerName = nameOf(customer) ?? undefined;
  if (attempt && attempt.of !== of) {
    const earlier = await findSale(attempt.id, input.requireOnline);
    if (earlier) {
      await forgetSale(earlier.id);
      return { saleId: earlier.id, docNo: earlier.doc_no, sent: true, earlier, bank: await bankOf(earlier) };
    }
  }
  // The same id also when it wasn't found: it may still be on its way, and the server takes each id once.
  const id = attempt?.id ?? randomUUID();
  useSaleExtras.setState({ attempt: { id, of } });
  if (input.requireOnline) {
    await noteSale({ id, customer: customerName ?? null, sum: totals.grandTotal, sentAt: Date.now() });
  }
  try {
    const result = await submitSale({ ...input, customerName, saleId: id });
    await forgetSale(id); // what is paid at once now waits in the queue, which tells if it was on credit before
    return result;
  } catch (e) {
    if (isRefusal(e)) useSaleExtras.setState({ attempt: null });
    if (isRefusal(e) || (e instanceof NeedsConnectionError && !attempt)) await forgetSale(id);
    throw e;
  }
}

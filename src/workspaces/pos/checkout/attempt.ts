import { ApiError, isRefusal } from '@/core/api';
import { randomUUID } from '@/platform/device';
import { useCartStore } from '../cart';
import { NeedsConnectionError, type SaleInput, type SaleResult, submitSale } from '../submitSale';
import { fetchReturnableSale, type Sale } from '../till';

/** A sale that was sent without an answer: it may be in the books, and must not get there a second time. */
let open: { id: string; of: string } | null = null;

useCartStore.subscribe(({ lines }) => {
  if (lines.length === 0) open = null;
});

async function findSale(id: string): Promise<Sale | null> {
  try {
    return await fetchReturnableSale(id);
  } catch (e) {
    if (e instanceof ApiError && e.status === 404) return null;
    throw e instanceof ApiError ? e : new NeedsConnectionError();
  }
}

/** Sells what is in the cart once, however often it is tried. Gives the earlier sale when that one has gone through. */
export async function sellOnce(input: SaleInput): Promise<SaleResult & { earlier?: Sale }> {
  const { totals, customerId, couponId, tenders } = input;
  const of = JSON.stringify([
    totals.lines.map((l) => [l.product.id, l.qty, l.lineTotal]),
    customerId,
    couponId,
    tenders,
  ]);
  if (open && open.of !== of) {
    const earlier = await findSale(open.id);
    if (earlier) return { saleId: earlier.id, docNo: earlier.doc_no, sent: true, earlier };
    open = null;
  }
  open ??= { id: randomUUID(), of };
  try {
    return await submitSale({ ...input, saleId: open.id });
  } catch (e) {
    if (isRefusal(e)) open = null;
    throw e;
  }
}

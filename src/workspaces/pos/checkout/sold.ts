import { ApiError } from '@/core/api';
import { unsyncedJobs } from '@/core/outbox';
import type { SalePayload } from '../submitSale';
import { fetchReturnableSale } from '../till';

/** A sale as the page after it tells of it. Its address says the same, so these are texts. */
export type Sold = {
  id: string;
  /** Empty until the server has numbered it. */
  doc: string;
  total: string;
  change: string;
  /** "1": the server has it. */
  sent: string;
};

let newest: Sold | null = null;
/** The till has just sold: its page needs to ask nobody. */
export const noteSold = (sale: Sold): Sold => {
  newest = sale;
  return sale;
};
export const justSold = (id: string) => (newest?.id === id ? newest : null);

/** The sale behind an address that a link has opened: what waits on the phone, or what the server has. */
export async function findSold(id: string): Promise<{ sale: Sold | null }> {
  const job = (await unsyncedJobs('create_sale')).find((one) => one.id === id);
  if (job) {
    const { grand_total, change_given }: SalePayload = JSON.parse(job.payload);
    return { sale: { id, doc: '', total: String(grand_total), change: String(change_given), sent: '0' } };
  }
  try {
    const { doc_no, grand_total, change_given } = await fetchReturnableSale(id);
    const [total, change] = [String(grand_total), String(change_given ?? 0)];
    return { sale: { id, doc: doc_no ?? '', total, change, sent: '1' } };
  } catch (e) {
    if (e instanceof ApiError && e.status === 404) return { sale: null };
    throw e;
  }
}

/*
 * Puts together the customer whose money is taken, with the debt and the sums still pending. The
 * server's summary comes first, and the customer list stands in when no usable answer comes.
 * Either way the payments still waiting in the outbox are added to the pending sum, while the debt
 * stays untouched. The hook shows the kept summary until the fresh one arrives.
 */
import { ApiError } from '@/core/api';
import { unsyncedJobs } from '@/core/outbox';
import { errorText } from '@/ui/errors';
import { numberOf, sumMoney } from '@/ui/numbers';
import { useAnswer } from '@/ui/useAnswer';
import { useFresh } from '@/ui/useFresh';
import { fetchFieldSummary, keptSummary } from '../customerCard';
import { fetchMyCustomers } from '../customers';
import type { FieldPayment } from '../payments';
import { type Payer, payerOf } from './rules';

/** Money of this customer that waits on this phone, or was refused. */
async function waitingHere(customerId: string): Promise<number> {
  // An outbox that can't be read counts as empty, so the payer still loads.
  const jobs = await unsyncedJobs('field_payment').catch(() => []);
  const payments = jobs.filter((job) => job.status === 'pending').map((job) => JSON.parse(job.payload) as FieldPayment);
  return sumMoney(payments.filter((one) => one.customer_id === customerId).map(({ amount }) => amount));
}

const withWaiting = async (payer: Payer, customerId: string): Promise<Payer> => ({
  ...payer,
  pending: sumMoney([payer.pending, await waitingHere(customerId)]),
});

/** Who pays. Without a network, name and balance of the kept list are enough to take money. */
async function loadPayer(id: string): Promise<Payer> {
  try {
    return await withWaiting(payerOf(await fetchFieldSummary(id)), id);
  } catch (e) {
    // An answer such as 403 or 404 is final and goes to the caller. A 401, or a failure that is no
    // ApiError, goes on to the customer list.
    if (e instanceof ApiError && e.status !== 401) throw e;
    const rows = await fetchMyCustomers().catch(() => []);
    const row = rows.find((one) => one.id === id);
    if (!row) throw e;
    // A balance in the customer's favour shows as no debt: -20 becomes 0.
    const debt = Math.max(0, numberOf(row.current_balance));
    return withWaiting({ name: row.name || row.phone || '', debt, pending: 0, documents: [], deposit: 0 }, id);
  }
}

async function keptPayer(id: string): Promise<Payer | null> {
  const summary = await keptSummary(id);
  return summary && withWaiting(payerOf(summary), id);
}

const ownText = (e: unknown) => errorText(e, { none: (failure) => (failure as Error).message });

/** What the phone knows of the customer at once, then what the server says. */
export function usePayer(id: string | null) {
  const fresh = useFresh(id ? () => loadPayer(id) : null, { question: id ?? '', focus: false, errorText: ownText });
  const kept = useAnswer(async () => (id ? keptPayer(id) : null), id, { wait: 0 });
  // An error is shown only while there is no payer at all; a failed refresh leaves the kept one
  // standing.
  return { payer: fresh.data ?? kept.data, error: fresh.data || kept.data ? null : fresh.error, reload: fresh.reload };
}

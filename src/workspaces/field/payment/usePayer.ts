import { isRefusal, keptAnswer, MAX_PAGE, NoAnswerError, type PageResult } from '@/core/api';
import { pendingOfAll } from '@/core/outbox';
import { ownText } from '@/ui/errors';
import { numberOf, sumMoney } from '@/ui/numbers';
import { useAnswer } from '@/ui/useAnswer';
import { useFresh } from '@/ui/useFresh';
import type { CustomerRow } from '@/workspaces/customers/records';
import { fetchFieldSummary, keptSummary } from '@/workspaces/customers/summary';
import type { FieldPayment } from '../payments';
import { type Payer, payerOf } from './rules';

/** Money of this customer that waits on this phone, whoever has taken it. */
async function waitingHere(customerId: string): Promise<number> {
  const jobs = await pendingOfAll('field_payment').catch(() => []);
  const payments = jobs.map((job) => JSON.parse(job.payload) as FieldPayment);
  return sumMoney(payments.filter((one) => one.customer_id === customerId).map(({ amount }) => amount));
}

const withWaiting = async (payer: Payer, customerId: string): Promise<Payer> => ({
  ...payer,
  pending: sumMoney([payer.pending, await waitingHere(customerId)]),
});

const QUICK = 10_000;
/** The money is on the table: a dead line must not keep the form away. */
const inTime = <T>(answer: Promise<T>) =>
  Promise.race([
    answer,
    new Promise<never>((_, reject) => setTimeout(() => reject(new NoAnswerError('the time is up')), QUICK)),
  ]);

type Found = { payer: Payer } | { refused: string };

/** Who pays. Without a network, name and balance of the kept list are enough to take money; a refusal is one. */
async function loadPayer(id: string): Promise<Found> {
  try {
    return { payer: await withWaiting(payerOf(await inTime(fetchFieldSummary(id))), id) };
  } catch (e) {
    if (isRefusal(e)) return { refused: ownText(e) };
    const summary = await keptSummary(id);
    if (summary) return { payer: await withWaiting(payerOf(summary), id) };
    const list = await keptAnswer<PageResult<CustomerRow>>(`/customers?with_balance=1&limit=${MAX_PAGE}&offset=0`);
    const row = list?.items.find((one) => one.id === id);
    if (!row) throw e;
    const debt = Math.max(0, numberOf(row.current_balance));
    const payer = { name: row.name || row.phone || '', debt, pending: 0, documents: [], deposit: null };
    return { payer: await withWaiting(payer, id) };
  }
}

async function keptPayer(id: string): Promise<Payer | null> {
  const summary = await keptSummary(id);
  return summary && withWaiting(payerOf(summary), id);
}

/** What the phone knows of the customer at once, then what the server says. */
export function usePayer(id: string | null) {
  const fresh = useFresh(id ? () => loadPayer(id) : null, { question: id ?? '', focus: false, errorText: ownText });
  const kept = useAnswer(async () => (id ? keptPayer(id) : null), id, { wait: 0 });
  if (fresh.data && 'refused' in fresh.data) return { payer: null, error: fresh.data.refused, reload: fresh.reload };
  const payer = fresh.data?.payer ?? kept.data;
  return { payer, error: payer ? null : fresh.error, reload: fresh.reload };
}

import type { Amount } from '@/core/amount';
import { post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { type BilledRow, fetchContract } from './contracts';

export type Skipped = {
  contract_id: string;
  doc_no: string;
  error: { code?: string | null; message?: string | null };
};
export type BillingRun = {
  invoices: {
    contract_id: string;
    doc_no: string;
    so_doc_no?: string | null;
    rows?: BilledRow[];
    total: Amount;
  }[];
  skipped: Skipped[];
};

const PATH = '/subs/billing/run';

/** What a run would make. */
export const previewBilling = (as_of: string, signal?: AbortSignal) =>
  post<BillingRun>(PATH, { as_of, dry_run: true }, { signal });

const run = changesState({
  kind: 'subs_billing',
  decides: true,
  of: ({ as_of }: { as_of: string }) => ({ id: 'all', as_of }), // one run at a time, for whatever day
  read: async ({ as_of }, signal) => ({ ...(await previewBilling(as_of, signal)), isFound: true }),
  reached: (there) => there?.invoices.length === 0,
  send: ({ as_of }, signal) => post<BillingRun>(PATH, { as_of, dry_run: false }, { signal }),
  limit: 10 * 60_000,
  goesOn: () => true,
});
/** Bills all that is due by a day. `isFound`: the answer was lost, and nothing is left to be billed. */
export const runBilling = async (as_of: string) => (await run({ as_of })) as BillingRun & { isFound?: boolean };

const billOne = createsRecord({
  kind: 'subs_invoice',
  decides: true,
  of: ({ contract_id }: { contract_id: string }) => contract_id,
  list: async (id, signal) => (await fetchContract(id, signal)).invoices,
  same: () => true, // a period has one invoice, whoever makes it
  send: (body, signal) => post<BillingRun>(PATH, body, { signal }),
});
/** Bills what is due of one contract. Tells how many invoices were made, or why there is none. */
export async function billContract(contract_id: string): Promise<{ made: number; skipped?: Skipped }> {
  const answer = await billOne({ contract_id });
  return 'invoices' in answer ? { made: answer.invoices.length, skipped: answer.skipped[0] } : { made: 1 };
}

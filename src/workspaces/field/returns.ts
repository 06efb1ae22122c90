import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesTotals } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { numberOf } from '@/ui/numbers';
import { cardApi } from '@/workspaces/customers/summary';
import type { ReturnableLine, ReturnBatchGroup } from './return/rules';

export type ReturnableSale = {
  doc_no?: string | null;
  date: string;
  lines: {
    sale_line_id: string;
    product_id: string;
    product_name?: string | null;
    sold_qty: Amount;
    returnable_qty: Amount;
    unit_net: Amount;
  }[];
};
export type SoldReturn = {
  customer: string;
  sale: string;
  lines: { sale_line_id: string; qty: string; condition: 'sellable' | 'damaged' }[];
  reason: string | null;
};

const paths = (customer: string, sale: string, end = '') =>
  [
    `/customer-card/${pathId(customer)}/sales/${pathId(sale)}${end}`,
    `/field/customers/${pathId(customer)}/sales/${pathId(sale)}${end}`,
  ] as const;

export const fetchReturnableSale = (customer: string, sale: string, signal?: AbortSignal) =>
  cardApi<ReturnableSale>(...paths(customer, sale), { signal });

/** Gives back the refund; after a lost answer, what can still be returned of the sale tells whether it is booked. */
export const returnSoldGoods = changesTotals({
  kind: 'field_sale_return',
  decides: true, // the goods may have come back to a colleague
  of: ({ customer, sale }: SoldReturn) => ({ id: sale, customer }),
  read: ({ id, customer }, signal) => fetchReturnableSale(customer, id, signal),
  totals: ({ lines }) => Object.fromEntries(lines.map((line) => [line.sale_line_id, numberOf(line.returnable_qty)])),
  change: ({ lines }) => Object.fromEntries(lines.map((line) => [line.sale_line_id, -Number(line.qty)])),
  send: ({ customer, sale, lines, reason }, signal) =>
    cardApi<{ refund_amount: Amount }>(...paths(customer, sale, '/return'), {
      method: 'POST',
      body: JSON.stringify({ lines, reason }),
      signal,
    }),
});

// ---------------------------------------------------------------- by product, over all sales of a customer

export type ReturnBatchInput = {
  customer_id: string;
  refund_method: string;
  reason: string | null;
  doc_date: string;
  /** "keep": a gift whose paid goods come back stays with the customer. */
  gift_decision: 'ask' | 'keep';
  gift_note: string | null;
  groups: ReturnBatchGroup[];
};
/** One document that the return has made. */
export type ReturnBatchRow = {
  id: string;
  doc_no?: string | null;
  refund_amount: Amount;
  /** What of it has lowered the customer's debt. */
  debt_part?: Amount | null;
  refund_method: string;
};

export const lookupReturnable = (customerId: string, q = '', signal?: AbortSignal) =>
  api<ReturnableLine[]>(`/sales/returns/lookup${query({ customer_id: customerId, q: q.trim() })}`, { signal });

type Consent = { passcode: string | null; approval?: string };

/** What can still be returned tells after a lost answer whether it is booked; the passcode is never kept. */
export const postReturnBatch = changesTotals({
  kind: 'return_batch',
  decides: true,
  of: (input: ReturnBatchInput) => input.customer_id,
  read: (customer, signal) => lookupReturnable(customer, '', signal),
  totals: (lines) => Object.fromEntries(lines.map((line) => [line.sale_line_id, numberOf(line.remaining)])),
  change: ({ groups }) =>
    Object.fromEntries(groups.flatMap(({ lines }) => lines.map((line) => [line.sale_line_id, -Number(line.qty)]))),
  send: (input, signal, consent?: Consent) =>
    post<ReturnBatchRow[]>(
      '/sales/returns/batch',
      { ...input, admin_passcode: consent?.passcode ?? null },
      { signal, headers: consent?.approval ? { 'X-Manager-Approval': consent.approval } : undefined },
    ),
});

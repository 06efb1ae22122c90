/*
 * Reads and changes what a customer owes and has paid ahead: unpaid invoices, opening debts,
 * advances and the opening advances kept as documents. Plain reads go straight through `api`,
 * while most writes are specs of small functions handed to the helpers of `@/core/booked`. A spec
 * names the record it concerns, reads the server's present state, says what the change amounts to
 * or when it counts as reached, and sends the request. The specs reuse the fetchers declared here,
 * so a field renamed in a fetched type also touches the totals and checks built on it.
 */
import type { Amount } from '@/core/amount';
import { api, del, type PageResult, post, put } from '@/core/api';
import { changesState, changesTotals, createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { joined } from '@/ui/format';
import { numberOf, roundMoney, sumMoney } from '@/ui/numbers';

// ---------------------------------------------------------------- unpaid invoices and opening debts

export type UnpaidInvoice = {
  id: string;
  doc_no: string | null;
  amount: Amount;
  paid_amount: Amount;
  due_date: string | null;
};
/**
 * Asks for a single page of up to 200 outstanding receivables and gives back its items without the
 * page around them.
 */
export const fetchOpenReceivables = async (customerId: string, signal?: AbortSignal) =>
  (
    await api<PageResult<UnpaidInvoice>>(
      `/receivables${query({ status: 'outstanding', customer_id: customerId, limit: 200 })}`,
      { signal },
    )
  ).items;
/**
 * What is still to be paid: an amount of 120 with 50 paid leaves 70. The opening debts and the
 * allocations both count a debt this way.
 */
export const outstandingOf = (debt: UnpaidInvoice) => numberOf(debt.amount) - numberOf(debt.paid_amount);

/** How many days past due an opening debt is. */
export const OPENING_BUCKETS = ['d0_30', 'd31_60', 'd61_90', 'd90'] as const;
/**
 * Taken from the list, so a bucket added there is at once required in `OpeningBucketsInput` and
 * counted in `change`.
 */
export type OpeningBucket = (typeof OPENING_BUCKETS)[number];

export type OpeningDebtInput = {
  customer_id: string;
  amount: string;
  invoice_date: string | null;
  due_date: string | null;
};
/**
 * Every bucket must be present, though it may be null. This shape has no `amount`, and that is how
 * `createOpeningDebt` tells it from `OpeningDebtInput`; giving it such a field would break the
 * choice.
 */
export type OpeningBucketsInput = { customer_id: string; as_of: string | null } & Record<OpeningBucket, string | null>;

/** A debt from before the company used the system: one amount, or several by their age. */
export const createOpeningDebt = changesTotals({
  kind: 'opening_debt',
  of: (input: OpeningDebtInput | OpeningBucketsInput) => input.customer_id,
  read: fetchOpenReceivables,
  // The key `debt` must be the one `change` uses, as the two describe the same total.
  totals: (debts) => ({ debt: sumMoney(debts.map(outstandingOf)) }),
  // A single debt adds its own amount; the other shape adds its four buckets, so 10, 20, 0 and 5
  // raise the debt by 35.
  change: (input) => ({
    debt: sumMoney('amount' in input ? [input.amount] : OPENING_BUCKETS.map((age) => input[age])),
  }),
  shared: true,
  // Makes the same test as `change`, so the endpoint fits the total that was worked out. Only the
  // single debt gets the fixed note; the buckets go as they came.
  send: (input, signal) =>
    'amount' in input
      ? post<void>('/receivables', { ...input, notes: 'Opening balance' }, { signal })
      : post<void>('/receivables/opening-buckets', input, { signal }),
});

// ---------------------------------------------------------------- advances and what they pay

export const ADVANCE_METHODS = ['cash', 'card', 'm10', 'birbank', 'transfer'] as const;
export const ADVANCE_ACCOUNTS = ['cash', 'bank'] as const;
export type AdvanceInput = {
  customer_id: string;
  amount: number;
  method: (typeof ADVANCE_METHODS)[number];
  account: (typeof ADVANCE_ACCOUNTS)[number];
  note: string | null;
  doc_date: string;
};

export type UnallocatedPayment = {
  id: string;
  doc_no: string | null;
  created_at: string;
  amount: Amount;
  available_balance: Amount;
};
const receipt = (id: string) => `/customer-payments/${pathId(id)}`;
const paymentsOf = (customerId: string) => `/customers/${pathId(customerId)}/payments`;
/**
 * The flag limits the answer to payments that still have something to allocate; `takeAdvance`
 * reads the same path without it.
 */
export const fetchUnallocatedPayments = (customerId: string, signal?: AbortSignal) =>
  api<UnallocatedPayment[]>(`${paymentsOf(customerId)}?only_unallocated=true`, { signal });

export const takeAdvance = createsRecord({
  kind: 'customer_advance',
  of: (input: AdvanceInput) => input.customer_id,
  // Leaves out `only_unallocated`, so that payments already used up are not filtered away from the
  // list.
  list: (customer, signal) => api<UnallocatedPayment[]>(paymentsOf(customer), { signal }),
  same: () => false, // a colleague may have taken as much, and then this money is in no books: the user is asked
  send: (input, signal) => post<void>('/customer-payments', input, { signal }),
});

export type ReceiptAllocation = { receivable_id: string; amount: number };
type Allocation = { customer: string; payment: string; allocations: ReceiptAllocation[] };
/** Puts a payment on debts: as much less is left of it, and of each debt. */
export const allocatePayment = changesTotals({
  kind: 'advance_allocation',
  decides: true,
  // The record is the payment, but the customer goes along with it because `read` can fetch its
  // two lists only by customer.
  of: ({ customer, payment }: Allocation) => ({ id: payment, customer }),
  // The two lists are fetched side by side. If either call fails the whole read fails, so totals
  // are never made from one of them alone.
  read: ({ customer }, signal) =>
    Promise.all([fetchUnallocatedPayments(customer, signal), fetchOpenReceivables(customer, signal)]),
  // Puts payments and debts into one flat map from id to what is left. `change` uses the same ids
  // as keys, which is what lets the two be compared.
  totals: ([payments, debts]) =>
    Object.fromEntries([
      ...payments.map((one) => [one.id, numberOf(one.available_balance)]),
      ...debts.map((debt) => [debt.id, outstandingOf(debt)]),
    ]),
  // Allocating 30 and 20 gives -50 for the payment, -30 for the first debt and -20 for the second.
  // Each debt should appear once in `allocations`, because `Object.fromEntries` keeps just the
  // last entry of a repeated key.
  change: ({ payment, allocations }) => ({
    [payment]: -sumMoney(allocations.map((one) => one.amount)),
    ...Object.fromEntries(allocations.map(({ receivable_id, amount }) => [receivable_id, -amount])),
  }),
  send: ({ payment, allocations }, signal) => post<void>(`${receipt(payment)}/allocate`, { allocations }, { signal }),
});

// ---------------------------------------------------------------- advances from before the company used the system

export type OpeningAdvanceInput = {
  customer_ref: string;
  /**
   * Text here, where `AdvanceInput` has a number; it is converted and rounded before it is
   * compared with a saved document.
   */
  amount: string;
  date: string;
  note: string | null;
  reference: string | null;
  external_ref: string | null;
};
export type OpeningAdvance = {
  id: string;
  doc_no: string | null;
  status: 'draft' | 'posted' | 'reversed';
  customer_id: string;
  customer_name: string | null;
  customer_no: string | null;
  date: string;
  amount: Amount;
  note: string | null;
  reference: string | null;
  external_ref: string | null;
  /** The part that has been used. */
  applied: Amount;
  /** `shelf` is the value of the goods on deposit, `net` the balance with it. */
  customer_now: { balance: Amount; shelf: Amount; net: Amount } | null;
  created_at: string;
  created_by_name: string | null;
  posted_at: string | null;
  posted_by_name: string | null;
  payment_doc_no: string | null;
  reversed_at: string | null;
  reversed_by_name: string | null;
  reversal_reason: string | null;
  journals: { doc_no: string | null; date: string }[];
};
export type OpeningAdvanceFilters = {
  q?: string;
  status?: string;
  date_from?: string;
  date_to?: string;
  customer_id?: string;
};
type Told = { code: string; message: string };
export type OpeningAdvancePreview = {
  ok: boolean;
  errors: Told[];
  warnings: Told[];
  items: {
    balance_before: Amount;
    balance_after: Amount;
    shelf_value: Amount;
    net_before: Amount;
    net_after: Amount;
  }[];
};

const OPENING = '/customers/opening-advances';
const opening = (id: string) => `${OPENING}/${pathId(id)}`;

export const listOpeningAdvances = (f: OpeningAdvanceFilters, offset: number, limit = 50, signal?: AbortSignal) =>
  api<PageResult<OpeningAdvance> & { amount: Amount }>(
    OPENING +
      query({
        limit,
        offset,
        q: f.q,
        status: f.status,
        date_from: f.date_from,
        date_to: f.date_to,
        customer_id: f.customer_id,
      }),
    { signal },
  );
export const fetchOpeningAdvance = (id: string, signal?: AbortSignal) => api<OpeningAdvance>(opening(id), { signal });
/** Tells what a posting would do, and saves nothing. */
export const previewOpeningAdvance = (input: OpeningAdvanceInput) =>
  post<OpeningAdvancePreview>(`${OPENING}?dry_run=true&post=true`, input);

type Saved = { id: string; status?: OpeningAdvance['status'] };
/**
 * Not exported: other modules create an opening advance through `saveOpeningAdvance`, which also
 * handles the update.
 */
const createOpeningAdvance = createsRecord({
  kind: 'opening_advance',
  forOne: true,
  decides: true,
  of: (input: OpeningAdvanceInput) => input.customer_ref,
  // The input's `customer_ref` serves as the `customer_id` filter here, and one page of 50 is
  // read.
  list: async (customer, signal) => (await listOpeningAdvances({ customer_id: customer }, 0, 50, signal)).items,
  name: ({ doc_no, customer_name }) => joined(doc_no, customer_name),
  // All four fields must agree. The amounts are compared as numbers, so "100" matches "100.00". An
  // empty note or reference on the document counts as null, so the input must hold null, not an
  // empty string, for a blank field to match.
  same: (doc, { date, amount, note, reference }) =>
    doc.date === date &&
    numberOf(doc.amount) === roundMoney(numberOf(amount)) &&
    (doc.note || null) === note &&
    (doc.reference || null) === reference,
  // Comparing with true turns a left-out `andPost` into `post=false` instead of writing
  // "undefined" into the URL. An empty `saved` list becomes null.
  send: async (input, signal, andPost?: boolean): Promise<Saved | null> => {
    const { saved } = await post<{ saved: Saved[] }>(`${OPENING}?post=${andPost === true}`, input, { signal });
    return saved[0] ?? null;
  },
});
/**
 * `andPost` is used on the create path; the `put` of an existing document sends the input alone.
 */
type Sent = { input: OpeningAdvanceInput; andPost: boolean };
/** Null: a document with the same `external_ref` was posted before. One found after a lost answer may still be a draft. */
export const saveOpeningAdvance = savesRecord(
  ({ input, andPost }: Sent): Promise<Saved | null> => createOpeningAdvance(input, andPost),
  (id, { input }) => put<OpeningAdvance>(opening(id), input),
  (found) => (found as OpeningAdvance).status === 'draft',
);
export const postOpeningAdvance = changesState({
  kind: 'opening_advance_post',
  decides: true,
  of: (id: string) => id,
  read: fetchOpeningAdvance,
  // A document that could not be found is not a posted one, hence the optional chaining.
  reached: (doc) => doc?.status === 'posted',
  // The `undefined` holds the place of the body, so that the signal lands in the options.
  send: (id, signal) => post<unknown>(`${opening(id)}/post`, undefined, { signal }),
});
export const reverseOpeningAdvance = changesState({
  kind: 'opening_advance_reverse',
  decides: true,
  of: (input: { id: string; reason: string }) => input.id,
  read: fetchOpeningAdvance,
  // The reason must match too: a document reversed with another reason does not count as this
  // reversal.
  reached: (doc, { reason }) => doc?.status === 'reversed' && doc.reversal_reason === reason,
  send: ({ id, reason }, signal) => post<unknown>(`${opening(id)}/reverse`, { reason }, { signal }),
});
export const deleteOpeningAdvance = changesState({
  kind: 'opening_advance_delete',
  decides: false,
  of: (id: string) => id,
  read: fetchOpeningAdvance,
  // Here absence is the goal: as long as the read gives a document, whatever its status, the
  // deletion has not been reached.
  reached: (doc) => doc === null,
  send: (id, signal) => del<void>(opening(id), undefined, { signal }),
});

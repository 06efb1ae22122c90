import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { Tone } from '@/ui/theme';
import type { PayMethod } from '@/workspaces/customers/receivables';

/** Money taken at a customer's. `client_ref` is also the id of the job that waits on the phone: the server takes it once. */
export type FieldPayment = {
  customer_id: string;
  amount: string;
  method: PayMethod;
  note: string | null;
  /** Base64. Either this or the reason why it is missing. */
  signature_png: string | null;
  signer_name: string | null;
  unsigned_reason: string | null;
  client_ref: string;
  taken_at: string;
  cash_location_id?: string;
};

export type PaymentEdit = Pick<
  FieldPayment,
  'amount' | 'method' | 'note' | 'signature_png' | 'signer_name' | 'unsigned_reason'
> & { reason: string };
export type PaymentChange = ({ kind: 'edit' } & PaymentEdit) | { kind: 'cancel'; reason: string };

export type FieldPaySettings = {
  approval: boolean;
  /** A payment above this waits for approval. */
  approval_min: Amount;
  signature_required: boolean;
  /** Whether the rule counts for this agent. */
  applies_to_me: boolean;
};
/** What counts while the company's rules are not known. */
export const NO_RULES: FieldPaySettings = {
  approval: false,
  approval_min: '0',
  signature_required: false,
  applies_to_me: false,
};

type Figures = { amount?: Amount | null; method?: string | null };
/** A payment, a request for one, or a wish to change one. */
export type PaymentRow = {
  kind?: 'request' | 'payment' | 'change';
  id: string;
  doc_no?: string | null;
  /** The booked payment that a request or a change belongs to. */
  payment_no?: string | null;
  customer_id: string;
  customer_name?: string | null;
  collector_name?: string | null;
  /** Of a change: what is wished for. */
  amount: Amount;
  method: string;
  /** Of a change: what is booked now. */
  old_amount?: Amount | null;
  old_method?: string | null;
  change_kind?: 'edit' | 'cancel' | null;
  note?: string | null;
  status: string;
  taken_at: string;
  signed?: boolean;
  signer_name?: string | null;
  unsigned_reason?: string | null;
  debt_after?: Amount | null;
  can_edit?: boolean;
  can_request?: boolean;
  edited?: boolean;
  day_closed?: boolean;
  reject_reason?: string | null;
  pending_change?: {
    id: string;
    kind: 'edit' | 'cancel';
    status: string;
    amount?: Amount | null;
    reason?: string | null;
    reject_reason?: string | null;
  } | null;
  /** The oldest first. */
  history: {
    at: string;
    by_name?: string | null;
    action: string;
    old?: Figures | null;
    new?: Figures | null;
    reason?: string | null;
  }[];
};

export type PayDestinations = {
  options: { id: string; name: string; own_kassa: boolean }[];
  default_id: string | null;
};
export type KassaBank = { id: string; name: string };

const REQUESTS = '/field-payments';
const request = (id: string) => `${REQUESTS}/${pathId(id)}`;
const payment = (id: string) => `/customer-payments/${pathId(id)}`;
const change = (id: string) => `/payment-changes/${pathId(id)}`;

export const fetchKassaBanks = async () => (await api<{ banks?: KassaBank[] }>('/field/kassa')).banks ?? [];
export const fetchPaySettings = () => api<FieldPaySettings>(`${REQUESTS}/settings`);
export const takePayment = (body: FieldPayment, signal?: AbortSignal) => post<PaymentRow>(REQUESTS, body, { signal });

export const fetchMyPayments = (days = 14, signal?: AbortSignal) =>
  api<PaymentRow[]>(`/me/payments${query({ days })}`, { signal });
export const fetchPendingPayments = () => api<PaymentRow[]>(`${REQUESTS}?status=pending`);
export const fetchPaymentRequest = (id: string, signal?: AbortSignal) => api<PaymentRow>(request(id), { signal });

/** One payment by its kind; one of an unknown kind is a booked one. */
export function fetchPayment(kind: string | null | undefined, id: string, signal?: AbortSignal) {
  if (kind === 'request') return fetchPaymentRequest(id, signal);
  return api<PaymentRow>(kind === 'change' ? change(id) : `${payment(id)}/row`, { signal });
}

export const fetchPayDestinations = (id: string) => api<PayDestinations>(`${request(id)}/destinations`);

// ---------------------------------------------------------------- decisions and changes

type Decision = { id: string; status: 'approved' | 'rejected'; reason?: string; destination?: string | null };
const ACTIONS = { approved: 'approve', rejected: 'reject' } as const;
/** One that was taken back meanwhile has not been approved. */
const isApproved = ({ status }: PaymentRow) => !['pending', 'rejected', 'cancelled', 'withdrawn'].includes(status);
const isDecided = (row: PaymentRow | null, { status, reason }: Decision) =>
  row !== null && (status === 'approved' ? isApproved(row) : row.status === status && row.reject_reason === reason);

const decidePayment = changesState({
  kind: 'field_payment_decision',
  decides: true, // a colleague may have booked it to another account
  of: (decision: Decision) => decision.id,
  read: fetchPaymentRequest,
  reached: (row, decision) => isDecided(row, decision),
  send: ({ id, status, reason, destination }, signal) => {
    const body = status === 'rejected' ? { reason } : destination ? { cash_location_id: destination } : undefined;
    return post<PaymentRow>(`${request(id)}/${ACTIONS[status]}`, body, { signal });
  },
});
/** Without a destination the server chooses where the money is booked. */
export const approvePayment = (id: string, destination: string | null = null) =>
  decidePayment({ id, status: 'approved', destination });
export const rejectPayment = (id: string, reason: string) => decidePayment({ id, status: 'rejected', reason });

const decideChange = changesState({
  kind: 'payment_change_decision',
  decides: true,
  of: (decision: Decision) => decision.id,
  read: (id, signal) => fetchPayment('change', id, signal),
  reached: (row, decision) => isDecided(row, decision),
  send: ({ id, status, reason }, signal) =>
    post<PaymentRow>(`${change(id)}/${ACTIONS[status]}`, status === 'rejected' ? { reason } : undefined, { signal }),
});
export const approvePaymentChange = (id: string) => decideChange({ id, status: 'approved' });
export const rejectPaymentChange = (id: string, reason: string) => decideChange({ id, status: 'rejected', reason });

export const withdrawPaymentChange = changesState({
  kind: 'payment_change_withdrawal',
  decides: false,
  of: (id: string) => id,
  read: (id, signal) => fetchPayment('change', id, signal),
  reached: (row) => row !== null && row.status !== 'pending' && !isApproved(row),
  send: (id, signal) => post<PaymentRow>(`${change(id)}/withdraw`, undefined, { signal }),
});

type RowOf = Pick<PaymentRow, 'id' | 'kind'>;
const readRow = ({ id, kind }: RowOf, signal: AbortSignal) => fetchPayment(kind, id, signal);
/** The kind of the row decides where it is changed. */
const rowPath = ({ id, kind }: RowOf, ofRequest: string, ofPayment: string) =>
  kind === 'request' ? request(id) + ofRequest : payment(id) + ofPayment;
const rowOf = ({ row: { id, kind } }: { row: RowOf }) => ({ id, kind });

/** Sent again it says the same, so a lost answer does no harm. */
export const editPayment = (row: RowOf, edit: PaymentEdit, signal?: AbortSignal) =>
  row.kind === 'request'
    ? put<PaymentRow>(request(row.id), edit, { signal })
    : post<PaymentRow>(`${payment(row.id)}/edit-own`, edit, { signal });

export const cancelPayment = changesState({
  kind: 'field_payment_cancel',
  decides: false,
  of: (input: { row: RowOf; reason: string }) => rowOf(input),
  read: readRow,
  reached: (row) => row?.status === 'cancelled',
  send: ({ row, reason }, signal) => post<PaymentRow>(rowPath(row, '/cancel', '/cancel-own'), { reason }, { signal }),
});

export const requestPaymentChange = changesState({
  kind: 'payment_change_request',
  decides: false, // of its own content
  of: (input: { id: string; change: PaymentChange }) => input.id,
  read: (id, signal) => fetchPayment('payment', id, signal),
  reached: (row, { change, change: { kind, reason } }) =>
    row?.pending_change?.status === 'pending' &&
    row.pending_change.kind === kind &&
    (change.kind === 'cancel' || Number(row.pending_change.amount) === Number(change.amount)) &&
    row.pending_change.reason === reason,
  send: ({ id, change }, signal) => post<PaymentRow>(`${payment(id)}/change-request`, change, { signal }),
});

// ---------------------------------------------------------------- how payments are shown

export const receiptPath = (row: RowOf) => rowPath(row, '/receipt.pdf', '/receipt.pdf');
export const signaturePath = ({ id, kind }: RowOf) =>
  `${kind === 'change' ? change(id) : kind === 'request' ? request(id) : payment(id)}/signature.png`;
export const receiptName = ({ doc_no }: Pick<PaymentRow, 'doc_no'>) => `${doc_no || 'qebz'}.pdf`;

export const payTone = (status: string): Tone =>
  status === 'pending' ? 'orange' : status === 'rejected' || status === 'cancelled' ? 'red' : 'green';

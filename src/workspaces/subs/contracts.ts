import type { Amount } from '@/core/amount';
import { api, patch, post, put } from '@/core/api';
import { changesState, changesTotals, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { filledOf, sameFields, sameRows } from '@/core/sameFields';
import { joined } from '@/ui/format';
import type { DealLine } from '@/workspaces/crm/records';

// What customers pay for period after period. The server works out every figure and decides every step.

export const SUBS_STATUSES = ['draft', 'trial', 'active', 'suspended', 'cancelled', 'ended'] as const;
export type SubsStatus = (typeof SUBS_STATUSES)[number];

/** As a list shows it. */
export type ListedContract = {
  id: string;
  doc_no: string;
  customer_name?: string | null;
  customer_phone?: string | null;
  owner_name?: string | null;
  status: SubsStatus;
  start_date: string;
  /** Null: it has no end. */
  end_date?: string | null;
  auto_renew: boolean;
  /** What it brings in a month. */
  mrr: Amount;
  renewal_in_days?: number | null;
  overdue_amount: Amount;
  overdue_days: number;
};
/** A line as it is edited; its numbers are texts as typed. */
export type SubsLine = DealLine & {
  /** Only of one that the server has. */
  id?: string;
  /** Only of one that was added here. */
  key?: string;
  start_date?: string | null;
  /** Otherwise it stays on the contract and isn't billed. */
  active: boolean;
  next_bill_date?: string | null;
  /** Once it is billed, it keeps its cycle and can't be removed. */
  billed_until?: string | null;
};
type Figures = 'qty' | 'unit_price' | 'discount_pct';
export type ContractLine = Omit<SubsLine, Figures | 'id'> &
  Record<Figures, Amount> & { id: string; amount?: Amount | null; monthly?: Amount | null };
export type SubsInvoice = {
  id: string;
  /** The order that carries it. */
  sales_order_id?: string | null;
  doc_no?: string | null;
  bill_date: string;
  period_from: string;
  period_to: string;
  lines: BilledRow[];
  paid: Amount;
  due_date?: string | null;
  /** The part for days still to come. */
  deferred: Amount;
  status: string;
  overdue: boolean;
  total: Amount;
  vat: Amount;
};
/** What a line adds to an invoice. */
export type BilledRow = { name: string; from: string; to: string; total: Amount };
export type SubsEvent = {
  id: string;
  kind: string;
  message?: string | null;
  meta?: { from?: string; to?: string; auto?: boolean; total?: Amount; end_date?: string } | null;
  at: string;
  actor_name?: string | null;
};
export type SubsContract = ListedContract & {
  customer_id: string;
  term_months?: number | null;
  trial_until?: string | null;
  /** Billed at the start of a period, not after it. */
  bill_in_advance: boolean;
  /** Null: as the settings say. */
  due_days?: number | null;
  /** On top of that of each line. */
  discount_pct: Amount;
  note?: string | null;
  /** What would be billed now. */
  due_now?: { total: Amount } | null;
  deferred_left: Amount;
  cancel_effective?: string | null;
  cancel_reason?: string | null;
  deal_id?: string | null;
  lines: ContractLine[];
  invoices: SubsInvoice[];
  events: SubsEvent[];
};

const PATH = '/subs/contracts';
const at = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;

export const LIST_STATUSES = ['live', 'all', ...SUBS_STATUSES] as const;
export type ContractFilter = {
  q?: string;
  status?: (typeof LIST_STATUSES)[number];
  customer_id?: string;
  /** In days. */
  renew_within?: string | null;
  overdue_only?: boolean;
};
export type ContractList = {
  items: ListedContract[];
  total: number;
  sum: { mrr: Amount; overdue: Amount };
};
export const qs = ({ q, ...filter }: ContractFilter) =>
  Object.entries({ q: q?.trim(), ...filter })
    .flatMap(([name, value]) => (value ? `${name}=${encodeURIComponent(value)}` : []))
    .join('&');
/** All that match. */
export const fetchContracts = (filter: ContractFilter, signal?: AbortSignal) =>
  api<ContractList>(`${PATH}?${qs(filter)}`, { signal });
export const fetchContract = (id: string, signal?: AbortSignal) => api<SubsContract>(at(id), { signal });

// ---------------------------------------------------------------- what is changed

/** Without what only the server knows. */
const sentLines = (lines: readonly SubsLine[]) => lines.map(({ next_bill_date: _, billed_until: __, ...line }) => line);

export type ContractFields = {
  start_date?: string;
  end_date?: string | null;
  auto_renew: boolean;
  bill_in_advance: boolean;
  term_months: number | null;
  due_days: number | null;
  discount_pct: string;
  note: string | null;
};
export type NewContract = ContractFields & { customer_id: string; start_date: string; lines: SubsLine[] };
export const createContract = createsRecord({
  kind: 'subs_contract',
  forOne: true,
  of: ({ customer_id }: NewContract) => customer_id,
  list: async (customer_id, signal) => (await fetchContracts({ customer_id, status: 'all' }, signal)).items,
  same: async ({ id }, { lines, end_date: _, ...head }, signal) => {
    const there = await fetchContract(id, signal); // its end may follow from its term
    return sameFields(there, filledOf(head)) && sameRows(there.lines, sentLines(lines));
  },
  name: ({ doc_no, customer_name }) => joined(doc_no, customer_name),
  send: ({ lines, ...head }, signal) => post<{ id: string }>(PATH, { ...head, lines: sentLines(lines) }, { signal }),
});

const change = changesState({
  kind: 'subs_terms',
  decides: false,
  of: ({ id }: { id: string; body: ContractFields }) => id,
  read: fetchContract,
  reached: (there, { body }) => there !== null && sameFields(there, body),
  send: ({ id, body }, signal) => patch<unknown>(at(id), body, { signal }),
});
export const updateContract = (id: string, body: ContractFields) => change({ id, body });

const changeLines = changesState({
  kind: 'subs_lines',
  decides: false,
  of: ({ id }: { id: string; lines: ReturnType<typeof sentLines> }) => id,
  read: fetchContract,
  reached: (there, { lines }) => there !== null && sameRows(there.lines, lines),
  send: ({ id, lines }, signal) => put<unknown>(at(id, '/lines'), lines, { signal }),
});
/** They take the place of all lines. */
export const saveContractLines = (id: string, lines: readonly SubsLine[]) =>
  changeLines({ id, lines: sentLines(lines) });

export type StatusStep =
  | { action: 'activate' | 'suspend' | 'resume' | 'reopen' }
  | { action: 'trial'; trial_until: string }
  | { action: 'cancel'; effective: string; reason: string };
const isThere = (there: SubsContract, step: StatusStep): boolean => {
  const { status, trial_until, cancel_effective, cancel_reason } = there;
  switch (step.action) {
    case 'trial':
      return status === 'trial' && trial_until === step.trial_until;
    case 'cancel':
      return cancel_effective === step.effective && cancel_reason === step.reason; // it may still run until that day
    case 'suspend':
      return status === 'suspended';
    default:
      return status === 'active' || (status === 'trial' && step.action !== 'activate');
  }
};
const move = changesState({
  kind: 'subs_status',
  decides: true,
  of: ({ id }: { id: string; step: StatusStep }) => id,
  read: fetchContract,
  reached: (there, { step }) => there !== null && isThere(there, step),
  send: ({ id, step }, signal) => post<unknown>(at(id, '/status'), step, { signal }),
});
export const setContractStatus = (id: string, step: StatusStep) => move({ id, step });

const renew = createsRecord({
  kind: 'subs_renewal',
  of: ({ id }: { id: string }) => id,
  list: async (id, signal) => (await fetchContract(id, signal)).events.filter(({ kind }) => kind === 'renewal'),
  same: () => true,
  name: ({ message }) => message ?? '',
  send: ({ id }, signal) => post<{ deal_id: string; doc_no: string }>(at(id, '/renewal-deal'), undefined, { signal }),
});
/** A deal that is only known from the contract's history has no id. */
export async function makeRenewalDeal(id: string): Promise<{ deal_id: string | null; doc_no: string }> {
  const made = await renew({ id });
  return 'deal_id' in made ? made : { deal_id: null, doc_no: made.message ?? '' };
}

type Reminder = { ids: string[] /** The first and the last of those whose customer has a phone. */; told: string[] };
const remind = changesTotals({
  kind: 'subs_reminder',
  of: ({ told }: Reminder) => ({ id: 'overdue', told }),
  read: ({ told }, signal) => Promise.all(told.map((id) => fetchContract(id, signal))),
  totals: (all) =>
    Object.fromEntries(all.map(({ id, events }) => [id, events.filter(({ kind }) => kind === 'reminder').length])),
  change: ({ told }) => Object.fromEntries(told.map((id) => [id, 1])),
  send: ({ ids }, signal) => post<unknown>('/subs/overdue/remind', { contract_ids: ids }, { signal }),
});
/** Reminds the customers of these contracts, as far as they have a phone. */
export function remindOverdue(contracts: readonly Pick<ListedContract, 'id' | 'customer_phone'>[]) {
  const reached = contracts.filter((one) => one.customer_phone).map(({ id }) => id);
  const told = [...new Set([...reached.slice(0, 1), ...reached.slice(-1)])];
  return remind({ ids: contracts.map(({ id }) => id), told });
}

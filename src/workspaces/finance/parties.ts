import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { Contract } from './contracts';

/** Whom the company deals with, as the ledger sees them. An id is unique only together with the type. */
export const PARTY_TYPES = ['customer', 'supplier'] as const;
export type PartyType = (typeof PARTY_TYPES)[number];

export type PartyRow = {
  party_type: PartyType;
  id: string;
  name: string;
  voen: string | null;
  phone: string | null;
  open_balance: Amount;
};

export type PartyBankAccount = {
  id: string;
  iban: string;
  bank_name: string | null;
  swift: string | null;
  currency_code: string;
  is_default: boolean;
  /** A new one waits until somebody else approves it. */
  status: 'pending' | 'active' | 'rejected' | 'inactive';
};

export type Requisites = {
  voen: string | null;
  legal_name: string | null;
  legal_form: string | null;
  vat_payer: boolean;
  vat_registered_on: string | null;
  legal_address: string | null;
  /** A decimal text; null without a limit. */
  credit_limit: string | null;
};
export type Counterparty = Omit<Requisites, 'credit_limit'> & {
  id: string;
  party_type: PartyType;
  name: string;
  /** The same legal party on the other side. */
  also_supplier_id: string | null;
  also_customer_id: string | null;
  address: string | null;
  phone: string | null;
  payment_terms: string | null;
  /** 0 is no limit either. */
  credit_limit: Amount | null;
  open_balance: Amount;
  advance_balance: Amount;
  bank_accounts: PartyBankAccount[];
  /** The closed ones too, each with its debt. */
  contracts: Contract[];
};

const PATH = '/finance/counterparties';
const party = (type: PartyType, id: string) => `${PATH}/${pathId(type)}/${pathId(id)}`;

export const fetchCounterparties = ({
  q = '',
  type,
  limit = 100,
}: {
  q?: string;
  type?: PartyType;
  limit?: number;
} = {}) => api<PartyRow[]>(PATH + query({ limit, q: q.trim(), type }));
export const MOST_SUPPLIERS = 200;
/** When as many came as come at most, search. The server wants the text also when it is empty. */
export const fetchSuppliers = (text = '') =>
  api<PartyRow[]>(`${PATH}?type=supplier&limit=${MOST_SUPPLIERS}&q=${encodeURIComponent(text)}`);

export const fetchCounterparty = (type: PartyType, id: string, signal?: AbortSignal) =>
  api<Counterparty>(party(type, id), { signal });
/** Sent again it says the same, so a lost answer does no harm. */
export const saveRequisites = (type: PartyType, id: string, body: Requisites) =>
  put<unknown>(`${party(type, id)}/requisites`, body);

export type NewBankAccount = Pick<PartyBankAccount, 'iban' | 'bank_name' | 'swift' | 'currency_code' | 'is_default'>;
type Added = { type: PartyType; id: string; body: NewBankAccount };
const add = createsRecord({
  kind: 'party_bank_account',
  of: ({ type, id }: Added) => ({ id, type }),
  list: async ({ type, id }, signal) =>
    (await fetchCounterparty(type, id, signal)).bank_accounts.map((one) => ({ ...one, name: one.iban })),
  same: (there, { body }) => there.iban === body.iban,
  send: ({ type, id, body }, signal) => post<unknown>(`${party(type, id)}/bank-accounts`, body, { signal }),
});
export const addPartyBankAccount = (type: PartyType, id: string, body: NewBankAccount) => add({ type, id, body });

/** The bank account of a counterparty that a second person has to approve. */
export type PendingBankAccount = Pick<PartyBankAccount, 'id' | 'iban' | 'bank_name' | 'currency_code'> & {
  party_name: string;
  created_at: string;
};
export const fetchPendingBanks = (signal?: AbortSignal) =>
  api<PendingBankAccount[]>('/finance/bank-accounts/pending', { signal });

export type BankAction = 'approve' | 'reject' | 'make-default' | 'deactivate';
const AFTER = { approve: 'active', reject: 'rejected', deactivate: 'inactive' } as const;
type Owner = { type: PartyType; id: string };
type Acted = { account: string; action: BankAction; owner: Owner | null };
const act = changesState({
  kind: 'party_bank_action',
  decides: true,
  of: ({ account, owner }: Acted) => ({ id: account, owner }),
  read: async ({ id, owner }, signal) => {
    const all = owner
      ? (await fetchCounterparty(owner.type, owner.id, signal)).bank_accounts
      : await fetchPendingBanks(signal);
    return all.find((one) => one.id === id) ?? null;
  },
  reached: (there, { action, owner }) => {
    if (!owner) return there === null; // what is decided leaves the list
    if (there === null || !('status' in there)) return false;
    return action === 'make-default' ? there.is_default : there.status === AFTER[action];
  },
  send: ({ account, action }, signal) =>
    post<unknown>(`/finance/bank-accounts/${pathId(account)}/${action}`, undefined, { signal }),
});
/** `owner`: the party whose account it is. */
export const partyBankAction = ({ type, id }: Owner, account: string, action: BankAction) =>
  act({ owner: { type, id }, account, action });
/** Of an account in the list of those that wait, where nobody knows whose it is. */
export const decideBank = (account: string, action: 'approve' | 'reject') => act({ owner: null, account, action });

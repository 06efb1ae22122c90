import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { fetchCounterparty, type PartyType } from './parties';

export const CONTRACT_KINDS = ['sale', 'purchase', 'agency', 'other'] as const;
export const LIMIT_ACTIONS = ['warn', 'block'] as const;
/** What debts under a contract are settled by. */
export const SETTLEMENT_LEVELS = ['document', 'order', 'contract'] as const;

export type ContractInput = {
  party_type: PartyType;
  party_id: string;
  number: string;
  contract_date: string;
  kind: (typeof CONTRACT_KINDS)[number];
  currency_code: string;
  payment_days: number | null;
  valid_from: string | null;
  valid_to: string | null;
  /** A decimal text; null without a limit. */
  amount_limit: string | null;
  limit_action: (typeof LIMIT_ACTIONS)[number];
  settlement_level: (typeof SETTLEMENT_LEVELS)[number];
  status: 'active' | 'closed';
  notes: string | null;
};
export type Contract = Omit<ContractInput, 'amount_limit'> & {
  id: string;
  amount_limit: Amount | null;
  /** What is owed under it now. */
  used?: Amount | null;
  limit_state?: 'ok' | 'warning' | 'exceeded' | null;
  usage_pct?: Amount | null;
  /** Only in the list of a party's card. */
  debt?: Amount | null;
};

const PATH = '/finance/contracts';
const contract = (id: string) => `${PATH}/${pathId(id)}`;

export const fetchContract = (id: string) => api<Contract>(contract(id));
/** The active ones. */
export const fetchPartyContracts = (party_type: PartyType, party_id: string, signal?: AbortSignal) =>
  api<Contract[]>(PATH + query({ party_type, party_id, active_only: true }), { signal });
/** Without them a payment can be taken all the same. */
export const fetchCustomerContracts = (id: string) => fetchPartyContracts('customer', id).catch((): Contract[] => []);
export const fetchSupplierContracts = (id: string) => fetchPartyContracts('supplier', id);

const createContract = createsRecord({
  kind: 'contract',
  of: ({ party_type, party_id }: ContractInput) => ({ id: party_id, type: party_type }),
  list: async ({ id, type }, signal) =>
    (await fetchCounterparty(type, id, signal)).contracts.map((one) => ({ ...one, name: one.number })),
  same: (there, { number }) => there.number === number,
  send: (body, signal) => post<unknown>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveContract = savesRecord(createContract, (id, body) => put<unknown>(contract(id), body));

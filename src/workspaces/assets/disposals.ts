import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { assetAt, fetchFaAsset } from './assets';

export const DISPOSAL_KINDS = ['sale', 'write_off', 'theft', 'gift'] as const;
export type DisposalKind = (typeof DISPOSAL_KINDS)[number];
export const SETTLEMENTS = ['receivable', 'cash', 'bank'] as const;
export type Settlement = (typeof SETTLEMENTS)[number];

export type Disposal = {
  id: string;
  asset_id: string;
  kind: DisposalKind;
  doc_no: string;
  date: string;
  /** "pending" waits for the owner. */
  status: 'pending' | 'posted' | 'rejected';
  /** The buyer's name. */
  customer?: string | null;
  settlement?: Settlement | null;
  /** 0 when nothing was sold. */
  amount_incl_vat: Amount;
  vat: Amount;
  cost: Amount;
  accumulated: Amount;
  nbv: Amount;
  /** Below 0 a loss. */
  gain_loss: Amount;
  note?: string | null;
  /** What was depreciated before it, and the disposal itself. */
  depreciation_entry_id?: string | null;
  journal_entry_id?: string | null;
  /** Whether this user may approve or reject it. */
  can_decide: boolean;
};

export type DisposalPreview = {
  cost: Amount;
  /** With the month `last_month`. */
  accumulated: Amount;
  last_month: string;
  /** The months that are posted together with it. */
  catch_up: unknown[];
  catch_up_total: Amount;
  nbv: Amount;
  amount_incl_vat: Amount;
  vat: Amount;
  net: Amount;
  vat_payer: boolean;
  gain_loss: Amount;
  needs_approval: boolean;
  approval_amount: Amount | null;
};
export const previewFaDisposal = (id: string, kind: DisposalKind, date: string, amount: string) =>
  api<DisposalPreview>(assetAt(id, `/disposal/preview${query({ kind, date, amount })}`));

export type CustomerOption = { id: string; name: string; phone?: string | null };
/** The server wants the text also when it is empty. */
export const fetchFaCustomers = (text: string) =>
  api<CustomerOption[]>(`/fixed-assets/customers?q=${encodeURIComponent(text.trim())}`);

const at = (id: string, act = '') => `/fixed-assets/disposals/${pathId(id)}${act}`;
export const fetchFaDisposal = (id: string, signal?: AbortSignal) => api<Disposal>(at(id), { signal });

export type DisposalInput = {
  kind: DisposalKind;
  disposal_date: string;
  /** "0" and the next two null, but for a sale. */
  amount_incl_vat: string;
  customer_id: string | null;
  settlement: Settlement | null;
  note: string | null;
};
const dispose = createsRecord({
  kind: 'asset_disposal',
  decides: true,
  of: ({ id }: { id: string; body: DisposalInput; customer: string | null }) => id,
  list: async (id, signal) => (await fetchFaAsset(id, signal)).disposals,
  same: async (there, { body, customer }, signal) => {
    const { kind, disposal_date: date, amount_incl_vat, settlement } = body;
    return (
      sameFields(there, { kind, date, amount_incl_vat, customer }) &&
      ((await fetchFaDisposal(there.id, signal)).settlement ?? null) === settlement
    );
  },
  send: ({ id, body }, signal) => post<Disposal>(assetAt(id, '/disposal'), body, { signal }),
});
/** `customer`: the name of the chosen one, by which the card tells who has bought it. */
export const disposeFaAsset = (id: string, body: DisposalInput, customer: string | null) =>
  dispose({ id, body, customer });

type Decision = { id: string; approve: boolean; note: string | null };
const decide = changesState({
  kind: 'asset_disposal_decision',
  decides: true,
  of: ({ id }: Decision) => id,
  read: fetchFaDisposal,
  reached: (there, { approve }) => there?.status === (approve ? 'posted' : 'rejected'),
  send: ({ id, approve, note }, signal) => post<Disposal>(at(id, '/decision'), { approve, note }, { signal }),
});
export const decideFaDisposal = async (id: string, approve: boolean, note: string | null) =>
  (await decide({ id, approve, note })) as Disposal;

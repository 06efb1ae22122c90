import type { Amount } from '@/core/amount';
import { api, put } from '@/core/api';
import { pathId, query } from '@/core/paths';

export const PARTY_KINDS = ['supplier', 'customer'] as const;
export type PartyKind = (typeof PARTY_KINDS)[number];
/** A customer or supplier as the tax reports see it. */
export type TaxCounterparty = {
  id: string;
  name: string;
  voen: string | null;
  /** What the server thinks of the number. */
  voen_valid: boolean;
  /** A code of `party_types`. */
  party_type: string;
  vat_payer: boolean;
  related_party: boolean;
};

const PATH = '/tax/counterparties';
export const fetchTaxCounterparties = (kind: PartyKind, search: string, onlyProblems: boolean) =>
  api<TaxCounterparty[]>(
    `${PATH}${query({ kind })}&q=${encodeURIComponent(search)}&only_problems=${onlyProblems}`, // empty ones count too
  );
type PartyBody = Pick<TaxCounterparty, 'party_type' | 'vat_payer' | 'related_party' | 'voen'>;
/** Sent again it says the same. */
export const saveTaxCounterparty = (kind: PartyKind, id: string, body: PartyBody) =>
  put<void>(`${PATH}/${kind}/${pathId(id)}`, body);

// ---------------------------------------------------------------- related parties

/** One is told from another by kind and party together. */
export type RelatedPartyRow = {
  kind: string;
  party_id: string;
  name: string;
  voen: string | null;
  documents: number;
  amount: Amount;
};
export type RelatedPartiesReport = { rows: RelatedPartyRow[]; total: Amount };
export const relatedPartiesPath = (year: number) => `/tax/related-parties${query({ year })}`;
export const fetchRelatedParties = (year: number) => api<RelatedPartiesReport>(relatedPartiesPath(year));

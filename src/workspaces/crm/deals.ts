import type { Amount } from '@/core/amount';
import { api, patch, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { sharePdf } from '@/core/files';
import { pathId, query } from '@/core/paths';
import { filledOf, sameFields } from '@/core/sameFields';
import { i18n } from '@/i18n/i18n';
import { joined } from '@/ui/format';
import type { CrmDeal, CrmOffer, DealLine, ListedDeal } from './records';

const PATH = '/crm/deals';
const at = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;

export const DEAL_STATES = ['open', 'won', 'lost', 'all'] as const;
export type DealFilter = {
  q?: string;
  state?: (typeof DEAL_STATES)[number];
  stage_id?: string | null;
  lead_id?: string;
};
export type DealsPage = {
  items: ListedDeal[];
  total: number;
  sum: { mrr: Amount; first_year: Amount };
  /** By the id of the stage. */
  by_stage: Record<string, { count: number; first_year: Amount }>;
};
/** All that match. */
export const fetchDeals = (filter: DealFilter, signal?: AbortSignal) =>
  api<DealsPage>(PATH + query(filter), { signal });
export const fetchDeal = (id: string, signal?: AbortSignal) => api<CrmDeal>(at(id), { signal });

/** For a lead, a customer or both. */
export type NewDeal = {
  title: string | null;
  lead_id: string | null;
  customer_id: string | null;
  expected_close: string | null;
  discount_pct: string;
  note: string | null;
  lines: DealLine[];
};
const linesOf = ({ lines }: { lines: readonly { name: string; qty: Amount; unit_price: Amount }[] }) =>
  lines.map(({ name, qty, unit_price }) => [name, Number(qty), Number(unit_price)]).join('\n');
export const createDeal = createsRecord({
  kind: 'crm_deal',
  forOne: true,
  of: ({ lead_id, customer_id }: NewDeal) => ({ id: `${lead_id ?? ''} ${customer_id ?? ''}`, lead: lead_id }),
  list: async ({ lead }, signal) => (await fetchDeals({ state: 'all', lead_id: lead ?? undefined }, signal)).items,
  same: async ({ id }, sent, signal) => {
    const there = await fetchDeal(id, signal);
    const { title, lead_id, customer_id } = sent;
    const named = { ...(title && { title }), lead_id, ...(customer_id && { customer_id }) };
    return sameFields(there, named) && linesOf(there) === linesOf(sent);
  },
  name: ({ doc_no, title, party }) => joined(...new Set([doc_no, title, party])), // without a title of its own it has the party's name
  send: (body, signal) => post<{ id: string }>(PATH, body, { signal }),
});

export type DealFields = {
  title: string;
  expected_close: string | null;
  discount_pct: string;
  probability: number;
  note: string | null;
  customer_id: string | null;
};
export const updateDeal = (id: string, body: DealFields) => patch<unknown>(at(id), body);
/** They take the place of all lines. */
export const saveDealLines = (id: string, lines: readonly DealLine[]) => put<unknown>(at(id, '/lines'), { lines });

const own = changesState({
  kind: 'crm_deal_owner',
  decides: false,
  of: ({ id }: { id: string; owner_id: string | null }) => id,
  read: fetchDeal,
  reached: (there, { owner_id }) => (there?.owner_id ?? null) === owner_id,
  send: ({ id, owner_id }, signal) => post<unknown>(at(id, '/owner'), { owner_id }, { signal }),
});
export const setDealOwner = (id: string, owner_id: string | null) => own({ id, owner_id });

/** `lost_reason_id`: for a stage of the kind "lost". */
export type StageMove = { stage_id: string; lost_reason_id: string | null; note: string | null };
const move = changesState({
  kind: 'crm_deal_stage',
  decides: false,
  of: ({ id }: { id: string; body: StageMove; reason: string | null }) => id,
  read: fetchDeal,
  reached: (there, { body: { stage_id, lost_reason_id, note }, reason }) =>
    there?.stage?.id === stage_id &&
    (!lost_reason_id || sameFields(there, filledOf({ lost_reason: reason, lost_note: note }))),
  send: ({ id, body }, signal) => post<unknown>(at(id, '/stage'), body, { signal }),
});
/** `reason`: the name of the reason for which it was lost. */
export const setDealStage = (id: string, body: StageMove, reason: string | null = null) => move({ id, body, reason });

// ---------------------------------------------------------------- offers

type OfferInput = { deal: string; valid_until: string | null; follow_up_at: string | null };
const offer = createsRecord({
  kind: 'crm_offer',
  of: ({ deal }: OfferInput) => deal,
  list: async (deal, signal) => (await fetchDeal(deal, signal)).offers,
  same: (there, { valid_until }) => !valid_until || there.valid_until === valid_until, // the server sets a day by itself
  send: ({ deal, ...body }, signal) => post<CrmOffer>(at(deal, '/offers'), body, { signal }),
});
/** `follow_up_at`: only for a deal with a lead. */
export const makeDealOffer = (deal: string, terms: Omit<OfferInput, 'deal'>) => offer({ deal, ...terms });

const answer = changesState({
  kind: 'crm_offer_status',
  decides: true,
  of: ({ id, deal }: { id: string; deal: string; status: 'accepted' | 'rejected' }) => ({ id, deal }),
  read: async ({ id, deal }, signal) => (await fetchDeal(deal, signal)).offers.find((one) => one.id === id) ?? null,
  reached: (there, { status }) => there?.status === status,
  send: ({ id, status }, signal) => post<unknown>(`/crm/offers/${pathId(id)}/status`, { status }, { signal }),
});
/** What the customer has said to an offer of this deal. */
export const setOfferStatus = (id: string, deal: string, status: 'accepted' | 'rejected') =>
  answer({ id, deal, status });

/** Hands the offer over as a paper, in the language of the app. */
export const shareOfferPdf = ({ id, doc_no }: Pick<CrmOffer, 'id' | 'doc_no'>) =>
  sharePdf(`/crm/offers/${pathId(id)}/pdf${query({ lang: i18n.language })}`, `${doc_no}.pdf`);

import type { Amount } from '@/core/amount';
import { api, patch, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import type { DealStatus, DriveStatus, LeadSource, LeadStage, LostReason, PayWish } from './salesKit';

const PATH = '/avto/leads';
const pathOf = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;

export type AvtoLeadEvent = { kind: string; message: string | null; at: string; actor: string | null };
export type NamedCar = { make: string; model: string; year: number | null };

/** A lead as the list has it. */
export type ListedLead = {
  id: string;
  customer: { name: string | null; phone: string | null } | null;
  stage: LeadStage;
  source: LeadSource;
  vehicle: (NamedCar & { id: string; list_price: Amount | null }) | null;
  /** The car in the customer's words, when it is none of the stock. */
  wish: string | null;
  budget: Amount | null;
  payment_wish: PayWish | null;
  next_action: string | null;
  next_action_at: string | null;
  overdue: boolean;
};
export type AvtoLead = ListedLead & {
  trade_in_note: string | null;
  assigned: { name: string } | null;
  lost_reason: LostReason | null;
  lost_note: string | null;
  test_drives: { id: string; starts_at: string; status: DriveStatus }[];
  deals: { id: string; doc_no: string; status: DealStatus }[];
  events: AvtoLeadEvent[];
};

export type LeadFilter = { q?: string; stages?: readonly LeadStage[]; mine?: boolean };
export const fetchLeads = ({ q = '', stages = [], mine }: LeadFilter = {}, signal?: AbortSignal) =>
  api<ListedLead[]>(PATH + query({ q: q.trim(), stage: stages, mine: mine || null }), { signal });
export const fetchLead = (id: string, signal?: AbortSignal) => api<AvtoLead>(pathOf(id), { signal });

export type AvtoLeadKpis = {
  conversion_pct: number | null;
  best_source: LeadSource | null;
  overdue: number;
  top_loss_reason: LostReason | null;
};
export const fetchLeadKpis = (signal?: AbortSignal) => api<AvtoLeadKpis>(`${PATH}/kpis`, { signal });

export type NewLead = {
  name: string | null;
  phone: string;
  source: LeadSource;
  vehicle_id: string | null;
  wish: string | null;
  budget: string | null;
  payment_wish: PayWish | null;
  trade_in_note: string | null;
  next_action: string | null;
  next_action_at: string | null;
  note: string | null;
};
type Created = { id: string; existing_customer?: boolean };
/** `existing_customer`: the phone was known. */
export const createLead = createsRecord({
  kind: 'avto_lead',
  forOne: true,
  of: ({ phone }: NewLead) => phone,
  list: (phone, signal) => fetchLeads({ q: phone }, signal),
  same: ({ vehicle, wish }, sent) =>
    sameFields({ id: vehicle?.id ?? null, wish }, { id: sent.vehicle_id, wish: sent.wish }),
  name: ({ customer }) => customer?.name ?? customer?.phone ?? '',
  send: (body, signal): Promise<Created> => post(PATH, body, { signal }),
});

export type NextStep = { next_action: string | null; next_action_at: string | null };
export const patchLead = (id: string, changes: Partial<NextStep>) => patch<AvtoLead>(pathOf(id), changes);

type Move = { id: string; stage: LeadStage; lost_reason: LostReason | null; note: string | null };
const move = changesState({
  kind: 'avto_lead_stage',
  decides: false,
  of: ({ id }: Move) => id,
  read: fetchLead,
  reached: (there, { stage, lost_reason, note }) =>
    there?.stage === stage && (stage !== 'lost' || sameFields(there, { lost_reason, lost_note: note })),
  send: ({ id, ...body }, signal) => post<AvtoLead>(pathOf(id, '/stage'), body, { signal }),
});
export const leadStage = (id: string, stage: LeadStage, reason?: LostReason | null, note?: string | null) =>
  move({ id, stage, lost_reason: reason ?? null, note: note ?? null });

type Note = { id: string; kind: string; message: string };
const addNote = createsRecord({
  kind: 'avto_lead_note',
  of: ({ id }: Note) => id,
  list: async (lead, signal) =>
    (await fetchLead(lead, signal)).events.map((event) => ({ ...event, id: `${event.at} ${event.kind}` })),
  same: (there, { kind, message }) => there.kind === kind && there.message === message,
  name: ({ message }) => message ?? '',
  send: ({ id, kind, message }, signal) => post<AvtoLead>(pathOf(id, '/notes'), { kind, message }, { signal }),
});
export const leadNote = (id: string, kind: string, message: string) => addNote({ id, kind, message });
/** A call or a message that begins now. The same one a moment later is another one. */
export const noteContact = (id: string, kind: string, message: string) =>
  post<AvtoLead>(pathOf(id, '/notes'), { kind, message });

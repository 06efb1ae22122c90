import type { Amount } from '@/core/amount';
import { api, patch, post } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { type PickedFile, uploadFile } from '@/core/files';
import { pathId, query } from '@/core/paths';
import { filledOf, sameFields, sameTerms } from '@/core/sameFields';
import { pressedForm, pressedIn } from '@/core/sendOnce';
import { readInstant } from '@/ui/days';
import type { NextStep } from './activities';
import type { LeadQuery } from './leadFilters';
import type { CrmActivity, CrmLead, CrmOffer, Duplicates, ListedLead } from './records';

const PATH = '/crm/leads';
const at = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;

export type LeadsPage = {
  items: ListedLead[];
  total: number;
  /** By the id of the status. */
  counts: Record<string, number>;
};
export const fetchLeads = ({ mine, ...filter }: LeadQuery, offset = 0, limit = 50, signal?: AbortSignal) =>
  api<LeadsPage>(PATH + query({ ...filter, mine: mine ? '1' : null, limit, offset }), { signal });
export const leadsExcel = ({ sort: _, ...filter }: LeadQuery) =>
  `${PATH}/export.xlsx${query(filter, { dropFalse: true })}`;
export const fetchLead = (id: string, signal?: AbortSignal) => api<CrmLead>(at(id), { signal });

/** Texts without blanks at the ends; null for nothing. */
export type LeadFields = {
  name: string;
  users_count: number | null;
  branches_count: number | null;
  budget: string | null;
  tags: string[];
} & Record<
  | 'company'
  | 'phone'
  | 'whatsapp'
  | 'email'
  | 'voen'
  | 'city'
  | 'source_id'
  | 'campaign_id'
  | 'ad_name'
  | 'product'
  | 'modules'
  | 'note',
  string | null
>;
export type NewLead = LeadFields & {
  /** Null: the first one. */
  status_id: string | null;
  /** Null: the signed-in user. */
  owner_id: string | null;
  next: NextStep | null;
  /** There may be others like it: "duplicate_lead" names them otherwise. */
  force: boolean;
};
const makeLead = createsRecord({
  kind: 'crm_lead',
  of: ({ phone, name }: NewLead) => ({ id: 'new', q: phone ?? name }), // one whose phone is corrected is still the same
  list: async ({ q }, signal) =>
    (await fetchLeads({ q, state: 'all', sort: 'created', mine: false }, 0, 50, signal)).items,
  same: async ({ id }, { status_id: _, owner_id: __, next: ___, force: ____, ...fields }, signal) =>
    sameFields(await fetchLead(id, signal), filledOf(fields)),
  send: (body, signal) => post<{ id: string }>(PATH, body, { signal }),
});
export const updateLead = (id: string, body: LeadFields) => patch<unknown>(at(id), body);
const saveLead = savesRecord(
  makeLead,
  async (id, { status_id: _, owner_id: __, next: ___, force: ____, ...fields }: NewLead) => {
    await updateLead(id, fields);
    return { id };
  },
);
export const createLead = (lead: NewLead) => saveLead(null, lead);

// ---------------------------------------------------------------- what is done with one

type Owned = { id: string; owner_id: string | null };
const own = changesState({
  kind: 'crm_lead_owner',
  decides: false,
  of: ({ id }: Owned) => id,
  read: fetchLead,
  reached: (there, { owner_id }) => (there?.owner_id ?? null) === owner_id,
  send: ({ id, owner_id }, signal) => post<unknown>(at(id, '/owner'), { owner_id }, { signal }),
});
export const setLeadOwner = (id: string, owner_id: string | null) => own({ id, owner_id });
/** Sent again it says the same. */
export const bulkLeadOwner = (lead_ids: readonly string[], owner_id: string | null) =>
  post<{ changed: number }>(`${PATH}/bulk-owner`, { lead_ids, owner_id });

export type StatusMove = {
  status_id: string;
  note: string | null;
  /** For a status of the kind "lost". */
  lost_reason_id: string | null;
  /** The rest as the action of the status asks for it. */
  due_at: string | null;
  material: string | null;
  material_sent: boolean;
  dev_ref: string | null;
  trial_until: string | null;
};
const move = changesState({
  kind: 'crm_lead_status',
  decides: false,
  of: ({ id }: { id: string; body: StatusMove; reason: string | null }) => id,
  read: fetchLead,
  reached: (there, { body, reason }) => !!there && hasMoved(there, body, reason),
  send: ({ id, body }, signal) => post<unknown>(at(id, '/status'), body, { signal }),
});
function hasMoved(
  there: CrmLead,
  { status_id, note, due_at, material_sent, ...body }: StatusMove,
  lost_reason: unknown,
) {
  const { material, dev_ref, trial_until } = body;
  const isPlanned = ({ status, due_at: due }: CrmActivity) =>
    status === 'open' && readInstant(due ?? '') === readInstant(due_at ?? '');
  return (
    there.status?.id === status_id &&
    sameFields(there, filledOf({ material, dev_ref, trial_until, lost_reason })) &&
    (!material_sent || !!there.material_sent_at) &&
    (!due_at || there.activities.some(isPlanned)) &&
    (!note || there.events.some(({ kind, message }) => kind === 'status' && message === note))
  );
}
/** `reason`: the name of the reason for which it was lost. */
export const setLeadStatus = (id: string, body: StatusMove, reason: string | null = null) => move({ id, body, reason });

const sendMaterial = changesState({
  kind: 'crm_lead_material',
  decides: false,
  of: (id: string) => id,
  read: fetchLead,
  reached: (there) => !!there?.material_sent_at,
  send: (id, signal) => post<unknown>(at(id, '/material-sent'), undefined, { signal }),
});
export const markMaterialSent = (id: string) => sendMaterial(id);

const convert = changesState({
  kind: 'crm_lead_conversion',
  decides: true,
  of: ({ id }: { id: string; customer_id: string | null }) => id,
  read: fetchLead,
  reached: (there, { customer_id }) =>
    !!there?.customer &&
    (customer_id ? there.customer.id === customer_id : there.customer.name === (there.company || there.name)),
  send: ({ id, customer_id }, signal) => post<unknown>(at(id, '/convert'), { customer_id }, { signal }),
});
/** Makes a customer of the lead, or links it with the one given. */
export const convertLead = (id: string, customer_id: string | null) => convert({ id, customer_id });

type Merged = { id: string; other: { id: string; doc_no: string } };
const merge = changesState({
  kind: 'crm_lead_merge',
  decides: true,
  of: ({ id, other }: Merged) => ({ id: other.id, into: id }),
  read: ({ into }, signal) => fetchLead(into, signal), // the other may be a colleague's, whom the user doesn't see
  reached: (there, { other }) =>
    there?.merged_into_id === other.id ||
    !!there?.events.some(({ kind, message }) => kind === 'merge' && message === other.doc_no),
  send: ({ id, other }, signal) => post<unknown>(at(id, '/merge'), { other_id: other.id }, { signal }),
});
/** The other lead becomes a part of this one. */
export const mergeLead = (id: string, { id: other, doc_no }: Merged['other']) =>
  merge({ id, other: { id: other, doc_no } });

// ---------------------------------------------------------------- offers for a lead

export type OfferTerms = { plan_ids: string[]; users: number; sector: string | null; discount_pct: string };
export type OfferPreview = {
  lines: { plan_id: string; name: string; amount: Amount }[];
  monthly: Amount;
  yearly: Amount;
  yearly_discount_pct: Amount;
  saving: Amount;
  one_off: Amount;
  prices_with_vat: boolean;
};
/** What was last offered; fails where nothing was. */
export const fetchOfferLast = (id: string, signal?: AbortSignal) =>
  api<Partial<OfferTerms>>(at(id, '/offer/last'), { signal });
export const previewLeadOffer = (id: string, terms: OfferTerms) => post<OfferPreview>(at(id, '/offer/preview'), terms);
type OfferInput = OfferTerms & {
  lead: string;
  follow_up_at: string;
  /** At another price it is another offer. */
  seen: OfferPreview;
};
const offer = createsRecord({
  kind: 'crm_lead_offer',
  of: ({ lead }: OfferInput) => lead,
  list: async (lead, signal) =>
    (await fetchLead(lead, signal)).events
      .filter(({ kind }) => kind === 'offer')
      .map(({ id, message }) => ({ id, doc_no: message ?? '', isEvent: true })),
  same: async (_, { lead, follow_up_at: __, seen: ___, ...terms }, signal) =>
    sameFields(await fetchOfferLast(lead, signal), terms),
  send: ({ lead, seen: _, ...body }, signal) => post<CrmOffer>(at(lead, '/offer'), body, { signal }),
});
const pricesOf = ({ monthly, yearly, one_off, prices_with_vat, lines }: OfferPreview) => [
  ...[monthly, yearly, one_off, prices_with_vat],
  lines.map(({ plan_id, amount }) => [plan_id, amount]),
];
/**
 * Makes an offer at the price that the user has `seen`. Once that has changed it only finds one sent before. One whose answer
 * was lost is known only by its number: its `id` is null then.
 */
export async function issueLeadOffer(lead: string, terms: OfferTerms, follow_up_at: string, seen: OfferPreview) {
  const form = pressedForm() ?? {}; // it stays the same one while the price is waited for
  const now = await previewLeadOffer(lead, terms);
  const finds = !sameTerms(pricesOf(now), pricesOf(seen)) || undefined;
  const made = await pressedIn(form, () => offer({ lead, ...terms, follow_up_at, seen }), finds);
  return { id: 'isEvent' in made ? null : made.id, doc_no: made.doc_no };
}

// ---------------------------------------------------------------- leads from a sheet

export const IMPORT_TEMPLATE = `${PATH}/import/template.xlsx`;
export type ImportPreview = {
  total: number;
  errors: number;
  duplicates: number;
  rows: {
    /** Its number in the file. */
    row: number;
    data: { company?: string | number | null; name?: string | number | null; phone?: string | number | null };
    errors: string[];
    /** "duplicate_in_file" and "duplicate" have more below. */
    warnings: string[];
    duplicate_row?: number | null;
    duplicates?: Partial<Duplicates> | null;
    source_name?: string | null;
    status_name?: string | null;
    owner_name?: string | null;
  }[];
};
export const previewImport = (file: PickedFile) => uploadFile<ImportPreview>(`${PATH}/import/preview`, file);
/** The answer fills the text that tells of it. A second time it makes all leads again, but for those skipped. */
export const importLeads = (file: PickedFile, skipDuplicates: boolean) =>
  uploadFile<Record<string, unknown>>(`${PATH}/import`, file, 'file', { skip_duplicates: String(skipDuplicates) });

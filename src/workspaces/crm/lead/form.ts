import { detailOf } from '@/ui/errors';
import { dotted } from '@/ui/numbers';
import { isBadBudget } from '../campaign/form';
import { errCode } from '../errors';
import type { LeadFields } from '../leads';
import type { CrmLead, Duplicates } from '../records';

const FIELDS = [
  ...([
    'name',
    'company',
    'phone',
    'whatsapp',
    'email',
    'voen',
    'city',
    'source_id',
    'campaign_id',
    'ad_name',
  ] as const),
  ...(['product', 'modules', 'users_count', 'branches_count', 'budget', 'note'] as const),
];
/** A lead as it is typed; the tags with commas between them. */
export type LeadForm = Record<(typeof FIELDS)[number] | 'tags', string>;

export const leadForm = (lead: Partial<CrmLead> = {}): LeadForm =>
  ({
    ...Object.fromEntries(FIELDS.map((name) => [name, String(lead[name] ?? '')])),
    tags: (lead.tags ?? []).join(', '),
  }) as LeadForm;
export const isSameForm = (a: LeadForm, b: LeadForm) =>
  [...FIELDS, 'tags' as const].every((name) => a[name] === b[name]);

export const isBadCount = (text: string) => !/^\d*$/.test(text.trim());
export const canSave = ({ name, users_count, branches_count, budget }: LeadForm) =>
  name.trim() !== '' && !isBadCount(users_count) && !isBadCount(branches_count) && !isBadBudget(budget);

export function leadBody(form: LeadForm): LeadFields {
  const text = (name: keyof LeadForm) => form[name].trim() || null;
  const count = (name: 'users_count' | 'branches_count') => (text(name) === null ? null : Number(text(name)));
  return {
    ...(Object.fromEntries(FIELDS.map((name) => [name, text(name)])) as Record<(typeof FIELDS)[number], string | null>),
    name: form.name.trim(),
    users_count: count('users_count'),
    branches_count: count('branches_count'),
    budget: dotted(form.budget) || null,
    tags: form.tags
      .split(',')
      .map((tag) => tag.trim())
      .filter(Boolean),
  };
}

/** The beginning of every phone number in the country; alone it is none. */
export const PHONE_START = '+994';
export const phoneOf = (typed: string | null) =>
  typed && typed.replace(/\s/g, '').length > PHONE_START.length ? typed : null;

/** Who is there already, when the server has refused a new lead for that. */
export function duplicatesIn(e: unknown): Duplicates | null {
  if (errCode(e) !== 'duplicate_lead') return null;
  const { leads, customers } = detailOf(e) as Partial<Duplicates>;
  return { leads: leads ?? [], customers: customers ?? [] };
}

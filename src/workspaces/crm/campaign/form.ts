import { dec, sendDec } from '@/ui/numbers';
import type { Campaign, CampaignInput } from '../campaigns';

/** What is typed into the form of a campaign. */
export type CampaignForm = Pick<CampaignInput, 'name' | 'channel' | 'status' | 'currency'> &
  Record<'start' | 'end' | 'budget' | 'description', string>;

export const NEW_CAMPAIGN: CampaignForm = {
  ...{ name: '', channel: 'instagram', status: 'draft', currency: 'AZN' },
  ...{ start: '', end: '', budget: '', description: '' },
};
export const formOf = ({ start_date, end_date, budget, ...one }: Campaign): CampaignForm => ({
  name: one.name,
  channel: one.channel,
  status: one.status,
  currency: one.currency ?? 'AZN',
  start: start_date ?? '',
  end: end_date ?? '',
  budget: dec(budget),
  description: one.description ?? '',
});

/** A budget has no blanks, no sign and at most two decimals, so that 1.500 is never taken for one and a half. */
export const isBadBudget = (text: string) => !/^(\d+([.,]\d\d?)?)?$/.test(text.trim());
export const isReversed = (from: string, to: string) => !!from && !!to && to < from;
export const canSave = ({ name, start, end, budget }: CampaignForm) =>
  name.trim() !== '' && !isReversed(start, end) && !isBadBudget(budget);

export const bodyOf = ({ start, end, ...form }: CampaignForm): CampaignInput => ({
  ...form,
  name: form.name.trim(),
  start_date: start || null,
  end_date: end || null,
  budget: sendDec(form.budget),
  description: form.description.trim() || null,
});

import { dotted, numberOf } from '@/ui/numbers';
import type { PickedCustomer } from '@/workspaces/customers/customerSearch';
import type { DealFields } from '../deals';
import type { CrmDeal } from '../records';

/** What the form of a deal holds, as typed. */
export type DealForm = {
  title: string;
  expected_close: string;
  probability: string;
  discount: string;
  customer: PickedCustomer | null;
  note: string;
  owner: string | null;
};
export const EMPTY_DEAL: DealForm = {
  ...{ title: '', expected_close: '', probability: '', discount: '0', customer: null, note: '', owner: null },
};

export const dealForm = (deal: CrmDeal): DealForm => ({
  title: deal.title,
  expected_close: deal.expected_close ?? '',
  probability: String(deal.probability),
  discount: String(numberOf(deal.discount_pct)),
  customer: deal.customer_id ? { id: deal.customer_id, name: deal.customer_name ?? '' } : null,
  note: deal.note ?? '',
  owner: deal.owner_id ?? null,
});

export const badProbability = (text: string) => !/^\d{1,3}$/.test(text.trim()) || Number(text) > 100;

const facts = ({ title, expected_close, probability, discount, customer, note }: DealForm) =>
  JSON.stringify([title, expected_close, Number(probability), numberOf(discount), customer?.id ?? null, note]);
/** Whether more than the owner differs from the deal as it is. */
export const hasNewFacts = (form: DealForm, deal: CrmDeal) => facts(form) !== facts(dealForm(deal));

export const dealFields = (form: DealForm): DealFields => ({
  title: form.title.trim(),
  expected_close: form.expected_close || null,
  discount_pct: dotted(form.discount) || '0',
  probability: Number(form.probability),
  note: form.note.trim() || null,
  customer_id: form.customer?.id ?? null,
});

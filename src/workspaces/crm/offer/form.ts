import { dec, dotted, numberOf } from '@/ui/numbers';
import { badPct } from '../dealLines';
import type { OfferTerms } from '../leads';
import type { CrmLead } from '../records';

/** An offer as it is chosen and typed; the plans in the order in which they were ticked. */
export type OfferForm = { plans: string[]; users: string; sector: string; discount: string; followUp: string };

type Known = {
  lead: Pick<CrmLead, 'users_count'>;
  /** What was last offered. */
  last: Partial<OfferTerms> | null;
  plans: readonly { id: string }[];
  /** Whether the user may give a discount. */
  discounts: boolean;
};
export const offerForm = ({ lead, last, plans, discounts }: Known): Omit<OfferForm, 'followUp'> => ({
  plans: (last?.plan_ids ?? []).filter((id) => plans.some((plan) => plan.id === id)),
  users: String(last?.users ?? lead.users_count ?? 1),
  sector: last?.sector ?? '',
  discount: discounts && numberOf(last?.discount_pct) > 0 ? dec(last?.discount_pct) : '',
});

/** What the server is asked for; null while nothing is chosen, or something can't be read. */
export function offerTerms({ plans, users, sector, discount }: OfferForm, discounts: boolean): OfferTerms | null {
  if (plans.length === 0 || (discounts && badPct(discount))) return null;
  return {
    plan_ids: plans,
    users: Math.max(1, numberOf(users)),
    sector: sector.trim() || null,
    discount_pct: (discounts && dotted(discount)) || '0',
  };
}

import { i18n } from '@/i18n/i18n';
import { Figure, Figures } from '@/ui/figure';
import { isForeign, money, NONE } from '@/ui/format';
import type { Campaign, CampaignResult } from '../campaigns';

/** A ratio as the server has reckoned it. */
const ratio = (value: unknown, unit: string) => (value == null ? NONE : `${value}${unit}`);
export const conversionOf = ({ conversion }: Pick<CampaignResult, 'conversion'>) => ratio(conversion, '%');
const times = ({ roas }: Pick<CampaignResult, 'roas'>) => ratio(roas, 'x');
export const roasOf = (of: Pick<CampaignResult, 'roas'>) => `ROAS ${times(of)}`;

type Told = { value: string; sub?: string } | null;
type Of = CampaignResult & Partial<Campaign>;
const camp = (key: string, values?: object) => i18n.t(`mobile.crm2.camp.${key}` as never, { ...values }) as string;
const perHead = (amount: Of['cost_per_lead']): Told => (Number(amount) ? { value: money(amount) } : null);

/** What each figure says; null where there is nothing to say. */
const FIGURES = {
  budget: ({ budget, currency }: Of): Told => ({
    value: money(budget),
    sub: isForeign(currency) ? currency : undefined,
  }),
  actual_cost: ({ actual_cost, budget_used }: Of): Told => ({
    value: money(actual_cost),
    sub: Number(budget_used) ? camp('of_budget', { p: budget_used }) : undefined,
  }),
  committed_cost: ({ committed_cost }: Of): Told => ({ value: money(committed_cost) }),
  paid: ({ paid }: Of): Told => ({ value: money(paid) }),
  leads: ({ leads }: Of): Told => ({ value: String(leads) }),
  customers: (of: Of): Told => ({ value: String(of.customers), sub: `${camp('conversion')}: ${conversionOf(of)}` }),
  revenue: ({ revenue }: Of): Told => ({ value: money(revenue) }),
  cost_per_lead: ({ cost_per_lead }: Of) => perHead(cost_per_lead),
  cost_per_customer: ({ cost_per_customer }: Of) => perHead(cost_per_customer),
  roas: (of: Of): Told => ({ value: times(of) }),
};
export type CampaignFigure = keyof typeof FIGURES;
const OF_COSTS: CampaignFigure[] = [
  ...(['actual_cost', 'committed_cost', 'paid'] as const),
  ...(['cost_per_lead', 'cost_per_customer', 'roas'] as const),
];

type Props = {
  of: Of;
  show: readonly CampaignFigure[];
  /** Whether this user sees what it has cost. */
  costs: boolean;
  /** The figure below which the return on the costs stands. */
  roasBelow?: CampaignFigure;
};

/** The figures of a campaign, of a period of it, or of all of them. */
export const CampaignFigures = ({ of, show, costs, roasBelow }: Props) => (
  <Figures across={2}>
    {show.map((name) => {
      const told = costs || !OF_COSTS.includes(name) ? FIGURES[name](of) : null;
      const sub = costs && name === roasBelow ? roasOf(of) : told?.sub;
      return told && <Figure key={name} label={camp(name)} value={told.value} sub={sub} />;
    })}
  </Figures>
);

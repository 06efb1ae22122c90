import { type CustomerListFilters, TIERS } from '../records';

export const STATUSES = ['active', 'inactive', 'blocked', 'archived', 'all'] as const;
export const DEBTS = ['all', 'debtor', 'overdue', 'over_limit', 'none'] as const;
export const LAST_PURCHASES = ['all', 'd7', 'd30', 'no30', 'no90', 'never'] as const;
export const TERMS = ['all', 'cash', 'credit'] as const;
export const ALL_TIERS = ['all', ...TIERS] as const;
export const VIEWS = ['all', 'businesses', 'branches'] as const;

export type ListFilter = {
  status: (typeof STATUSES)[number];
  debt: (typeof DEBTS)[number];
  last_purchase: (typeof LAST_PURCHASES)[number];
  terms: (typeof TERMS)[number];
  tier: (typeof ALL_TIERS)[number];
  view: (typeof VIEWS)[number];
  expeditor: string | null;
  region: string | null;
  business: string | null;
  branch_type: string | null;
  price_list: string | null;
};

export const noFilter: ListFilter = {
  status: 'active',
  debt: 'all',
  last_purchase: 'all',
  terms: 'all',
  tier: 'all',
  view: 'all',
  expeditor: null,
  region: null,
  business: null,
  branch_type: null,
  price_list: null,
};

export const isFiltered = (f: ListFilter) =>
  (Object.keys(noFilter) as (keyof ListFilter)[]).some((name) => f[name] !== noFilter[name]);

type Params = { view?: string; business?: string; status?: string };

/** What a link to the list has preset. */
export const filterOf = ({ view, business, status }: Params): ListFilter => ({
  ...noFilter,
  view: VIEWS.find((one) => one === view) ?? noFilter.view,
  business: business || null,
  status: STATUSES.find((one) => one === status) ?? noFilter.status,
});

export type Switches = {
  /** The company keeps its customers' branches. */
  branches: boolean;
  /** Agents have customers of their own. */
  agents: boolean;
  hidden: (element: string) => boolean;
};

/** Branches of a business can be asked for, but not among the businesses themselves. */
export const asksBranches = (f: ListFilter, { branches }: Pick<Switches, 'branches'>) =>
  branches && f.view !== 'businesses';

/** What the server is asked for: a filter that the user can't see narrows nothing. */
export function sentFilter(f: ListFilter, q: string, switches: Switches): CustomerListFilters {
  const { branches, agents, hidden } = switches;
  const seen = <T>(element: string, value: T, otherwise: T) => (hidden(`field.${element}_filter`) ? otherwise : value);
  const ofBranches = asksBranches(f, switches);
  return {
    q,
    status: f.status,
    tier: f.tier,
    debt: seen('debt', f.debt, 'all'),
    last_purchase: seen('last', f.last_purchase, 'all'),
    terms: seen('terms', f.terms, 'all'),
    expeditor: agents ? seen('expeditor', f.expeditor, null) : null,
    region: seen('region', f.region, null),
    price_list: seen('price_list', f.price_list, null),
    view: branches ? f.view : 'all',
    business: ofBranches ? f.business : null,
    branch_type: ofBranches ? f.branch_type : null,
  };
}

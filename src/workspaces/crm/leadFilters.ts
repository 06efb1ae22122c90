import { api, post } from '@/core/api';
import { createsRecord, deletesRecord } from '@/core/booked';
import { sameFields } from '@/core/sameFields';

const KEYS = ['q', 'mine', 'state', 'status', 'source', 'next', 'meeting', 'idle', 'sort'] as const;
type Key = (typeof KEYS)[number];
/** How the list of leads is filtered; also what a saved view holds. What is usual is left out. */
export type LeadFilters = Partial<Record<Key, string>>;
export const LEAD_STATES = ['open', 'closed', 'all'] as const;
export const NEXT_STEPS = ['overdue', 'today', 'week', 'none'] as const;
export const LEAD_SORTS = ['next', 'created', 'updated', 'name', 'meeting', 'activity'] as const;

export const PRESETS = {
  calls_today: { mine: '1', next: 'today' },
  overdue: { next: 'overdue' },
  meetings: { meeting: 'yes', sort: 'meeting' },
  idle: { idle: '14' },
} as const satisfies Record<string, LeadFilters>;

/** What the server is asked for. */
export type LeadQuery = {
  q?: string;
  mine: boolean;
  state: string;
  status_id?: string;
  source_id?: string;
  next_step?: string;
  meeting?: string;
  idle_days?: number;
  sort: string;
};
export const toQuery = ({ q, mine, state, status, source, next, meeting, idle, sort }: LeadFilters): LeadQuery => ({
  q: q || undefined,
  mine: mine === '1',
  state: state || 'open',
  status_id: status,
  source_id: source,
  next_step: next,
  meeting,
  idle_days: idle ? Number(idle) : undefined,
  sort: sort || 'next',
});

const USUAL: LeadFilters = { state: 'open', sort: 'next' };
/** The filters alone, of whatever an address or a stored view holds, each only where it is not the usual one. */
export const cleanFilters = (from: Record<string, unknown>): LeadFilters =>
  Object.fromEntries(
    KEYS.flatMap((key) => {
      const value = [from[key]].flat()[0];
      return value && value !== USUAL[key] ? [[key, String(value)]] : [];
    }),
  );
/** The search text doesn't count. */
export const sameFilters = (a: LeadFilters, b: LeadFilters): boolean => {
  const told = (filters: LeadFilters) => JSON.stringify({ ...cleanFilters(filters), q: undefined });
  return told(a) === told(b);
};

// ---------------------------------------------------------------- views that were saved

export type ViewInput = { name: string; filters: LeadFilters; shared: boolean };
/** `mine`: only such a one can be deleted. */
export type SavedView = ViewInput & { id: string; mine: boolean };
const VIEWS = '/crm/views';
const withoutSearch = ({ q: _, ...filters }: LeadFilters) => filters;
export const fetchViews = (signal?: AbortSignal) => api<SavedView[]>(VIEWS, { signal });
export const saveView = createsRecord({
  kind: 'crm_view',
  of: (_: ViewInput) => 'all',
  list: (_, signal) => fetchViews(signal),
  same: (there, sent) => sameFields(there, { ...sent, filters: withoutSearch(sent.filters) }),
  send: ({ filters, ...body }, signal) =>
    post<SavedView>(VIEWS, { ...body, filters: withoutSearch(filters), columns: [] }, { signal }),
});
const remove = deletesRecord('crm_view_deletion', (_, signal) => fetchViews(signal), VIEWS);
export const deleteView = (id: string) => remove({ id });

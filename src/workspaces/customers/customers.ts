/*
 * Holds the server calls about customers, their agents and their portal users. Reads and simple
 * changes go straight to the server, while creating and assigning are described to `createsRecord`
 * and `changesState` as sets of small functions: what identifies the attempt, how to read the
 * present state, and how to tell that the change is already there. That lets a request whose
 * answer got lost be recognised instead of made twice. The list and its export build their query
 * in one place, so both show the same customers.
 */
import { api, del, fetchAllPages, MAX_PAGE, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { fetchSettings } from '@/core/company/settings';
import { pathId, query } from '@/core/paths';
import { codeText } from '@/i18n/codeText';
import { joined } from '@/ui/format';
import { keepDigits } from '@/ui/numbers';
import { type CustomerLookupRow, lookupCustomers } from './lookup';
import type {
  AssignExpeditor,
  BusinessCard,
  CustomerAssignment,
  CustomerInput,
  CustomerListFilters,
  CustomerProfile,
  CustomerRow,
  ExpeditorOption,
  PortalAccess,
  PortalInvitation,
  PortalUser,
} from './records';

const one = (id: string) => `/customers/${pathId(id)}`;
/**
 * Compares what `keepDigits` leaves of each, so two ways of writing one number still agree; a
 * missing number counts as empty text.
 */
const samePhone = (a: string | null | undefined, b: string) => keepDigits(a ?? '') === keepDigits(b);

export const CUSTOMERS_IMPORT_PATH = '/customers/import';
export const CUSTOMERS_TEMPLATE_PATH = '/customers/import-template.xlsx';

// ---------------------------------------------------------------- customers

/** Every customer; there may be 50,000, so `keep` says what is kept of each page. */
export const fetchCustomers = <K = CustomerRow>(keep?: (rows: CustomerRow[]) => K[]) =>
  fetchAllPages<CustomerRow, K>('/customers?with_balance=1', MAX_PAGE, keep);

/** The query that a list and its export share. */
export function customerListQs(f: CustomerListFilters): string {
  // Tier and view are left out of the query when they are 'all', whereas debt, last purchase and
  // terms send that word.
  const some = (value?: string | null) => (value === 'all' ? null : value);
  // `slice(1)` takes off the leading '?', since the callers write their own and append further
  // parameters.
  return query({
    status: f.status,
    debt: f.debt || 'all',
    last_purchase: f.last_purchase || 'all',
    terms: f.terms || 'all',
    sort: 'name',
    q: f.q?.trim(),
    tier: some(f.tier),
    expeditor: f.expeditor,
    region: f.region,
    business: f.business,
    branch_type: f.branch_type,
    price_list: f.price_list,
    view: some(f.view),
  }).slice(1);
}

/**
 * `offset` counts rows, not pages: the third page of 50 starts at 100.
 */
export const listCustomersPage = (filters: CustomerListFilters, offset: number, limit = 50) =>
  api<PageResult<CustomerRow>>(`/customers?${customerListQs(filters)}&limit=${limit}&offset=${offset}`);
export const customersExportPath = (filters: CustomerListFilters) =>
  `/customers/export.xlsx?${customerListQs(filters)}`;

export const fetchCustomerProfile = (id: string) => api<CustomerProfile>(one(id));
/**
 * After a lost answer the phone is looked up again: `list` fetches the candidates and `same` picks
 * out the one that was meant.
 */
const createCustomer = createsRecord({
  kind: 'customer',
  of: ({ phone }: CustomerInput) => ({ id: 'new', phone }), // corrected after a lost answer, it is still the same customer
  // Lookup rows carry `customer_id`, so `id` is added for the helper.
  list: async ({ phone }, signal) =>
    (await lookupCustomers(phone, 'any', undefined, signal)).map((row) => ({ ...row, id: row.customer_id })),
  // The phone alone is not enough: a row with the same number under another name is a different
  // customer.
  same: (row, { phone, name }) => row.name === name && samePhone(row.phone, phone),
  send: (input, signal) => post<unknown>('/customers', input, { signal }),
});
/**
 * With an id the input goes to that record by `put`; without one, as for a new customer in the
 * form, it goes through `createCustomer`.
 */
export const saveCustomer = savesRecord(createCustomer, (id, input) => put(one(id), input));
export const setCustomerArchived = (id: string, action: 'archive' | 'activate') => post<void>(`${one(id)}/${action}`);
export const fetchBusinessCard = (id: string) => api<BusinessCard>(`${one(id)}/business-card`);
export const bulkSetExpeditor = (customerIds: string[], expeditorId: string | null) =>
  post<{ updated: number }>('/customers/bulk-expeditor', { customer_ids: customerIds, expeditor_id: expeditorId });

// ---------------------------------------------------------------- what the lists and forms choose from

export const fetchRegionNames = async () => (await api<{ regions: string[] }>('/regions')).regions;
export const fetchExpeditorOptions = () => api<ExpeditorOption[]>('/customer-assignments/expeditor-options');
/**
 * Compared with true, so a setting that is absent counts as off.
 */
export const fetchBranchesSetting = async () => (await fetchSettings()).customer_branches_enabled === true;
export const fetchListBusinesses = () => api<CustomerLookupRow[]>('/customers/lookup?business_only=1&limit=50');
export const fetchListBranchTypes = () => api<{ id: string; name: string }[]>('/branch-types');

// ---------------------------------------------------------------- the agents' customers

export const fetchAssignExpeditors = () => api<AssignExpeditor[]>('/customer-assignments/expeditors');
export const fetchAssignments = (agentId: string, signal?: AbortSignal) =>
  api<CustomerAssignment[]>(`/customer-assignments${query({ expeditor_user_id: agentId })}`, { signal });
type Assignment = { agentId: string; customerId: string; reassign?: boolean };
/**
 * What assigning and unassigning have in common: the key and the way to read the state. They
 * differ in the state they aim for and in the request.
 */
const assignment = {
  decides: false,
  // `reassign` stays out of the key, so asking again with a takeover is still the same change for
  // that customer and agent.
  of: ({ agentId, customerId }: Assignment) => ({ id: customerId, agentId }),
  // False for a customer of another agent just as for one without an agent.
  read: async ({ id, agentId }: { id: string; agentId: string }, signal: AbortSignal) =>
    (await fetchAssignments(agentId, signal)).some((row) => row.customer_id === id),
};
/** Refused with 409 for another agent's customer, unless `reassign` says to take it over. */
export const assignCustomer = changesState({
  ...assignment,
  kind: 'customer_assigned',
  reached: (isHis) => isHis === true,
  send: ({ agentId, customerId, reassign = false }: Assignment, signal) =>
    post<void>('/customer-assignments', { expeditor_user_id: agentId, customer_id: customerId, reassign }, { signal }),
});
export const unassignCustomer = changesState({
  ...assignment,
  kind: 'customer_unassigned',
  // Reached as soon as the customer is missing from this agent's list, even if another agent has
  // him by now.
  reached: (isHis) => isHis === false,
  // The path names only the customer; `agentId` serves the key and the reading of the state.
  send: ({ customerId }: Assignment, signal) =>
    del<void>(`/customer-assignments/${pathId(customerId)}`, undefined, { signal }),
});

// ---------------------------------------------------------------- the customer's people in the portal

const portal = (id: string, user?: string) => `${one(id)}/portal-users${user ? `/${pathId(user)}` : ''}`;
export const fetchPortalAccess = (id: string, signal?: AbortSignal) => api<PortalUser[]>(portal(id), { signal });
/** A new one-time password; an inactive user becomes active again. */
export const resetPortalUser = (id: string, user: string) => post<PortalAccess>(`${portal(id, user)}/reset-password`);
export const deactivatePortalUser = (id: string, user: string) => del<void>(portal(id, user));

const addPortalUser = createsRecord({
  kind: 'portal_user',
  // What `of` returns is handed to `list`, so here it must be the bare id that `fetchPortalAccess`
  // takes.
  of: ({ customer }: PortalInvitation & { customer: string }) => customer,
  list: fetchPortalAccess,
  // The name is not compared. The same phone in another role counts as a different user.
  same: (user, { phone, portal_role }) => samePhone(user.phone, phone) && user.portal_role === portal_role,
  name: (user) => joined(user.phone, codeText('portal.role_', user.portal_role)),
  // `customer` belongs in the path and is taken out of the body.
  send: ({ customer, ...invitation }, signal) => post<PortalAccess>(portal(customer), invitation, { signal }),
});
/** Gives the one-time password. One that got lost with its answer is replaced by a new one. */
export async function invitePortalUser(
  customer: string,
  { phone, name, portal_role }: PortalInvitation,
): Promise<PortalAccess> {
  // A blank name is sent as null, not as empty text.
  const made = await addPortalUser({ customer, phone: phone.trim(), name: name?.trim() || null, portal_role });
  // An answer with `temp_password` comes from a creation that went through and is returned as it
  // is. A user recognised in the list carries no password; a new one is made only while
  // `must_change_password` still holds, because a reset would take away a password the user has
  // already chosen.
  if ('temp_password' in made || !('must_change_password' in made) || !made.must_change_password) return made;
  return resetPortalUser(customer, made.id);
}

/** By name or phone; without a text the first forty. */
export const searchPayCustomers = async (text: string) =>
  (await api<PageResult<CustomerRow>>(`/customers${query({ with_balance: 1, limit: 40, q: text.trim() })}`)).items;

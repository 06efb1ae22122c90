import { create } from 'zustand';
import { deleteItem, getItem, setItem } from '@/platform/secureStore';
import type { Amount } from './amount';
import { type ApiOptions, bodyOf, NoAnswerError, parseAnswer, refusalOf, request, writes } from './api';
import { changesState, createsRecord, sameGoods } from './booked';
import { pathId, query } from './paths';
import { queue } from './queue';
import { serverUrl } from './server';

const KEY = 'kesta_portal_token';

export type PortalRole = 'viewer' | 'editor' | 'admin';
export type PortalMe = {
  phone: string;
  name: string | null;
  perms: string[];
  portal_role: PortalRole;
  customer_user_id: string;
  must_change_password: boolean;
};
export type PortalSoldRow = {
  date: string;
  doc_no: string;
  product_name: string;
  qty: Amount;
  unit_price: Amount;
  amount: Amount;
};
export type PortalSummary = {
  debt: Amount;
  deposit: { qty: Amount; value: Amount };
  month: { from: string; name: string; sales: Amount; approved_pending: { count: number; total: Amount } | null };
  payments_pending_confirm: number;
  sold_from_deposit: PortalSoldRow[];
  sold_since_last_login: PortalSoldRow[];
  prev_login_at: string | null;
};
export type PortalOrderLine = {
  product_id: string;
  product_name: string;
  qty: Amount;
  unit_price: Amount;
  line_total: Amount;
};
export type PortalOrder = {
  id: string;
  doc_no: string | null;
  status: string;
  total: Amount;
  created_at: string;
  decided_at: string | null;
  handed_at: string | null;
  received_at: string | null;
  expeditor_name: string | null;
  reject_reason: string | null;
  can_cancel?: boolean;
  lines: PortalOrderLine[];
};
export type PortalInvoiceRow = {
  id: string;
  doc_no: string | null;
  amount: Amount;
  paid_amount: Amount;
  outstanding: Amount;
  status: string;
};
export type PortalPayment = {
  id: string;
  doc_ref: string;
  date: string;
  method: string;
  expeditor_name: string | null;
  amount: Amount;
  status: string;
  confirmed_at: string | null;
};
export type PortalCatalogItem = {
  product_id: string;
  name: string;
  price: Amount;
  currency?: string;
  unit: string;
  image_url: string | null;
  available_qty: Amount | null;
};
export type PortalDepositRow = {
  store_id: string;
  store_name: string;
  product_id: string;
  product_name: string;
  on_hand: Amount;
  unit_price: Amount;
  value: Amount;
};
export type PortalUser = {
  id: string;
  phone: string;
  name: string | null;
  portal_role: PortalRole;
  is_active: boolean;
  temp_password?: string;
};

type PortalState = {
  token: string | null;
  me: PortalMe | null;
  hydrated: boolean;
  welcomePending: boolean;
  restore: () => Promise<void>;
  setToken: (token: string) => Promise<void>;
  setMe: (me: PortalMe) => void;
  dismissWelcome: () => void;
  /** With `only`, nothing happens once another token is held. */
  clear: (only?: string) => Promise<void>;
};

// One after another: a refusal of the old token must not delete the new one that is just being stored.
const inTurn = queue();

/** The session of a trade customer in the company's portal. */
export const usePortalStore = create<PortalState>()((set, get) => ({
  token: null,
  me: null,
  hydrated: false,
  welcomePending: false,
  restore: async () => {
    const token = await getItem(KEY).catch(() => null);
    set({ token, hydrated: true });
  },
  setToken: (token) =>
    inTurn(async () => {
      await setItem(KEY, token);
      set({ token, welcomePending: true });
    }),
  setMe: (me) => set({ me }),
  dismissWelcome: () => set({ welcomePending: false }),
  clear: (only) =>
    inTurn(async () => {
      if (only !== undefined && get().token !== only) return;
      await deleteItem(KEY);
      set({ token: null, me: null, welcomePending: false });
    }),
}));

export const portalCan = (me: PortalMe | null, permission: string) => me?.perms?.includes(permission) ?? false;

/** Every call of the portal. A refused session ends at once; it cannot be renewed. */
export async function portalApi<T = unknown>(path: string, options: ApiOptions = {}): Promise<T> {
  const { auth = true, ...init } = options;
  const { token } = usePortalStore.getState();
  const headers = { ...init.headers };
  if (init.body) headers['Content-Type'] ??= 'application/json';
  if (auth && token) headers.Authorization = `Bearer ${token}`;

  const response = await request(serverUrl(`/portal${path}`), { ...init, headers }).catch((e): never => {
    throw new NoAnswerError(e);
  });
  if (response.status === 401 && auth && token) await usePortalStore.getState().clear(token);
  if (response.status === 204) return undefined as T;
  const text = await bodyOf(response);
  if (response.ok) return parseAnswer(text);
  throw refusalOf(response, text);
}

const { post, put, patch } = writes(portalApi);
const signIn = <T>(path: string, body: object) => post<T>(path, body, { auth: false });

export const portalLogin = (phone: string, password: string) =>
  signIn<{ access_token: string }>('/auth/login', { phone, password });
export const portalOtpRequest = (phone: string) => signIn<{ challenge_id: string }>('/auth/otp/request', { phone });
export const portalOtpVerify = (challenge_id: string, code: string) =>
  signIn<{ access_token: string }>('/auth/otp/verify', { challenge_id, code });

export const fetchPortalMe = () => portalApi<PortalMe>('/me');
export const changePortalPassword = (current_password: string, new_password: string) =>
  post('/auth/change-password', { current_password, new_password });
export const fetchPortalSummary = () => portalApi<PortalSummary>('/summary');

export type PortalOrderInput = { lines: { product_id: string; qty: number }[] };
export const fetchPortalOrders = () => portalApi<PortalOrder[]>('/orders');
export const fetchPortalOrder = (id: string, signal?: AbortSignal) =>
  portalApi<PortalOrder>(`/orders/${pathId(id)}`, { signal });

const me = () => usePortalStore.getState().me?.customer_user_id ?? '';
export const createPortalOrder = createsRecord({
  kind: 'portal_order',
  decides: true,
  of: (_: PortalOrderInput) => me(),
  list: fetchPortalOrders,
  same: (there, order) => sameGoods(there.lines, order.lines),
  send: (order, signal) => post<PortalOrder>('/orders', order, { signal }),
});
export const editPortalOrder = changesState({
  kind: 'portal_order_edit',
  decides: true,
  of: ({ id }: PortalOrderInput & { id: string }) => id,
  read: fetchPortalOrder,
  reached: (order, sent) => sameGoods(order?.lines, sent.lines),
  send: ({ id, lines }, signal) => put<PortalOrder>(`/orders/${pathId(id)}`, { lines }, { signal }),
});
export const cancelPortalOrder = changesState({
  kind: 'portal_order_cancel',
  decides: false,
  of: (id: string) => id,
  read: fetchPortalOrder,
  reached: (order) => order?.status === 'cancelled',
  send: (id, signal) => post<unknown>(`/orders/${pathId(id)}/cancel`, undefined, { signal }),
});

export const fetchPortalInvoices = () =>
  portalApi<{ rows: PortalInvoiceRow[]; total_outstanding: Amount }>('/invoices');
export const fetchPortalPayments = (status = 'all', signal?: AbortSignal) =>
  portalApi<PortalPayment[]>(`/payments${query({ status })}`, { signal });
export const confirmPortalPayment = changesState({
  kind: 'portal_payment_confirm',
  decides: true,
  of: (id: string) => id,
  read: async (id, signal) => (await fetchPortalPayments('all', signal)).find((payment) => payment.id === id),
  reached: (payment) => payment?.status === 'confirmed',
  send: (id, signal) => post<PortalPayment>(`/payments/${pathId(id)}/confirm`, undefined, { signal }),
});

export const fetchPortalCatalog = () => portalApi<PortalCatalogItem[]>('/catalog');
export const fetchDeposit = () => portalApi<PortalDepositRow[]>('/deposit-stock');
export const fetchDepositTotals = () => portalApi<{ qty: Amount; value: Amount }>('/deposit-stock/totals');

export const fetchPortalUsers = (signal?: AbortSignal) => portalApi<PortalUser[]>('/users', { signal });
type NewPortalUser = { phone: string; name: string | null; portal_role: PortalRole };
const addUser = createsRecord({
  kind: 'portal_colleague',
  of: (_: NewPortalUser) => me(),
  list: (_, signal) => fetchPortalUsers(signal),
  same: (there, { phone, name, portal_role }) =>
    there.phone.replace(/\D/g, '') === phone.replace(/\D/g, '') &&
    (there.name ?? '') === (name ?? '') &&
    there.portal_role === portal_role,
  send: async (user, signal) => ({ made: await post<PortalUser>('/users', user, { signal }) }),
});
export const updatePortalUser = (
  id: string,
  change: { portal_role: PortalRole } | { is_active: boolean } | { reset_password: true },
) => patch<{ temp_password?: string }>(`/users/${pathId(id)}`, change);
/** A one-time password that got lost with its answer is replaced by a new one. */
export async function createPortalUser(user: NewPortalUser): Promise<PortalUser> {
  const added = await addUser(user);
  if ('made' in added) return added.made;
  return { ...added, ...(await updatePortalUser(added.id, { reset_password: true })) };
}

import { router } from 'expo-router';
import { create } from 'zustand';
import * as phone from '@/platform/push';
import { isOpenNow } from './access';
import { ApiError, api, del, post } from './api';
import { useFeaturesStore } from './features';
import { pathId, query } from './paths';
import { type Claims, hasPerm, isExpeditor, useAuthStore } from './session';
import { SIGN_OUT_LIMIT, timeLimit, within } from './timeLimit';

// ---------------------------------------------------------------- server calls

export const registerPushDevice = (token: string, provider: string, platform: string, environment?: string) =>
  post('/me/push-devices', { token, provider, platform, environment });
export const releasePushDevice = (token: string, signal?: AbortSignal) =>
  post('/push-devices/release', { token }, { auth: false, signal });
export const unregisterPushDevice = (token: string, signal?: AbortSignal) =>
  del(`/me/push-devices/${pathId(token)}`, undefined, { signal });

export type NotificationCategory = 'order_control' | 'other';
export type UserNotification = {
  id: string;
  kind: string;
  category: NotificationCategory;
  title: string;
  body?: string | null;
  created_at: string;
  read_at: string | null;
  data: PushData;
};

export const fetchNotifications = ({
  limit = 50,
  offset = 0,
  category,
}: {
  limit?: number;
  offset?: number;
  category?: NotificationCategory;
} = {}) => api<{ rows: UserNotification[]; unread: number }>(`/me/notifications${query({ limit, offset, category })}`);
export const fetchUnreadCount = () => api<{ unread: number }>('/me/notifications/unread-count');
export const markNotificationRead = (id: string) => post(`/me/notifications/${pathId(id)}/read`);
export const markAllNotificationsRead = (category?: NotificationCategory) =>
  post<{ unread: number }>(`/me/notifications/read-all${query({ category })}`);

// ---------------------------------------------------------------- the counters on badges

type OrderControlState = {
  late: number;
  unread: number;
  refreshLate: () => Promise<void>;
  refreshUnread: () => Promise<void>;
  setUnread: (count: number) => void;
  reset: () => void;
};

const showBadge = (count: number) => void phone.setBadge(Math.max(count, 0)).catch(() => {});
const user = () => useAuthStore.getState().claims?.sub;

export const fetchReorderCounters = async () =>
  (await api<{ counters: { late: number } }>('/reorder/customers?limit=1')).counters;

/** Customers whose reorder is late, and the user's unread notifications. */
export const useOrderControlStore = create<OrderControlState>()((set) => ({
  late: 0,
  unread: 0,
  refreshLate: async () => {
    const asked = user();
    const counters = await fetchReorderCounters().catch(() => null);
    if (counters && user() === asked) set({ late: counters.late });
  },
  refreshUnread: async () => {
    const asked = user();
    const answer = await fetchUnreadCount().catch(() => null);
    if (!answer || user() !== asked) return;
    set({ unread: answer.unread });
    showBadge(answer.unread);
  },
  setUnread: (count) => {
    set({ unread: Math.max(count, 0) });
    showBadge(count);
  },
  reset: () => {
    set({ late: 0, unread: 0 });
    showBadge(0);
  },
}));

// ---------------------------------------------------------------- registration of this phone

export type PushState = 'idle' | 'registered' | 'denied' | 'unavailable' | 'simulator' | 'error';

export const usePushStore = create<{ state: PushState; token: string | null }>()(() => ({
  state: 'idle',
  token: null,
}));

// What the server last took from this phone. The store forgets its token at every failed renewal, the server does not.
let known: string | null = null;
let stopTokens: (() => void) | null = null;

const settle = (state: PushState, token: string | null = null) => {
  usePushStore.setState({ state, token });
  return state;
};

async function register(token: string) {
  const session = useAuthStore.getState().accessToken;
  try {
    await registerPushDevice(token, 'fcm', 'android');
    known = token;
  } catch (e) {
    known ??= token; // the server may have it from an earlier start
    throw e;
  } finally {
    if (session && !useAuthStore.getState().accessToken) await release(); // signed out while the server took it
  }
}

async function release() {
  const token = known;
  known = null;
  if (token) await releaseToken(token);
}

async function releaseToken(token: string) {
  const tell = (call: typeof releasePushDevice) => timeLimit(SIGN_OUT_LIMIT, (signal) => call(token, signal));
  try {
    await tell(releasePushDevice);
  } catch (e) {
    if (e instanceof ApiError && e.status === 404) await tell(unregisterPushDevice).catch(() => {});
  }
}

export async function registerForPush(): Promise<PushState> {
  try {
    await phone.createChannel('default', 'Tarquen ERP');
    let permission = await phone.getPermission();
    if (!permission.granted && permission.canAsk) permission = await phone.askPermission();
    if (!permission.granted) return settle('denied');
    let token: string;
    try {
      token = await phone.getDeviceToken();
    } catch {
      return settle(phone.isDevice() ? 'unavailable' : 'simulator');
    }
    await register(token);
    if (!useAuthStore.getState().accessToken) return settle('idle');
    stopTokens?.();
    stopTokens = phone.onToken((next) => {
      if (!next || next === usePushStore.getState().token) return;
      register(next).then(
        () => useAuthStore.getState().accessToken && settle('registered', next),
        () => {}, // the old token may still work
      );
    });
    return settle('registered', token);
  } catch {
    return settle('error');
  }
}

/** For who comes back from the phone's settings: notifications may be allowed by now. */
export async function registerIfAllowed() {
  if (usePushStore.getState().state !== 'denied') return;
  const { granted } = await phone.getPermission().catch(() => ({ granted: false }));
  if (granted) await registerForPush();
}

export async function unregisterForPush() {
  stopTokens?.();
  stopTokens = null;
  settle('idle');
  await release();
}

/** Gives up a token that a user left registered who is no longer signed in on this phone. */
export async function releaseIfSignedOut() {
  if (useAuthStore.getState().accessToken) return;
  try {
    if (!(await phone.getPermission()).granted) return;
    const token = await phone.getDeviceToken();
    if (token) await releaseToken(token);
  } catch {
    // tried again at the next start
  }
}

phone.showWhileOpen();
useAuthStore.subscribe((now, before) => {
  if (before.accessToken && !now.accessToken) unregisterForPush();
});

// ---------------------------------------------------------------- from a notification to its screen

export type PushData = Partial<
  Record<'type' | 'notification_id' | 'customer_id' | 'task_id' | 'order_id' | 'status' | 'id' | 'lead_id', unknown>
>;
export type PushContext = { orderControl: boolean; field: boolean; courier: boolean; delivery: boolean };

export const canOrderControl = (claims: Claims | null) =>
  hasPerm(claims, 'customers.reorder.view', 'customers.reorder.own');
export const canOrderControlAll = (claims: Claims | null) => hasPerm(claims, 'customers.reorder.view');

export function pushContext(): PushContext {
  const { claims } = useAuthStore.getState();
  const { moduleRoutes } = useFeaturesStore.getState();
  return {
    orderControl: canOrderControl(claims),
    field: moduleRoutes ? moduleRoutes.includes('/field') : isExpeditor(claims),
    courier: moduleRoutes?.includes('/courier') ?? false,
    delivery: hasPerm(claims, 'delivery.dispatch', 'delivery.reports'),
  };
}

/** The screen that a notification is about, for a user who may open it. */
export function routeForPush(data: PushData | null | undefined, context: PushContext): string | null {
  const field = (name: keyof PushData) => {
    const value = data?.[name];
    return typeof value === 'string' && value !== '' ? value : null;
  };
  const part = (name: keyof PushData) => {
    const value = field(name);
    return value === null || value === '.' || value === '..' ? null : encodeURIComponent(value);
  };
  const customer = (suffix = '') => {
    const id = part('customer_id');
    if (!id) return null;
    return context.orderControl ? `/order-control/${id}${suffix}` : context.field ? `/field/${id}` : null;
  };
  const order = () => (part('order_id') ? `/field/orders/${part('order_id')}` : null);
  const payment = (kind: string) => (part('id') ? `/field/payment?id=${part('id')}&kind=${kind}` : null);

  switch (field('type')) {
    case 'reorder_summary':
      return context.orderControl ? '/order-control?status=late' : null;
    case 'reorder_late':
    case 'reorder_task_opened':
      return customer();
    case 'reorder_task':
      return customer(part('task_id') ? `?task=${part('task_id')}` : '');
    case 'reorder_order_arrived':
      return (context.field ? order() : null) ?? customer();
    case 'tax_deadline':
      return '/manage/finance/tax';
    case 'route_order_added':
    case 'route_order_removed':
    case 'route_changed':
      return context.courier ? '/courier' : null;
    case 'courier_departed':
    case 'courier_location_lost':
      return context.delivery ? '/manage/delivery/live' : null;
    case 'delivery_delivered':
    case 'delivery_returned':
    case 'courier_day_finished':
      return context.delivery ? '/manage/delivery/dispatch' : null;
    case 'sales_order':
      return field('status') === 'handed_to_expeditor' ? '/field/handed' : order();
    case 'field_payment':
      return payment('request');
    case 'customer_payment':
      return payment('payment');
    case 'payment_change':
      return payment('change');
    case 'crm_digest':
      return '/crm';
    case 'crm_new_lead':
      return part('lead_id') ? `/crm/lead/${part('lead_id')}` : '/crm/leads';
    default:
      return null;
  }
}

export async function markRead(id: string) {
  if (!id) return;
  try {
    await markNotificationRead(id);
    await useOrderControlStore.getState().refreshUnread();
  } catch {
    // it stays unread, and is marked when it is opened again
  }
}

const WAIT_FOR_WORKSPACES = 10_000;

/** Opens what a tapped notification is about. One that has started the app waits until the workspaces are known. */
export async function openTapped(data: PushData) {
  if (!routeForPush(data, pushContext())) {
    await within(WAIT_FOR_WORKSPACES, useFeaturesStore.getState().refresh());
  }
  openNotification(data, undefined, 'push');
}

/** Opens what a notification is about and marks it read; false when there is nothing to open for this user. */
export function openNotification(data: PushData | null, id?: string, source: 'list' | 'push' = 'list'): boolean {
  markRead(id ?? (typeof data?.notification_id === 'string' ? data.notification_id : ''));
  const route = routeForPush(data, pushContext());
  if (!route || !isOpenNow(route)) return false;
  const ofCustomer = /^\/order-control\/[^/?]+(\?|$)/.test(route);
  const target = ofCustomer ? `${route}${route.includes('?') ? '&' : '?'}from=notifications` : route;
  setTimeout(() => {
    if (ofCustomer && source === 'push') router.push('/notifications' as never); // "back" leads to the inbox
    router.push(target as never);
  });
  return true;
}

import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { addDays } from '@/ui/days';

// Customers who should order again: when, how late they are, and who is told.

export const REORDER_STATUSES = ['late', 'due', 'normal', 'no_interval'] as const;
export type ReorderStatus = (typeof REORDER_STATUSES)[number];
export const ALERT_KINDS = [
  ...['single', 'summary', 'assign', 'snooze', 'snooze_ended', 'task_opened', 'order_arrived'],
] as const;

type Watched = {
  customer_id: string;
  name: string;
  district: string | null;
  expeditor_id: string | null;
  expeditor_name: string | null;
  phone: string | null;
  status: ReorderStatus;
  days_late: number;
  expected_date: string | null;
  last_order_date: string | null;
  /** How much of the interval has passed; may be above 1. */
  interval_progress: number | null;
  snoozed_until: string | null;
  avg_order_amount: Amount | null;
  debt: Amount;
};
export type ReorderRow = Watched & {
  shop_names: string[];
  interval_days: number | null;
  alert_enabled: boolean;
  /** Who has been asked to call. */
  task_expeditor_name: string | null;
};
export type ReorderCounters = Record<ReorderStatus, number>;
/** The status does not narrow the counters. */
export type ReorderList = { rows: ReorderRow[]; counters: ReorderCounters; today: string };

export type ReorderSettings = {
  interval_days: number | null;
  interval_source: 'manual' | 'suggested' | null;
  /** Days after the expected date before the customer is late. */
  tolerance_days: number;
  alert_enabled: boolean;
  notify_manager: boolean;
  notify_expeditor: boolean;
  /** Null: told once. */
  repeat_every_days: number | null;
};
export type ReorderTask = {
  id: string;
  note: string | null;
  created_by_name: string | null;
  created_at: string;
  expeditor_name: string | null;
  opened_at: string | null;
};
export type AlertLogEntry = {
  kind: string;
  sent_at: string;
  until?: string | null;
  /** For a "snooze" without `until`: how many days. */
  days_late?: number | null;
  by_name?: string | null;
  reason?: string | null;
};
export type ReorderCustomer = Watched & {
  customer_no: string | null;
  today: string;
  /** Null after fewer than three orders. */
  suggested_interval: number | null;
  /** Days between the orders, the latest last. */
  gaps: number[];
  order_dates: string[];
  alert_log: AlertLogEntry[];
  open_task: ReorderTask | null;
  settings: ReorderSettings;
  explain: {
    last_order_date: string | null;
    days_since_last: number;
    interval_days: number | null;
    expected_date: string | null;
    tolerance_days: number;
    days_late: number;
  };
};

export type ReorderFilter = {
  status?: ReorderStatus | null;
  q?: string;
  expeditor_id?: string | null;
  district?: string | null;
};

const PATH = '/reorder/customers';
const one = (id: string) => `${PATH}/${pathId(id)}`;

/** Five hundred at most. */
export const fetchReorderList = ({ status, q = '', expeditor_id, district }: ReorderFilter = {}) =>
  api<ReorderList>(PATH + query({ limit: 500, status, q: q.trim(), expeditor_id, district }));
export const fetchReorderCustomer = (id: string, signal?: AbortSignal) => api<ReorderCustomer>(one(id), { signal });
/** What is left out stays. */
export const saveReorderSettings = (id: string, changes: Partial<ReorderSettings>) => put<unknown>(one(id), changes);

/** 0 days end it. */
export type Snooze = ({ days: number } | { until: string }) & { reason?: string };
const snooze = changesState({
  kind: 'reorder_snooze',
  decides: false,
  of: ({ id }: { id: string; body: Snooze }) => id,
  read: fetchReorderCustomer,
  reached: (customer, { body }) => {
    if (!customer) return false;
    const end = 'until' in body ? body.until : body.days > 0 ? addDays(customer.today, body.days) : null;
    return customer.snoozed_until === end;
  },
  send: ({ id, body }, signal) => post<ReorderCustomer>(`${one(id)}/snooze`, body, { signal }),
});
export const snoozeReorder = (id: string, body: Snooze) => snooze({ id, body });

/** `to`, the expeditor's name, only serves to find the task again. */
type Assignment = { customer: string; to: string | null; body: { expeditor_id: string; note?: string } };
const assign = createsRecord({
  kind: 'reorder_task',
  of: ({ customer }: Assignment) => customer,
  list: async (customer, signal) => {
    const { open_task } = await fetchReorderCustomer(customer, signal);
    return open_task ? [open_task] : [];
  },
  same: (task, { to, body }) => task.expeditor_name === to && (task.note ?? '') === (body.note ?? ''),
  name: (task) => task.expeditor_name ?? '',
  send: ({ customer, body }, signal) => post<unknown>(`${one(customer)}/assign-expeditor`, body, { signal }),
});
/** Asks an expeditor to call the customer. */
export const assignReorderToExpeditor = (assignment: Assignment) => assign(assignment);
export const markTaskOpened = (task: string) => post<unknown>(`/reorder/tasks/${pathId(task)}/opened`);
/** The server looks for late customers at once. */
export const reorderRunNow = () => post<unknown>('/reorder/run-now');

export const ALERT_MODES = ['both', 'summary', 'single'] as const;
export type AlertPreferences = {
  enabled: boolean;
  mode: (typeof ALERT_MODES)[number];
  /** HH:MM in Baku. */
  summary_time: string | null;
  send_sunday: boolean;
  sound: boolean;
  /** False: the user's role gets none. */
  can_receive: boolean;
  run_now_enabled: boolean;
  /** "all": the user watches every customer. */
  scope: string;
};
const PREFERENCES = '/me/reorder-alert-preferences';
export type AlertChoice = Pick<AlertPreferences, 'enabled' | 'mode' | 'send_sunday' | 'sound'> & {
  summary_time?: string;
};
export const fetchAlertPrefs = () => api<AlertPreferences>(PREFERENCES);
export const saveAlertPrefs = (choice: AlertChoice) => put<unknown>(PREFERENCES, choice);

import { useTranslation } from 'react-i18next';
import { useFeaturesStore } from '@/core/features';
import { telUrl } from '@/core/phone';
import { isExpeditor, useAuthStore } from '@/core/session';
import { openLink } from '@/platform/links';
import { addDays } from '@/ui/days';
import { fmtDate, joined } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';
import {
  ALERT_KINDS,
  type AlertLogEntry,
  type ReorderCustomer,
  type ReorderSettings,
  type ReorderStatus,
} from '../orderControl';

export const REORDER_TONE: Record<ReorderStatus, Tone> = {
  late: 'red',
  due: 'orange',
  normal: 'green',
  no_interval: 'grey',
};

type Shown = Pick<ReorderCustomer, 'status' | 'days_late' | 'expected_date'>;

/** What the status of a customer is called, seen from the server's day. */
export function useReorderLabel() {
  const { t } = useTranslation();
  return ({ status, days_late, expected_date }: Shown, today: string): string => {
    if (status === 'late') return t('custreorder.st_late', { count: days_late });
    if (status === 'normal') return t('custreorder.st_normal');
    if (status !== 'due') return t('custreorder.st_no_interval');
    if (expected_date === today) return t('custreorder.st_due_today');
    return t(expected_date === addDays(today, 1) ? 'custreorder.st_due_tomorrow' : 'custreorder.st_due_past');
  };
}

export const callCustomer = (phone: string) => openLink(telUrl(phone));

/** Where an order for the customer begins: in the field, for those who work there. */
export function orderRouteFor(customer: string, name: string) {
  const { moduleRoutes } = useFeaturesStore.getState();
  const inField = moduleRoutes ? moduleRoutes.includes('/field') : isExpeditor(useAuthStore.getState().claims);
  return inField
    ? ({ pathname: '/field/order', params: { customer, name } } as const)
    : ({ pathname: '/manage/customers/[id]', params: { id: customer } } as const);
}

// ---------------------------------------------------------------- what people have been told

type AlertKind = (typeof ALERT_KINDS)[number];
const KIND_ICON: Record<AlertKind, IconName> = {
  single: 'bell-alert-outline',
  summary: 'weather-sunset-up',
  assign: 'account-arrow-right-outline',
  snooze: 'bell-sleep-outline',
  snooze_ended: 'bell-ring-outline',
  task_opened: 'eye-check-outline',
  order_arrived: 'cart-check',
};

/** An entry of the alert history in words. */
export function useAlertLogText() {
  const { t } = useTranslation();
  const lengthOf = ({ kind, until, days_late }: AlertLogEntry) => {
    if (kind === 'order_arrived') return null;
    if (kind !== 'snooze') return (days_late ?? 0) > 0 && t('mobile.oc.late_days', { count: days_late ?? 0 });
    if (until) return t('mobile.oc.until_date', { date: fmtDate(until) });
    return days_late ? t('mobile.oc.for_days', { count: days_late }) : null;
  };
  return (entry: AlertLogEntry) => {
    const { by_name, reason } = entry;
    const kind = ALERT_KINDS.find((one) => one === entry.kind);
    return {
      icon: kind ? KIND_ICON[kind] : ('bell-outline' as const),
      title: t(`mobile.oc.kind_${kind ?? 'other'}`),
      detail: joined(lengthOf(entry), by_name, reason && (kind === 'order_arrived' ? reason : `«${reason}»`)) || null,
    };
  };
}

// ---------------------------------------------------------------- the interval and its alerts

export const REPEATS = ['once', '1', '2', '3'] as const;
export type IntervalForm = {
  interval: string;
  /** The one that was taken over from what the system suggests. */
  suggested: string;
  grace: string;
  alerts: boolean;
  manager: boolean;
  expeditor: boolean;
  repeat: (typeof REPEATS)[number];
};

export function intervalForm({ settings }: Pick<ReorderCustomer, 'settings'>): IntervalForm {
  const { interval_days, interval_source, tolerance_days, alert_enabled, notify_manager, notify_expeditor } = settings;
  return {
    interval: String(interval_days ?? ''),
    suggested: interval_source === 'suggested' ? String(interval_days) : '',
    grace: String(tolerance_days ?? 1),
    alerts: alert_enabled,
    manager: interval_days ? notify_manager : true,
    expeditor: interval_days ? notify_expeditor : true,
    repeat: REPEATS.find((one) => one === String(settings.repeat_every_days)) ?? 'once',
  };
}

const inRange = (text: string, least: number, most: number) => {
  const n = /^\d+$/.test(text) ? Number(text) : Number.NaN;
  return n >= least && n <= most ? n : null;
};
const intervalOf = (form: IntervalForm) => inRange(form.interval, 1, 90);
const graceOf = (form: IntervalForm) => inRange(form.grace, 0, 10);
const stepOf = (form: IntervalForm) => (form.repeat === 'once' ? null : Number(form.repeat));

/** What is saved; null while a number is out of its range. An empty interval means that there is none. */
export function intervalChanges(form: IntervalForm): Partial<ReorderSettings> | null {
  const interval_days = intervalOf(form);
  const tolerance_days = graceOf(form);
  if (tolerance_days === null || (interval_days === null && form.interval !== '')) return null;
  return {
    interval_days,
    ...(interval_days !== null && { interval_source: form.interval === form.suggested ? 'suggested' : 'manual' }),
    tolerance_days,
    alert_enabled: form.alerts,
    notify_manager: form.manager,
    notify_expeditor: form.expeditor,
    repeat_every_days: stepOf(form),
  };
}

/** When an alert would come with what is in the form; null when the days can't be told. */
export function alertDays(last: string | null, form: IntervalForm) {
  const n = intervalOf(form);
  const grace = graceOf(form);
  if (!last || n === null || grace === null) return null;
  const expected = addDays(last, n);
  const alert = addDays(expected, grace + 1);
  const step = stepOf(form);
  return { last, n, grace, expected, alert, repeats: step ? [1, 2, 3].map((time) => addDays(alert, time * step)) : [] };
}

// ---------------------------------------------------------------- the time of the morning summary

/** "930" and "9.30" become "09:30"; what is no time stays. */
export const tidyTime = (text: string) =>
  text
    .trim()
    .replace(/^(\d\d?)[:.]?(\d\d)$/, (_, hour: string, minute: string) => `${hour.padStart(2, '0')}:${minute}`);
export const isTime = (text: string) => /^([01]\d|2[0-3]):[0-5]\d$/.test(text);

import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { dayTitle, groupByDay, titledRows } from '@/ui/dayGroups';
import { bakuDay, fmtTime, joined, lower, money } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { numberOf, sumMoney } from '@/ui/numbers';
import { dm } from '@/ui/periods';
import type { Tone } from '@/ui/theme';
import type { ActivityItem, SplitKey, Tab } from '../activity';

type Look = { icon: IconName; tint: Tone };

// ---------------------------------------------------------------- the rows of the journal

const KINDS: Record<ActivityItem['kind'], Look> = {
  order: { icon: 'cart-outline', tint: 'purple' },
  payment: { icon: 'cash', tint: 'green' },
  return: { icon: 'undo-variant', tint: 'orange' },
  deposit_return: { icon: 'package-variant-closed', tint: 'orange' },
  count: { icon: 'clipboard-check-outline', tint: 'blue' },
  customer: { icon: 'account-plus-outline', tint: 'grey' },
};
/** A server may know more kinds than this app. */
export const lookOf = (kind: string): Look =>
  Object.hasOwn(KINDS, kind) ? KINDS[kind as ActivityItem['kind']] : { icon: 'circle-outline', tint: 'grey' };

const TONES: Record<ActivityItem['status'], Tone> = {
  draft: 'grey',
  pending: 'orange',
  to_deliver: 'blue',
  moved: 'orange',
  delivered: 'green',
  accepted: 'green',
  rejected: 'red',
  cancelled: 'red',
};

/** What a payment that was changed says in place of its status. */
const CHANGED: Partial<Record<ActivityItem['status'], string>> = { pending: 's_edit_pending', cancelled: 's_edited' };

const paymentRoute = ({ id, pay_kind }: ActivityItem) =>
  `/field/payment?id=${encodeURIComponent(id)}&kind=${encodeURIComponent(pay_kind || 'payment')}`;

/** The screen with the whole document; null when there is none. */
export function routeOf(item: ActivityItem): string | null {
  const id = encodeURIComponent(item.id);
  switch (item.kind) {
    case 'order':
      return `/field/orders/${id}`;
    case 'payment':
      return paymentRoute(item);
    case 'deposit_return':
      return `/field/request?kind=return&id=${id}`;
    case 'count':
      return `/field/request?kind=settlement&id=${id}`;
    case 'customer':
      return `/field/request?kind=customer&id=${id}`;
    default:
      return item.customer_id ? `/field/${encodeURIComponent(item.customer_id)}` : null;
  }
}

export function badgeOf({ kind, status, edited, reason }: ActivityItem): { label: string; tone: Tone } {
  const changed = kind === 'payment' && edited ? CHANGED[status] : undefined;
  const told = status === 'rejected' || status === 'moved';
  return {
    label: joined(codeText('mobile.activity.', changed || `s_${status}`, status), told && reason),
    tone: Object.hasOwn(TONES, status) ? TONES[status] : 'grey',
  };
}

const kindName = (kind: string) => codeText('mobile.activity.k_', kind);
const methodName = (method: string) => lower(codeText('dist.method.', method));

export const titleOf = ({ doc_no, customer_name, kind }: ActivityItem) =>
  joined(doc_no, customer_name) || kindName(kind);

/** `withDay`: the period has more than one day. */
export function subtitleOf(item: ActivityItem, tab: Tab, withDay: boolean): string {
  const { at, kind, status, method } = item;
  const time = withDay ? `${dm(bakuDay(at))} ${fmtTime(at)}` : fmtTime(at);
  return joined(
    time,
    (tab === 'all' || kind !== tab) && kindName(kind),
    kind === 'payment' && method && methodName(method),
    kind === 'order' && status === 'delivered' && method === 'credit' && lower(i18n.t('mobile.deliver.credit')),
  );
}

export const FILTERS = ['delivered', 'to_deliver', 'pending', 'rejected', 'by_customer'] as const;
/** What the list was narrowed to by a tap on one of its figures. */
export type Filter = (typeof FILTERS)[number] | { id: string; name: string } | null;

export function passes({ kind, status, customer_id }: ActivityItem, filter: Filter): boolean {
  if (filter === null || filter === 'by_customer') return true;
  if (filter === 'delivered') return kind === 'order' && status === 'delivered';
  if (filter === 'to_deliver') return kind === 'order' && (status === 'to_deliver' || status === 'moved');
  if (typeof filter === 'string') return status === filter;
  return customer_id === filter.id;
}

/** The rows under their days. Among payments a day tells how much money came in. */
export function journalRows(items: readonly ActivityItem[], today: string, tab: Tab) {
  const paid = (rows: ActivityItem[]) => {
    const taken = rows.filter(({ kind, status }) => kind === 'payment' && status === 'accepted');
    if (tab !== 'payment' || taken.length === 0) return undefined;
    const amount = money(sumMoney(taken.map((row) => row.amount)));
    return i18n.t('mobile.activity.day_pay', { n: taken.length, amount });
  };
  return titledRows(
    groupByDay(items, ({ at }) => at),
    (day, rows) => dayTitle(day, today, paid(rows)),
  );
}

// ---------------------------------------------------------------- how the sales were settled

export const SPLIT_LOOKS: Record<SplitKey, Look> = {
  cash: { icon: 'cash', tint: 'green' },
  card: { icon: 'credit-card-outline', tint: 'blue' },
  transfer: { icon: 'bank-outline', tint: 'purple' },
  open: { icon: 'clock-outline', tint: 'orange' },
  undelivered: { icon: 'truck-outline', tint: 'grey' },
  old_debt: { icon: 'history', tint: 'grey' },
};
export const splitLabel = (line: SplitKey) =>
  i18n.t(`mobile.activity.s_${line === 'old_debt' ? 'old' : line}` as const);

const WAITING = ['pending', 'to_deliver', 'moved'];

/** What of a row belongs to a line of the split. */
export function partOf({ kind, status, amount, old_part, split }: ActivityItem, line: SplitKey): number {
  if (line === 'undelivered') return kind === 'order' && WAITING.includes(status) ? numberOf(amount) : 0;
  if (line === 'old_debt') return kind === 'payment' ? numberOf(old_part) : 0;
  return numberOf(split?.[line]);
}

/** The time, and whether the row belongs to the line as a whole. */
export function partText(item: ActivityItem, line: SplitKey): string {
  const { at, status, method } = item;
  const time = fmtTime(at);
  if (line === 'undelivered') return joined(time, codeText('mobile.activity.s_', status));
  const whole = numberOf(item.amount);
  const all = partOf(item, line) >= whole - 0.005;
  const amount = money(whole);
  if (line === 'old_debt')
    return joined(
      time,
      method && methodName(method),
      all ? i18n.t('mobile.activity.full_old') : i18n.t('mobile.activity.of_pay', { amount }),
    );
  const full = i18n.t(line === 'open' ? 'mobile.activity.full_open' : 'mobile.activity.full_paid');
  return joined(time, all ? full : i18n.t('mobile.activity.of_sale', { amount }));
}

/** Only orders and payments open from there. */
export const partRoute = (item: ActivityItem) =>
  item.kind === 'order' || item.kind === 'payment' ? routeOf(item) : null;

import { bakuDay } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';
import { ARCHIVE_FILTERS, archiveIcon } from '@/workspaces/archive/archive';
import type { CustomerHistoryItem } from '@/workspaces/customers/summary';

const TYPES = {
  order: ['sales_order'],
  sale: ['sale', 'deposit_sale'],
  payment: ['payment'],
  deposit: ['deposit_placement', 'deposit_transfer'],
  return: ['sale_return', 'deposit_return_request'],
} as const;
type Group = keyof typeof TYPES;
export type HistoryKind = 'all' | Group | 'archive';

const KINDS: HistoryKind[] = ['all', 'order', 'sale', 'payment', 'deposit', 'return'];
const isOld = (row: CustomerHistoryItem) => row.type === 'archive';

/** What the history can be narrowed to. */
export const kindsIn = (rows: readonly CustomerHistoryItem[] | null): HistoryKind[] =>
  rows?.some(isOld) ? [...KINDS, 'archive'] : KINDS;

export function histMatches(row: CustomerHistoryItem, kind: HistoryKind): boolean {
  if (kind === 'all') return true;
  if (kind === 'archive') return isOld(row);
  const types: readonly string[] = isOld(row) ? ARCHIVE_FILTERS[kind] : TYPES[kind];
  return types.includes((isOld(row) ? row.archive_type : row.type) ?? '');
}

const ICONS: Record<string, { icon: IconName; tone: Tone }> = {
  sales_order: { icon: 'cart-outline', tone: 'purple' },
  sale: { icon: 'receipt-text-outline', tone: 'green' },
  deposit_sale: { icon: 'receipt-text-outline', tone: 'green' },
  payment: { icon: 'cash', tone: 'teal' },
  deposit_placement: { icon: 'package-variant', tone: 'blue' },
  deposit_transfer: { icon: 'swap-horizontal', tone: 'blue' },
  sale_return: { icon: 'undo-variant', tone: 'orange' },
  deposit_return_request: { icon: 'undo-variant', tone: 'orange' },
};

export const historyIcon = (row: CustomerHistoryItem) =>
  isOld(row) ? archiveIcon(row.archive_type ?? '') : (ICONS[row.type] ?? { icon: 'file-outline', tone: 'grey' });

export type Event = { id: string; row: CustomerHistoryItem };

/** Events are known by all that they say: one document makes several, even twice the same. */
export function toEvents(rows: readonly CustomerHistoryItem[]): Event[] {
  const times = new Map<string, number>();
  return rows.map((row) => {
    const text = JSON.stringify(row);
    const nth = times.get(text) ?? 0;
    times.set(text, nth + 1);
    return { id: `${nth} ${text}`, row };
  });
}

/** One event with its place in the card of its day; the first one carries the day. */
export type DayRow = Event & { day: string; first: boolean; last: boolean };

/** The events under the days on which they happened in Baku, as their times are shown. */
export function byDay(events: readonly Event[]): DayRow[] {
  const days = events.map(({ row }) => bakuDay(row.at));
  return events.map((event, i) => ({
    ...event,
    day: days[i],
    first: days[i] !== days[i - 1],
    last: days[i] !== days[i + 1],
  }));
}

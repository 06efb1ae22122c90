import { i18n, type Lang } from '@/i18n/i18n';
import { addDays, hourOf, isoDay, readInstant } from '@/ui/days';
import type { CrmActivity } from './records';

// Days and times of the sales work, on the phone's own clock. `now` comes from `useNow`.

const WORDS: Record<Lang, [days: string, months: string]> = {
  az: ['Baz B.e Ç.a Çər C.a Cüm Şən', 'yan fev mar apr may iyn iyl avq sen okt noy dek'],
  ru: ['вс пн вт ср чт пт сб', 'янв фев мар апр мая июн июл авг сен окт ноя дек'],
  en: ['Sun Mon Tue Wed Thu Fri Sat', 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'],
};
const DAY = 86_400_000;
const HOUR = 3_600_000;
const two = (n: number) => String(n).padStart(2, '0');
export const clockOf = (at: Date) => `${two(at.getHours())}:${two(at.getMinutes())}`;
const midnight = (at: Date) => new Date(at.getFullYear(), at.getMonth(), at.getDate()).getTime();

/** The instant of an hour on the day that comes `days` days after now. */
export const dueIn = (days: number, hour: number, now = Date.now()): string =>
  hourOf(addDays(isoDay(new Date(now)), days), hour);
export const tomorrowAt10 = () => dueIn(1, 10);

/** When something is usually due; today only while that is still ahead. */
export const quickDues = (now: number) => [
  ...(new Date(now).getHours() < 15 ? [{ label: i18n.t('crm.act2.q_today_15'), iso: dueIn(0, 15, now) }] : []),
  { label: i18n.t('crm.act2.q_tomorrow'), iso: dueIn(1, 10, now) },
  { label: i18n.t('crm.act2.q_in_3'), iso: dueIn(3, 10, now) },
  { label: i18n.t('crm.act2.q_in_7'), iso: dueIn(7, 10, now) },
];

/** "Mon 3 Mar, 14:00-15:30 (tomorrow)". An end that is null lies an hour after the start; without one there is no end. */
export function dayWhen(start: string, end: string | null | undefined, now: number): string {
  const at = new Date(readInstant(start));
  if (Number.isNaN(at.getTime())) return start;
  const [days, months] = (WORDS[i18n.language as Lang] ?? WORDS.az).map((words) => words.split(' '));
  const until = end ? readInstant(end) : at.getTime() + HOUR;
  const time = clockOf(at) + (end === undefined ? '' : `-${clockOf(new Date(until))}`);
  const n = Math.round((midnight(at) - midnight(new Date(now))) / DAY);
  const near =
    n < 0
      ? i18n.t('crm.meet.days_ago', { count: -n })
      : n > 1
        ? i18n.t('crm.meet.in_days', { count: n })
        : i18n.t(n ? 'crm.meet.tomorrow' : 'crm.meet.today');
  return `${days[at.getDay()]} ${at.getDate()} ${months[at.getMonth()]}, ${time} (${near})`;
}

export const activityWhen = ({ kind, due_at, ends_at }: CrmActivity, now: number): string | null =>
  due_at ? dayWhen(due_at, kind === 'meeting' ? ends_at : undefined, now) : null;

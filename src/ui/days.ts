import type { Lang } from '@/i18n/i18n';

// A day is a text YYYY-MM-DD; days compare as texts. Two clocks: `today` is the phone's day, for reports and filters;
// `businessToday` is the day in Baku, for documents.

const BAKU = 4 * 60 * 60 * 1000; // ahead of UTC, all year round

const two = (n: number) => String(n).padStart(2, '0');

/** The day of a moment on the phone's own clock. */
export const isoDay = (at: Date): string =>
  `${String(at.getFullYear()).padStart(4, '0')}-${two(at.getMonth() + 1)}-${two(at.getDate())}`;

export const today = (): string => isoDay(new Date());

export const utcToday = (): string => new Date().toISOString().slice(0, 10);

export const businessToday = (): string => bakuClock(Date.now()).slice(0, 10);

/** YYYY-MM-DDTHH:MM… on the Baku clock, whatever the phone's zone. */
export const bakuClock = (at: number): string => new Date(at + BAKU).toISOString();

const ISO = /^\d{4}-\d\d-\d\d(T|$)/;

/** The instant of an ISO date or date-time, NaN for any other text. */
export function readInstant(text: string): number {
  if (!ISO.test(text)) return Number.NaN;
  return Date.parse(text.replace(/(\.\d{3})\d+/, '$1')); // servers send microseconds, which not every engine reads
}

/** The moment on the phone's clock as YYYY-MM-DDTHH:MM, as a date field with a time holds it. */
export function toLocalDateTime(text: string): string {
  const at = new Date(readInstant(text));
  if (Number.isNaN(at.getTime())) return text.slice(0, 16);
  return `${isoDay(at)}T${two(at.getHours())}:${two(at.getMinutes())}`;
}

/** A time as people type it, "9:05", as HH:MM, else null. The number keys have no colon: four digits are a time as well. */
export function readClock(text: string): string | null {
  const [, hours, minutes] = /^(\d\d?):(\d\d)$/.exec(text.trim().replace(/^(\d\d)(\d\d)$/, '$1:$2')) ?? [];
  return hours && Number(hours) < 24 && Number(minutes) < 60 ? `${hours.padStart(2, '0')}:${minutes}` : null;
}

/** Local midnight of a day that exists, else null. */
export function parseIso(text: string): Date | null {
  const day = text.trim();
  if (!/^\d{4}-\d\d-\d\d$/.test(day)) return null;
  const [year, month, date] = day.split('-').map(Number);
  const at = new Date(2000, month - 1, date);
  at.setFullYear(year, month - 1, date);
  return isoDay(at) === day ? at : null;
}

/** An hour (9 or "09") of a day on the phone's clock, as an instant. */
export function hourOf(day: string, hour: string | number): string {
  const [year, month, date] = day.split('-').map(Number);
  return new Date(year, month - 1, date, Number(hour)).toISOString();
}

/** A day as people write it, never shifted: DD.MM.YYYY. Nothing stays nothing. */
export const dmy = (day: string | null | undefined): string =>
  day ? `${day.slice(8, 10)}.${day.slice(5, 7)}.${day.slice(0, 4)}` : '';

/** Days are counted in UTC, where each has 24 hours. */
export const addDays = (day: string, n: number): string =>
  new Date(Date.parse(day) + n * 86_400_000).toISOString().slice(0, 10);

/** Whole days since an instant; one that is still to come counts as today. */
export function daysSince(at: string | null | undefined, now = Date.now()): number {
  const days = Math.floor((now - readInstant(at ?? '')) / 86_400_000);
  return Math.max(days || 0, 0);
}

/** YYYY-MM moved by n months. */
export function shiftMonth(month: string, n: number): string {
  const count = Number(month.slice(0, 4)) * 12 + Number(month.slice(5, 7)) - 1 + n;
  return `${String(Math.floor(count / 12)).padStart(4, '0')}-${two((count % 12) + 1)}`;
}

export type Range = { from: string; to: string };

/** The month of a date, moved by `offset` months; the current month ends today. */
export function monthRange(date: Date, offset = 0): Range {
  const year = date.getFullYear();
  const month = date.getMonth() + offset;
  const last = new Date(year, month + 1, 0);
  const now = new Date();
  return { from: isoDay(new Date(year, month, 1)), to: isoDay(last > now ? now : last) };
}

export function isWholeMonth({ from, to }: Range): boolean {
  const first = parseIso(from);
  if (!first || !parseIso(to)) return false;
  const month = monthRange(first);
  return month.from === from.trim() && month.to === to.trim();
}

const MONTHS: Record<Lang, string> = {
  az: 'yanvar fevral mart aprel may iyun iyul avqust sentyabr oktyabr noyabr dekabr',
  ru: 'январь февраль март апрель май июнь июль август сентябрь октябрь ноябрь декабрь',
  en: 'January February March April May June July August September October November December',
};

/** The twelve month names as they stand inside a sentence. */
export const monthNames = (language: string): string[] => (MONTHS[language as Lang] ?? MONTHS.az).split(' ');

/** "İyun", for 6: a month as a caption. */
export const monthName = (month: number, language: string): string =>
  capital(monthNames(language)[month - 1], language);

/** "İyun 2026": the caption of the month in which the day lies. */
export function monthLabel(day: string, language: string): string {
  const at = parseIso(day) ?? new Date();
  return `${monthName(at.getMonth() + 1, language)} ${at.getFullYear()}`;
}

const capital = (name: string, language: string) =>
  (language === 'az' && name[0] === 'i' ? 'İ' : name[0].toUpperCase()) + name.slice(1);

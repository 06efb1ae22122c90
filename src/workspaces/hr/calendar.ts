import type { Amount } from '@/core/amount';
import { api, del, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { monthPath, pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import type { NormSource } from './employees';

export const DAY_KINDS = ['WORKING', 'PRE_HOLIDAY_SHORT', 'WEEKEND', 'PUBLIC_HOLIDAY', 'TRANSFERRED_REST'] as const;
export type DayKind = (typeof DAY_KINDS)[number];
export type CalendarDay = {
  date: string;
  kind: DayKind;
  note?: string | null;
  /** Set by hand. */
  manual: boolean;
};
export type WorkingCalendar = {
  /** False: made from the holidays for this answer only. */
  stored: boolean;
  days: CalendarDay[];
  /** January first. */
  months: { norm_hours: Amount; working_days: number }[];
};
const CALENDAR = '/hr/working-calendar';
export const fetchCalendar = (year: number) => api<WorkingCalendar>(`${CALENDAR}?year=${year}`);
/** Makes it anew from the holidays; days set by hand stay. Done twice it does no harm. */
export const generateCalendar = (year: number) => post<WorkingCalendar>(`${CALENDAR}/${year}/generate`);
export const setCalendarDay = (date: string, body: { kind: DayKind; note: string }) =>
  put<unknown>(`${CALENDAR}/days/${pathId(date)}`, body);

// ---------------------------------------------------------------- holidays

export const HOLIDAY_TYPES = ['PUBLIC', 'RELIGIOUS', 'MOURNING', 'COMPANY'] as const;
export type HolidayInput = {
  holiday_date: string;
  name: string;
  holiday_type: (typeof HOLIDAY_TYPES)[number];
  /** On the same day each year. */
  recurring: boolean;
  active: boolean;
};
export type Holiday = HolidayInput & { id: string };
const HOLIDAYS = '/hr/holidays';
export const fetchHolidays = (year: number, signal?: AbortSignal) =>
  api<Holiday[]>(`${HOLIDAYS}?year=${year}`, { signal });

const createHoliday = createsRecord({
  kind: 'holiday',
  forOne: true,
  of: ({ holiday_date }: HolidayInput) => holiday_date.slice(0, 4),
  list: (year, signal) => fetchHolidays(Number(year), signal),
  same: sameFields,
  send: (body, signal) => post<unknown>(HOLIDAYS, body, { signal }),
});
/** Without an id a new one. */
export const saveHoliday = savesRecord(createHoliday, (id, body) => put<unknown>(`${HOLIDAYS}/${pathId(id)}`, body));

const removeHoliday = changesState({
  kind: 'holiday_deletion',
  decides: false,
  of: ({ id, year }: { id: string; year: number }) => ({ id, year }),
  read: async ({ id, year }, signal) => (await fetchHolidays(year, signal)).some((one) => one.id === id),
  reached: (isThere) => !isThere,
  send: ({ id }, signal) => del<void>(`${HOLIDAYS}/${pathId(id)}`, undefined, { signal }),
});
/** `year`: the one whose list shows it. */
export const deleteHoliday = (id: string, year: number) => removeHoliday({ id, year });

// ---------------------------------------------------------------- the hours of a month

export type MonthNorm = {
  /** From 1. */
  month: number;
  /** The one in use. */
  norm_hours: Amount;
  calendar_norm_hours: Amount;
  working_days: number;
  source: NormSource;
  note?: string | null;
  /** One was set by hand, and can be cleared. */
  stored: boolean;
};
const NORMS = '/hr/norm-hours';
export const fetchNormHours = (year: number, signal?: AbortSignal) =>
  api<MonthNorm[]>(NORMS + query({ year }), { signal });
/** `month`: YYYY-MM. */
export const setNormHours = (month: string, body: { norm_hours: string; note: string | null }) =>
  put<unknown>(`${NORMS}/${monthPath(month)}`, body);

const clear = changesState({
  kind: 'norm_hours_clearing',
  decides: false,
  of: ({ year, month }: { year: number; month: number }) => ({ id: `${year}-${month}`, year, month }),
  read: async ({ year, month }, signal) => (await fetchNormHours(year, signal)).find((one) => one.month === month),
  reached: (norm) => !norm?.stored,
  send: ({ year, month }, signal) => del<void>(`${NORMS}/${year}/${month}`, undefined, { signal }),
});
/** The calendar's norm counts again. */
export const clearNormHours = (year: number, month: number) => clear({ year, month });

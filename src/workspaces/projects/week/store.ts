import { create } from 'zustand';
import { newKey } from '@/core/mergeRows';
import { addDays } from '@/ui/days';
import { isBadNumber, numberOf } from '@/ui/numbers';
import { hrs, isFuture } from '../hours';
import type { PrjWeek, PrjWeekRow } from '../timesheets';
import { toRow, type WeekRow } from './merge';

/** The rows of a week that can still be changed. */
export const editableRows = (week: PrjWeek): PrjWeekRow[] => week.rows.filter(({ locked }) => !locked);

type Row = PrjWeekRow | WeekRow;
const contentOf = (rows: readonly Row[]) =>
  JSON.stringify(
    rows.map((row) => [row.project_id, row.task_id ?? null, row.billable, row.note ?? null, row.hours.map(hrs)]),
  );
/** Whether something is written that the server doesn't have. */
export const isDirty = (week: PrjWeek | null, rows: readonly Row[]): boolean =>
  week !== null && contentOf(editableRows(week)) !== contentOf(rows);

type Held = {
  /** As it was last loaded or saved. */
  week: PrjWeek | null;
  /** What is being written: the week's rows that aren't locked. */
  rows: WeekRow[];
  /** The chosen day: 0 is Monday. */
  day: number;
  /** See `mergeWeek`. */
  base: WeekRow[];
  sent: WeekRow[];
  /** How many loads and saves are under way or wait for their turn. */
  running: number;
  /** The server has changed the week since, or may have: it has to be loaded before somebody writes on. */
  old: boolean;
};
type Store = Held & {
  load: (week: PrjWeek, day?: number) => void;
  setDay: (day: number) => void;
  /** Without an index the row is added. */
  putRow: (index: number | null, row: Omit<WeekRow, 'key'>) => void;
  removeRow: (index: number) => void;
  setHours: (index: number, day: number, text: string) => void;
};

export const NO_WEEK: Held = {
  ...{ week: null, rows: [], day: 0 },
  ...{ base: [], sent: [], running: 0, old: false },
};

/** The week that somebody is writing. It outlives its screen, and goes out as a whole: see `sync.ts`. */
export const usePrjWeek = create<Store>((set) => ({
  ...NO_WEEK,
  load: (week, day) =>
    set((now) => {
      const rows = editableRows(week).map(toRow);
      return { week, rows, base: rows, sent: [], old: false, day: day ?? now.day };
    }),
  setDay: (day) => set({ day }),
  putRow: (index, row) =>
    set(({ rows }) => ({
      rows:
        index === null
          ? [...rows, { ...row, key: newKey() }]
          : rows.map((one, i) => (i === index ? { ...row, key: one.key } : one)),
    })),
  removeRow: (index) => set(({ rows }) => ({ rows: rows.filter((_, i) => i !== index) })),
  setHours: (index, day, text) =>
    set(({ rows }) => ({
      rows: rows.map((row, i) =>
        i === index ? { ...row, hours: row.hours.map((one, at) => (at === day ? text : one)) } : row,
      ),
    })),
}));

type Shown = Pick<Held, 'week' | 'rows'>;
/** Whether the week has to be saved: also when nobody knows what has come of the last save, or when a text is no number. */
export const hasUnsaved = ({ week, rows, sent }: Shown & Pick<Held, 'sent'>): boolean =>
  isDirty(week, rows) || sent.length > 0 || rows.some(({ hours }) => isBadNumber(...hours));
/** While the week is loaded or saved, nothing can be written. */
export const isLocked = ({ running, old }: Held): boolean => running > 0 || old;

const lockedRows = (week: PrjWeek | null) => week?.rows.filter(({ locked }) => locked) ?? [];
export function dayTotal({ week, rows }: Shown, day: number): number {
  const hours = [...rows, ...lockedRows(week)].map((row) => numberOf(row.hours[day]));
  return Number(hrs(hours.reduce((sum, one) => sum + one, 0)));
}
const DAYS = [0, 1, 2, 3, 4, 5, 6];
export const weekTotal = (shown: Shown): string => hrs(DAYS.reduce((sum, day) => sum + dayTotal(shown, day), 0));
export const dayTotals = (shown: Shown): string => DAYS.map((day) => dayTotal(shown, day)).join();
/** The working days up to today without any hours. */
export const missingDays = (shown: Shown, today: string): number[] =>
  DAYS.slice(0, 5).filter(
    (day) => shown.week !== null && !isFuture(shown.week.week_start, day, today) && dayTotal(shown, day) === 0,
  );

/** What the hours box keeps of a typed text. */
export const cleanHours = (text: string): string => text.replace(',', '.').replace(/[^\d.]/g, '') || '0';
/** Half an hour more or less, in whole quarters of an hour. */
export const step = (text: string, by: number): string =>
  String(Math.min(24, Math.max(0, Math.round((numberOf(text) + by / 2) * 4) / 4)));

/** The rows of another week that this one lacks, without their hours. */
export function copiedRows(rows: readonly WeekRow[], last: PrjWeek): Omit<WeekRow, 'key'>[] {
  const keyOf = ({ project_id, task_id }: Row) => JSON.stringify([project_id, task_id || null]);
  const there = new Set(rows.map(keyOf));
  return last.rows.flatMap((row) => {
    if (there.has(keyOf(row))) return [];
    there.add(keyOf(row));
    const { project_id, project_name, task_id, task_title, change_id, billable } = row;
    const hours = DAYS.map(() => '0');
    return [{ project_id, project_name, task_id, task_title, change_id, billable, note: null, hours, locked: false }];
  });
}
export const dayOf = (week_start: string, day: number): string => addDays(week_start, day);

import { api, post, put } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { codeText } from '@/i18n/codeText';
import type { Tone } from '@/ui/theme';

// ---------------------------------------------------------------- fiscal periods

/** One month of the fiscal calendar. Year and month may come as text. */
export type FiscalPeriod = {
  year: number | string;
  month: number | string;
  /** "open", "closed" or "locked". */
  status: string;
  closed_at: string | null;
};
export const FISCAL_TONE: Record<string, Tone> = { open: 'green', closed: 'grey', locked: 'red' };

const FISCAL = '/accounting/fiscal-periods';
export const fetchFiscalPeriods = () => api<FiscalPeriod[]>(FISCAL);
export const periodOf = (year: number | string, month: number | string) =>
  `${Number(year)}-${String(Number(month)).padStart(2, '0')}`;
export const monthsOf = (periods: readonly FiscalPeriod[], year: number) =>
  periods.filter((one) => Number(one.year) === year).sort((a, b) => Number(a.month) - Number(b.month));

/** Makes the months that a year lacks. */
export const createFiscalYear = changesState({
  kind: 'fiscal_year',
  decides: false,
  of: (year: number) => String(year),
  read: fetchFiscalPeriods,
  reached: (there, year) => there !== null && monthsOf(there, year).length === 12,
  send: (year, signal) => post<void>(`${FISCAL}/${year}/init`, undefined, { signal }),
});
type Turn = { year: number; month: number; action: 'close' | 'reopen' };
export const turnFiscalMonth = changesState({
  kind: 'fiscal_month',
  decides: true,
  of: ({ year, month }: Turn) => periodOf(year, month),
  read: fetchFiscalPeriods,
  reached: (there, { year, month, action }) =>
    there?.find((one) => periodOf(one.year, one.month) === periodOf(year, month))?.status ===
    (action === 'close' ? 'closed' : 'open'),
  send: ({ year, month, action }, signal) => post<void>(`${FISCAL}/${year}/${month}/${action}`, undefined, { signal }),
});

// ---------------------------------------------------------------- locks

export const LOCK_MODULES = [
  ...['sales', 'purchasing', 'inventory', 'payroll', 'cash_bank', 'fixed_assets', 'gl', 'tax'],
] as const;
export const LOCK_LEVELS = ['open', 'soft', 'hard'] as const;
export type LockLevel = (typeof LOCK_LEVELS)[number];
export const LOCK_TONE: Record<string, Tone> = { open: 'green', soft: 'blue', hard: 'grey' };

export type PeriodLock = {
  module: string;
  status: string;
  changed_by: string | null;
  changed_at: string | null;
  reason: string | null;
};
export type MonthLocks = { fiscal_status: string | null; modules: PeriodLock[] };
export type LockMatrix = {
  months: { month: number; fiscal_status: string | null; modules: Pick<PeriodLock, 'module' | 'status'>[] }[];
};

const LOCKS = '/finance/period-locks';
export const fetchLockMatrix = (year: number) => api<LockMatrix>(LOCKS + query({ year }));
const locksOf = (year: number, month: number) => `${LOCKS}/${year}/${month}`;
export const fetchMonthLocks = (year: number, month: number, signal?: AbortSignal) =>
  api<MonthLocks>(locksOf(year, month), { signal });
type Lock = { year: number; month: number; module: string; status: LockLevel; reason: string | null };
const lock = changesState({
  kind: 'period_lock',
  decides: true,
  of: ({ year, month, module }: Lock) => ({ id: `${periodOf(year, month)} ${module}`, year, month }),
  read: ({ year, month }, signal) => fetchMonthLocks(year, month, signal),
  reached: (there, { module, status, reason }) => {
    const now = there?.modules.find((one) => one.module === module);
    return now?.status === status && (now.reason || null) === reason;
  },
  send: ({ year, month, module, ...body }, signal) =>
    put<MonthLocks>(`${locksOf(year, month)}/${pathId(module)}`, body, { signal }),
});
/** Gives the locks of the whole month. */
export const setPeriodLock = async (year: number, month: number, module: string, status: LockLevel, reason: string) =>
  (await lock({ year, month, module, status, reason: reason.trim() || null })) as MonthLocks;

/** Year and month of "2026-03"; of anything else those of `today`. */
export function readPeriod(text: string | undefined, today: string) {
  const period = /^\d{4}-(0[1-9]|1[0-2])$/.test(text ?? '') ? (text as string) : today.slice(0, 7);
  return { period, year: Number(period.slice(0, 4)), month: Number(period.slice(5)) };
}

export const levelLabel = (level: string) => codeText('mobile.acc3.close.lock.', level);
export const moduleLabel = (module: string) => codeText('mobile.acc3.close.mod.', module);
/** The month's close leaves a code for its reason. */
export const lockReason = (reason: string | null) =>
  reason && ['closing_step_14', 'month-end close'].includes(reason)
    ? codeText('mobile.acc3.close.', 'reason_closing')
    : reason;

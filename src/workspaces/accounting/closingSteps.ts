import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { joined, money } from '@/ui/format';
import type { Tone } from '@/ui/theme';
import type { PeriodLock } from './periods';

type Figures = Record<string, unknown>;
export type ClosingStep = {
  no: number;
  code: string;
  /** "action" can't be waived, "confirm" is done by hand; any other can be both run and waived. */
  kind: string;
  /** "not_started", "done", "warning" or "waived". */
  status: string;
  blocked_by: number[];
  /** What the server finds now, before the step is run. */
  live: { ok: boolean; note: string | null; metrics: Figures | null } | null;
  note: string | null;
  metrics: Figures | null;
  waive_reason: string | null;
  ran_by: string | null;
  ran_at: string | null;
  link: string | null;
  documents: { id: string; doc_no: string | null }[];
};
export type MonthClosing = {
  status: string;
  done: number;
  total: number;
  warnings: number;
  completed_at: string | null;
  steps: ClosingStep[];
  locks: { year: number; month: number; modules: Pick<PeriodLock, 'module' | 'status'>[] }[];
};
export const STEP_TONE: Record<string, Tone> = {
  not_started: 'grey',
  done: 'green',
  warning: 'orange',
  waived: 'blue',
};

export const isFinished = ({ status }: ClosingStep) => ['done', 'waived'].includes(status);
export const isBlocked = ({ blocked_by }: ClosingStep) => blocked_by.length > 0;
export const stepTitle = ({ code }: ClosingStep) => codeText('mobile.acc3.close.step_', code);

type Month = { year: number; month: number };
const pathOf = ({ year, month }: Month) => `/finance/closing/${year}/${month}`;
export const fetchClosing = (month: Month, signal?: AbortSignal) => api<MonthClosing>(pathOf(month), { signal });

export type StepAction = 'run' | 'confirm' | 'waive' | 'reset';
type Act = Month & { step: Pick<ClosingStep, 'no' | 'ran_at'>; action: StepAction; body?: object };
const act = changesState({
  kind: 'closing_step',
  decides: true,
  of: ({ year, month, step }: Act) => ({ id: `${year}-${month}#${step.no}`, year, month }),
  read: (month, signal) => fetchClosing(month, signal),
  // A colleague may have run what was to be waived, or the other way round.
  reached: (there, { step, action }) => {
    const now = there?.steps.find(({ no }) => no === step.no);
    if (!now) return false;
    if (action === 'reset') return !isFinished(now);
    return (
      now.status !== 'not_started' && now.ran_at !== step.ran_at && (now.status === 'waived') === (action === 'waive')
    );
  },
  send: ({ step, action, body, ...month }, signal) =>
    post<MonthClosing>(`${pathOf(month)}/steps/${step.no}/${action}`, body, { signal }),
  limit: 10 * 60_000, // a whole month is reckoned
  goesOn: ({ action }) => action === 'run',
});
/** Gives the whole checklist as it stands then: the answer or, after a lost one, what was read, which is never null. */
export const closingStepAction = async ({ step: { no, ran_at }, ...what }: Act) =>
  (await act({ ...what, step: { no, ran_at } })) as MonthClosing;

// ---------------------------------------------------------------- what a step has found

const isOpen = ({ status }: ClosingStep) => ['not_started', 'warning'].includes(status);
const written = (value: unknown) =>
  typeof value === 'string' && /^-?\d+(\.\d+)?$/.test(value) ? money(value) : String(value ?? '');
const list = (value: unknown) => (Array.isArray(value) ? value.join(', ') : '');
/** What a code means that the app doesn't know yet: "missing days: 3". */
const unnamed = (code: string) => code.replaceAll('_', ' ');
const figuresText = (figures: Figures) =>
  Object.entries(figures)
    .filter(([, value]) => value !== null && (Array.isArray(value) || typeof value !== 'object'))
    .map(([name, value]) => `${unnamed(name)}: ${list(value) || written(value)}`);

export function stepNote(step: ClosingStep): string {
  const { code, kind, status, live, note, metrics, waive_reason } = step;
  if (status === 'waived') return `${textOf('mobile.acc3.close.waived_with')}: ${waive_reason ?? ''}`;
  if (kind === 'confirm' && status === 'done') return note ?? '';
  if (code === 'pnl_close' && metrics)
    return textOf('mobile.acc3.close.note.pnl', { result: money(metrics.result as Amount) });
  const source = (isOpen(step) && live) || (note ? { note, metrics } : null);
  if (!source?.note) return '';
  const figures = source.metrics ?? {};
  const { differences, open, currencies } = figures;
  const replace = {
    ...Object.fromEntries(Object.entries(figures).map(([name, value]) => [name, written(value)])),
    diff: Object.entries((differences ?? {}) as Record<string, Amount>)
      .map(([currency, amount]) => `${currency.toUpperCase()}: ${money(amount)}`)
      .join(', '),
    open: list(open),
    currencies: list(currencies),
  };
  const defaultValue = joined(unnamed(source.note), ...figuresText(figures));
  return textOf(`mobile.acc3.close.note.${source.note}`, { defaultValue, replace });
}

export const stepFigures = (step: ClosingStep): Figures | null => (isOpen(step) && step.live?.metrics) || step.metrics;

import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { create } from 'zustand';
import { ask } from '@/ui/dialog';
import { useRecord } from '@/ui/useRecord';
import { type ClosingStep, closingStepAction, fetchClosing, type StepAction, stepFigures } from '../closingSteps';
import { closeErr } from '../errors';
import type { readPeriod } from '../periods';

/** What runs now, whichever screen has started it: the books take one step after another. */
const useRunning = create<{ name: string | null }>(() => ({ name: null }));

/** Where the step stands and, where that is booked or let pass, what it has found. */
const termsOf = (step: ClosingStep, action: string) => [
  step.status,
  step.ran_at,
  step.kind === 'action' || action === 'waive' ? stepFigures(step) : null,
];

/** The checklist of a month, and what is done with its steps. */
export function useClosing({ period, year, month }: ReturnType<typeof readPeriod>) {
  const { t } = useTranslation();
  const nameOf = (no: number, action: StepAction) => [period, no, action].join();
  const { act, busy, reload, setData, ...record } = useRecord(() => fetchClosing({ year, month }), {
    question: period,
    errorText: closeErr,
    title: t('mobile.acc3.ui.error'),
    terms: ({ steps }, name) => {
      const [, no, action] = name.split(',');
      return steps.filter((step) => String(step.no) === no).map((step) => termsOf(step, action));
    },
  });
  const running = useRunning(({ name }) => name);
  const before = useRef(running);
  useEffect(() => {
    if (before.current && !running && !busy) reload(); // started elsewhere, it has changed what shows here
    before.current = running;
  }, [running, busy, reload]);

  const run = async (step: ClosingStep, action: StepAction, body?: object, after?: () => void) => {
    const { no, code } = step;
    if (code === 'period_lock' && action === 'run') {
      const title = t('mobile.acc3.close.lock_now');
      const sure = await ask({ title, message: t('mobile.acc3.close.lock_hint'), yes: title, danger: true });
      if (!sure) return;
    }
    const name = nameOf(no, action);
    const work = () => {
      useRunning.setState({ name });
      return closingStepAction({ year, month, step, action, body }).finally(() => useRunning.setState({ name: null }));
    };
    await act(name, work, (closing) => {
      setData(closing, period);
      after?.();
    });
  };
  const now = busy ?? running;
  return {
    ...record,
    reload,
    run,
    /** Whether a step runs somewhere: no other one can be started. */
    off: now !== null,
    isRunning: ({ no }: ClosingStep, action: StepAction) => now === nameOf(no, action),
  };
}

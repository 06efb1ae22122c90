import type { RunStatus, RunStep } from '../runs';

export type RunAction = RunStep | 'calculate' | 'pay' | 'reopen';
type Offer = { action: RunAction; from: RunStatus[]; needs: 'runs' | 'approves' };

const OFFERS: Offer[] = [
  { action: 'calculate', from: ['DRAFT', 'CALCULATED', 'REOPENED'], needs: 'runs' },
  { action: 'submit', from: ['CALCULATED'], needs: 'runs' },
  { action: 'cancel', from: ['DRAFT', 'CALCULATED'], needs: 'runs' },
  { action: 'approve', from: ['UNDER_REVIEW'], needs: 'approves' },
  { action: 'pay', from: ['APPROVED'], needs: 'approves' },
  { action: 'reopen', from: ['APPROVED'], needs: 'approves' },
  { action: 'close', from: ['PAID'], needs: 'approves' },
];

/** What somebody with these rights can do with a run. */
export const stepsOf = (status: RunStatus, may: Record<Offer['needs'], boolean>): RunAction[] =>
  OFFERS.filter(({ from, needs }) => may[needs] && from.includes(status)).map(({ action }) => action);

/** How its button looks: one of them is what comes next. */
export function lookOf(action: RunAction, status: RunStatus): 'next' | 'other' | 'danger' {
  if (action === 'cancel') return 'danger';
  const isAgain = action === 'calculate' && status === 'CALCULATED';
  return isAgain || action === 'reopen' || action === 'close' ? 'other' : 'next';
}

/** Its pay is settled: there is a register of it and a file for the bank. */
export const isSettled = (status: RunStatus) => ['APPROVED', 'PAID', 'CLOSED'].includes(status);
/** Everybody's payslip can be had. */
export const hasPayslips = (status: RunStatus) => isSettled(status) || ['CALCULATED', 'UNDER_REVIEW'].includes(status);

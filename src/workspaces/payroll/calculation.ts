import { ApiError, post } from '@/core/api';
import { ToldError } from '@/core/sendOnce';
import { timeLimit } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import { hrErr } from '@/workspaces/hr/errors';

/** Prices everybody's month anew. That can outlast a gateway, and may be done again. */
export const calculate = <T>(path: string) => timeLimit(10 * 60_000, (signal) => post<T>(path, undefined, { signal }));

/** Of a screen whose action "calculate" does that: without an answer, or with a gateway's, it may well go on. */
export function payErr(e: unknown, action?: string): string {
  const isLate = e instanceof ApiError ? [408, 502, 504].includes(e.status) : !(e instanceof ToldError);
  return action === 'calculate' && isLate ? i18n.t('mobile.hr2.w.pr.may_run') : hrErr(e, action);
}

import { useState } from 'react';
import { type FreshOptions, useFresh } from '@/ui/useFresh';
import { isInOrder, type ReportDays } from '../days';

/** The filters that a report is asked with: the last ones whose days are in order. `question` names them. */
export function useAsked<F extends object>(filter: F & Partial<ReportDays>) {
  const { date_from, date_to = '' } = filter;
  const valid = date_from === undefined || isInOrder({ date_from, date_to });
  const question = JSON.stringify(filter);
  const [last, setLast] = useState({ question, asked: filter as F });
  const now = valid && last.question !== question ? { question, asked: filter as F } : last;
  if (now !== last) setLast(now);
  return { ...now, valid };
}

/**
 * What the server reports for these filters. `asked` are those that the figures are for: while the last day lies before the
 * first one nothing is asked, and what was there before stays. Without `load` the report rests, as one behind another tab.
 */
export function useReport<F extends object, T>(
  filter: F & Partial<ReportDays>,
  load: ((filter: F) => Promise<T>) | null,
  options: Pick<FreshOptions<T>, 'focus' | 'errorText'> = {},
) {
  const { asked, question, valid } = useAsked(filter);
  const report = useFresh(valid && load ? () => load(asked) : null, { ...options, question });
  return { ...report, asked, valid };
}

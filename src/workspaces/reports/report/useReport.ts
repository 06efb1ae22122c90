import { useState } from 'react';
import { type FreshOptions, useFresh } from '@/ui/useFresh';
import { isInOrder, type ReportDays } from '../days';

/**
 * What the server reports for these filters. `asked` are those that the figures are for: while the last day lies before the
 * first one nothing is asked, and what was there before stays.
 */
export function useReport<F extends object, T>(
  filter: F & Partial<ReportDays>,
  load: (filter: F) => Promise<T>,
  options: Pick<FreshOptions<T>, 'focus' | 'errorText'> = {},
) {
  const { date_from, date_to = '' } = filter;
  const valid = date_from === undefined || isInOrder({ date_from, date_to });
  const key = JSON.stringify(filter);
  const [last, setLast] = useState({ key, filter: filter as F });
  const now = valid && last.key !== key ? { key, filter: filter as F } : last;
  if (now !== last) setLast(now);
  const report = useFresh(valid ? () => load(now.filter) : null, { ...options, question: now.key });
  return { ...report, asked: now.filter, valid };
}

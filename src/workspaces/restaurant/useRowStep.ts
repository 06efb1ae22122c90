import { type useRecord, useRowAction } from '@/ui/useRecord';
import { restErr } from './errors';

/** The page that the row is on: `useRecord` of its list. */
export type RowPage = Pick<ReturnType<typeof useRecord>, 'reload' | 'refuse'>;

/** What is done with one row of a page. Only its own buttons wait; why it has failed stands above the page. */
export function useRowStep(
  { reload, refuse }: RowPage,
  row: object,
  still?: (signal: AbortSignal, action: string) => Promise<boolean>,
) {
  const { busy, act } = useRowAction(reload, { title: '', onRefused: refuse, errorText: restErr, row, still });
  const step: typeof act = (name, work, after) => {
    refuse(null);
    return act(name, work, after);
  };
  return { busy, act: step };
}

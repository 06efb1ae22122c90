import { useMemo } from 'react';
import { searcher } from './search';

type Text = string | null | undefined;

/**
 * `searcher` for a component. Said outright that it is kept: the React compiler takes the call with a query for a change
 * of the searcher, and would make it, and read all rows, anew at each letter.
 */
export const useSearcher = <T>(rows: readonly T[] | null | undefined, fieldsOf: (row: T) => Text[]) =>
  useMemo(() => searcher(rows ?? [], fieldsOf), [rows, fieldsOf]);

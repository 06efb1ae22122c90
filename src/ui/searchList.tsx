import { type ReactElement, type ReactNode, useState } from 'react';
import type { TextInputProps } from 'react-native';
import { ChipSet } from './chipSet';
import { SearchBox } from './form';
import { ListFrame } from './listFrame';
import { useDebounced } from './useDebounced';
import { useFresh } from './useFresh';

type Props<A, T, F extends string> = {
  /** Asks the server, for all that is found. */
  load: (q: string, filter: F) => Promise<A>;
  /** The rows of its answer. */
  rowsOf: (answer: A, filter: F) => readonly T[];
  keyOf: (row: T) => string;
  row: (row: T, reload: () => unknown) => ReactElement;
  /** The chips, and the one that is on at first. */
  filters: readonly F[];
  first: F;
  labelOf: (filter: F) => string;
  /** Of the search. */
  placeholder: string;
  input?: TextInputProps;
  /** How long after the last letter the search starts, in milliseconds. */
  delay?: number;
  /** Above the search. */
  head?: (answer: A | null) => ReactNode;
  /** Below the chips. */
  note?: ReactNode;
  empty: string;
  errorText?: (e: unknown) => string;
};

/** A list that the server searches, with chips that filter it. The rows of one search stay until those of the next come. */
export function SearchList<A, T, F extends string>({
  load,
  rowsOf,
  keyOf,
  row,
  filters,
  first,
  labelOf,
  placeholder,
  input,
  delay = 300,
  head,
  note,
  empty,
  errorText,
}: Props<A, T, F>) {
  const [typed, setTyped] = useState('');
  const [chosen, setChosen] = useState(first);
  const asked = useDebounced(JSON.stringify([typed.trim(), chosen]), typed === '' ? 0 : delay);
  const [q, filter]: [string, F] = JSON.parse(asked);
  const { data, error, refreshing, reload } = useFresh(() => load(q, filter), {
    question: filter,
    watch: q,
    errorText,
  });
  return (
    <ListFrame
      items={data === null ? null : rowsOf(data, filter)}
      keyOf={keyOf}
      row={(one) => row(one, reload)}
      error={error}
      errorAbove
      empty={empty}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          {head?.(data)}
          <SearchBox placeholder={placeholder} value={typed} onChangeText={setTyped} {...input} />
          <ChipSet scroll look="tint" tabs options={filters} value={chosen} onChange={setChosen} labelOf={labelOf} />
          {note}
        </>
      }
    />
  );
}

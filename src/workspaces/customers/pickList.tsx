import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SearchBox } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { useSearcher } from '@/ui/useSearcher';

type PickListProps<T> = {
  rows: readonly T[] | null;
  error: string | null;
  onRetry: () => void;
  keyOf: (row: T) => string;
  textsOf: (row: T) => (string | null | undefined)[];
  row: (row: T) => React.ReactElement;
  /** What an empty list says; `all` when there is nothing to search in. */
  none: (all: boolean) => string;
};

/** A whole list to pick from, searched on the phone. */
export function PickList<T>({ rows, error, onRetry, keyOf, textsOf, row, none }: PickListProps<T>) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  const find = useSearcher(rows, textsOf);
  return (
    <ListFrame
      items={rows && find(shownQuery)}
      keyOf={keyOf}
      row={row}
      head={<SearchBox placeholder={t('mobile.field.search_customers')} value={query} onChangeText={setQuery} inset />}
      error={rows ? null : error}
      onRefresh={onRetry}
      empty={none(rows?.length === 0)}
    />
  );
}

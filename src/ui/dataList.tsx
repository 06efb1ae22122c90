import { type ReactElement, type ReactNode, useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { errorText } from './errors';
import { SearchBox } from './form';
import { ListFrame } from './listFrame';
import { AddButton } from './listKit';
import { PageState } from './pageState';
import { colors, fonts } from './theme';
import { useFresh } from './useFresh';
import { useSearcher } from './useSearcher';

type Props<T> = {
  /** Gives the whole list. A new function counts from the next focus or pull on; give a `key` to start afresh. */
  load: () => Promise<readonly T[]>;
  keyExtractor: (row: T) => string;
  renderItem: (row: T) => ReactElement;
  emptyText?: string;
  header?: ReactNode;
  searchText?: (row: T) => string;
  searchPlaceholder?: string;
  countLabel?: (n: number) => string;
  add?: Parameters<typeof AddButton>[0] | null;
};

/** The whole body of a simple list screen: load, pull, search on the phone, add. */
export function DataList<T>(p: Props<T>) {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(p.load, { errorText });
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  const { searchText } = p;
  const find = useSearcher(data, (row) => [searchText?.(row)]);
  if (!data && !error) return <PageState />;

  const rows = searchText ? find(shownQuery) : (data ?? []);
  return (
    <ListFrame
      items={rows}
      keyOf={p.keyExtractor}
      row={p.renderItem}
      head={
        <>
          {p.add && <AddButton {...p.add} />}
          {p.header}
          {searchText && (
            <SearchBox
              inset
              placeholder={p.searchPlaceholder ?? t('mobile.ui.search')}
              value={query}
              onChangeText={setQuery}
            />
          )}
          {p.countLabel && data && <Text style={s.count}>{p.countLabel(rows.length)}</Text>}
        </>
      }
      error={rows.length > 0 ? null : error}
      empty={p.emptyText ?? t('mobile.mgmt.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

const s = StyleSheet.create({ count: { ...fonts.bodyBold, fontSize: 15, color: colors.text } });

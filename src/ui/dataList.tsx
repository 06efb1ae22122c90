import { type ReactElement, type ReactNode, useDeferredValue, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { ErrorLine } from './errorLine';
import { errorText } from './errors';
import { SearchBox } from './form';
import { ListFrame } from './listFrame';
import { AddButton } from './listKit';
import { PageState } from './pageState';
import { colors, fonts } from './theme';
import { usePaged } from './usePaged';
import { useSearcher } from './useSearcher';

type Rows<T> =
  /** Gives the whole list. A new function counts from the next focus or pull on; give a `key` to start afresh. */
  | { load: () => Promise<readonly T[]>; loadPage?: undefined }
  /** Gives the rows from there on: the list grows at its end, and while too few fit the search. */
  | { loadPage: (offset: number) => Promise<{ items: T[]; total?: number }>; load?: undefined };
type Props<T> = Rows<T> & {
  keyExtractor: (row: T) => string;
  renderItem: (row: T) => ReactElement;
  emptyText?: string;
  header?: ReactNode;
  searchText?: (row: T) => string;
  searchPlaceholder?: string;
  countLabel?: (n: number) => string;
  add?: Parameters<typeof AddButton>[0] | null;
};

const FEW = 20;

/** The whole body of a simple list screen: load, pull, search on the phone, add. */
export function DataList<T>(p: Props<T>) {
  const { t } = useTranslation();
  const whole = async () => {
    const items = (await p.load?.()) ?? [];
    return { items: items as T[], total: items.length };
  };
  const { items: data, error, refreshing, reload, ...list } = usePaged(p.loadPage ?? whole, '', { errorText });
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  const { searchText } = p;
  const find = useSearcher(data, (row) => [searchText?.(row)]);
  const rows = searchText ? find(shownQuery) : (data ?? []);
  const searches = shownQuery.trim() !== '' && rows.length < FEW;
  const read = data?.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each page that has come
  useEffect(() => {
    if (searches && read) list.loadMore();
  }, [searches, read]);
  if (!data && !error) return <PageState />;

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
      empty={searches && list.loadingMore ? '' : (p.emptyText ?? t('mobile.mgmt.empty'))}
      onEnd={list.loadMore}
      more={list.loadingMore}
      foot={list.moreError && <ErrorLine text={list.moreError} />}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

const s = StyleSheet.create({ count: { ...fonts.bodyBold, fontSize: 15, color: colors.text } });

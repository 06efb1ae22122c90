import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, Text, View } from 'react-native';
import { BottomSheet } from './bottomSheet';
import { errorText } from './errors';
import { SearchBox } from './form';
import { PageState } from './pageState';
import { kit } from './styles';
import { useAnswer } from './useAnswer';

type Props<T> = {
  visible: boolean;
  title: string;
  search: (query: string) => Promise<T[]>;
  /** The search gets the text as it was typed, not without the blanks at its ends. */
  asTyped?: boolean;
  /** Asks again when this changes, beside the typed text. */
  again?: string;
  wait?: number;
  /** False: the rows go with the text that they were found by, so that no finger meets another one. */
  keep?: boolean;
  height?: `${number}%`;
  placeholder?: string;
  none?: string;
  top?: ReactNode;
  keyOf: (row: T) => string;
  row: (row: T, query: string) => ReactNode;
  onClose: () => void;
};

/** Picks a row that the server finds. */
export function SearchSheet<T>({ visible, title, height = '80%', onClose, ...content }: Props<T>) {
  return (
    <BottomSheet visible={visible} title={title} height={height} scroll={false} onClose={onClose}>
      <Found {...content} />
    </BottomSheet>
  );
}

function Found<T>({
  search,
  asTyped,
  again = '',
  wait = 300,
  keep = true,
  placeholder,
  none,
  top,
  keyOf,
  row,
}: Omit<Props<T>, 'visible' | 'title' | 'onClose'>) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const typed = asTyped ? query : query.trim();
  const key = JSON.stringify([typed, again]);
  const { data, error, busy } = useAnswer(() => search(typed), key, { wait: typed ? wait : 0, keep, errorText });
  return (
    <>
      <SearchBox placeholder={placeholder ?? t('mobile.ui.search')} value={query} onChangeText={setQuery} autoFocus />
      {top}
      {error && <Text style={kit.error}>{error}</Text>}
      {!data && busy ? (
        <PageState inline />
      ) : (
        <FlatList
          style={kit.fill}
          data={data ?? []}
          keyExtractor={keyOf}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => <View>{row(item, typed)}</View>}
          ListEmptyComponent={
            busy || error ? null : <Text style={kit.muted}>{none ?? t('mobile.ui.nothing_found')}</Text>
          }
        />
      )}
    </>
  );
}

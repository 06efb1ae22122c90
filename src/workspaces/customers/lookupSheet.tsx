import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { BottomSheet } from '@/ui/bottomSheet';
import { SearchBox } from '@/ui/form';
import { joined } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TINT } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { type CustomerLookupRow, type LookupScope, lookupCustomers, lookupStores, type StoreLookupRow } from './lookup';

/** Customers by name, customers by number, or consignment stores. */
export type LookupKind = 'name' | 'number' | 'store';
type Row = CustomerLookupRow | StoreLookupRow;
type Props = {
  /** Null hides the sheet. */
  kind: LookupKind | null;
  /** Only this customer's stores. */
  customerId?: string | null;
  scope?: LookupScope;
  onClose: () => void;
  /** Puts "all" above the rows. */
  onAll?: () => void;
  onCustomer: (row: CustomerLookupRow) => void;
  onStore?: (row: StoreLookupRow) => void;
};

const WAIT = 200;
const TITLE = { name: 'monthend.f_customer_name', number: 'monthend.f_customer_no', store: 'monthend.f_shop' } as const;
const isStore = (row: Row): row is StoreLookupRow => 'store_id' in row;

/** Searches customers or their stores on the server; the caller closes it after a pick. */
export function LookupSheet({ kind, customerId, scope, onClose, onAll, onCustomer, onStore }: Props) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const [was, setWas] = useState(kind);
  const [shown, setShown] = useState<LookupKind>(kind ?? 'name'); // a closing sheet keeps its title and rows
  if (kind !== was) {
    setWas(kind);
    if (kind) {
      setShown(kind);
      setQuery('');
    }
  }
  const typed = query.trim();
  const look = async (): Promise<{ kind: LookupKind; rows: Row[] }> => {
    const rows =
      shown === 'store'
        ? lookupStores(typed, customerId, scope)
        : lookupCustomers(typed, shown === 'number' ? 'number' : 'any', scope);
    return { kind: shown, rows: await rows.catch(() => []) };
  };
  const { data, busy } = useAnswer(look, kind && JSON.stringify([kind, typed, customerId, scope]), {
    wait: typed ? WAIT : 0,
    keep: true,
  });
  const [last, setLast] = useState(data); // shown again when the sheet reopens, until the new answer comes
  if (data && data !== last) setLast(data);
  const rows = last?.kind === shown ? last.rows : null;

  return (
    <BottomSheet visible={kind !== null} title={t(TITLE[shown])} height="90%" scroll={false} onClose={onClose}>
      <SearchBox placeholder={t('monthend.pick_all')} value={query} onChangeText={setQuery} autoFocus />
      <FlatList
        style={kit.fill}
        data={rows ?? []}
        keyExtractor={(row) => (isStore(row) ? row.store_id : row.customer_id)}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item }) => (
          <Tap style={styles.row} onPress={() => (isStore(item) ? onStore?.(item) : onCustomer(item))}>
            <Texts row={item} byNumber={shown === 'number'} q={typed} />
          </Tap>
        )}
        ListHeaderComponent={
          onAll && (
            <Tap style={styles.row} onPress={onAll}>
              <Text style={kit.link}>{t('monthend.pick_all')}</Text>
            </Tap>
          )
        }
        ListEmptyComponent={
          busy || !rows ? <PageState inline /> : <Text style={styles.none}>{t('monthend.pick_no_match')}</Text>
        }
      />
    </BottomSheet>
  );
}

function Texts({ row, byNumber, q }: { row: Row; byNumber: boolean; q: string }) {
  if (isStore(row) || byNumber) {
    const title = isStore(row) ? row.store_name : row.customer_no || '—';
    const sub = isStore(row)
      ? joined(row.customer_name, row.customer_no)
      : joined(row.name, (row.shop_names ?? []).join(', '));
    return (
      <>
        <Highlight text={title} q={q} style={kit.title} />
        {sub !== '' && <Text style={kit.muted}>{sub}</Text>}
      </>
    );
  }
  const sub = joined(row.customer_no, (row.shop_names ?? []).join(', '));
  return (
    <>
      <Highlight text={row.name} q={q} style={kit.title} />
      {sub !== '' && <Highlight text={sub} q={q} style={kit.muted} />}
    </>
  );
}

const PLAIN: Record<string, string> = { ı: 'i', ə: 'e', ö: 'o', ü: 'u', ğ: 'g', ş: 's', ç: 'c' };
/** One letter for each, so that a place in the folded text is the same place in the text. */
const fold = (text: string) =>
  text
    .replace(/İ/g, 'i')
    .toLowerCase()
    .replace(/[ıəöüğşç]/g, (letter) => PLAIN[letter]);

/** What stands before the first match, the match itself and the rest; all stands before when nothing matches. */
export function splitAtMatch(text: string, q: string): [before: string, match: string, after: string] {
  const wanted = fold(q.trim());
  const from = wanted ? fold(text).indexOf(wanted) : -1;
  if (from < 0) return [text, '', ''];
  const to = from + wanted.length;
  return [text.slice(0, from), text.slice(from, to), text.slice(to)];
}

/** A text in which the first match of the query is marked. */
export function Highlight({ text, q, style }: { text: string; q: string; style?: StyleProp<TextStyle> }) {
  const [before, match, after] = splitAtMatch(text, q);
  return (
    <Text style={style}>
      {before}
      {match !== '' && <Text style={styles.match}>{match}</Text>}
      {after}
    </Text>
  );
}

const styles = StyleSheet.create({
  row: { ...kit.divided, minHeight: 52, justifyContent: 'center', gap: 2, paddingVertical: 9 },
  match: { backgroundColor: TINT.orange.bg },
  none: { ...kit.muted, paddingVertical: 24, textAlign: 'center' },
});

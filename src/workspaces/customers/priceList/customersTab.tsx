import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Text } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { SearchBox } from '@/ui/form';
import { InnerRow } from '@/ui/innerRow';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { fetchCustomerProfile } from '../customers';
import {
  fetchListCustomers,
  type ListMember,
  type PriceList,
  searchCustomers,
  setCustomersPriceList,
} from '../priceLists';
import type { CustomerRow } from '../records';

const callOf = ({ name, phone }: Pick<CustomerRow, 'name' | 'phone'>) => name || phone || '—';

type RowProps = { listId: string; reload: () => unknown };

function Member({ member, listId, editable, reload }: RowProps & { member: ListMember; editable: boolean }) {
  const { t } = useTranslation();
  const { busy, act } = useRowAction(reload, {
    title: callOf(member),
    row: member,
    still: async () => ((await fetchCustomerProfile(member.id)).price_list_id ?? listId) === listId,
  });
  const remove = async () => {
    const sure = await ask({
      title: callOf(member),
      message: t('mobile.prices.remove_confirm'),
      yes: t('mobile.prices.remove'),
      danger: true,
    });
    if (sure) await act('remove', () => setCustomersPriceList([member.id], null));
  };
  return (
    <Panel pad={0} gap={0} style={{ paddingHorizontal: 14, borderRadius: 14 }}>
      <InnerRow
        first
        title={callOf(member)}
        sub={[member.phone, member.expeditor_name].filter(Boolean).join(' · ')}
        right={
          editable && (
            <Button
              size="s"
              look="line"
              tone="red"
              label={t('mobile.prices.remove')}
              busy={busy !== null}
              onPress={remove}
            />
          )
        }
      />
    </Panel>
  );
}

type HitProps = RowProps & { row: CustomerRow; first: boolean; lists: readonly PriceList[] };

/** A customer who was searched for, and the list that he has now. */
function Hit({ row, first, listId, lists, reload }: HitProps) {
  const { t } = useTranslation();
  const { busy, act } = useRowAction(reload, { title: callOf(row), row });
  const other = row.price_list_id && (lists.find((one) => one.id === row.price_list_id)?.name ?? '?');
  const here = row.price_list_id === listId;
  return (
    <InnerRow
      first={first}
      title={callOf(row)}
      sub={
        here
          ? t('mobile.prices.cust_here')
          : other
            ? t('mobile.prices.cust_now', { name: other })
            : t('mobile.prices.cust_no_list')
      }
      right={
        !here && (
          <Button
            size="s"
            label={t(other ? 'mobile.prices.cust_move' : 'mobile.prices.add')}
            look={other ? 'soft' : 'fill'}
            busy={busy !== null}
            onPress={() => act('move', () => setCustomersPriceList([row.id], listId))}
          />
        )
      }
    />
  );
}

type Props = { listId: string; lists: readonly PriceList[]; editable: boolean; reloadLists: () => void };

/** Who pays by a list; a search puts further customers on it. */
export function CustomersTab({ listId, lists, editable, reloadLists }: Props) {
  const { t } = useTranslation();
  const { data: members, error, refreshing, reload } = useFresh(() => fetchListCustomers(listId), { focus: false });
  const [query, setQuery] = useState('');
  const [moves, setMoves] = useState(0);
  const typed = query.trim();
  const asks = editable && typed.length >= 2;
  const search = () => searchCustomers(typed).catch(() => []);
  const found = useAnswer(search, asks ? `${moves} ${typed}` : null, { wait: 250, keep: true });
  const moved = () => {
    setMoves((n) => n + 1); // the search tells his new list
    reloadLists();
    return reload();
  };
  return (
    <ListFrame
      items={members}
      keyOf={(member) => member.id}
      row={(member) => <Member member={member} listId={listId} editable={editable} reload={moved} />}
      head={
        <>
          {editable && (
            <SearchBox inset placeholder={t('mobile.prices.cust_search')} value={query} onChangeText={setQuery} />
          )}
          {asks && !found.data && <ActivityIndicator color={colors.primary} />}
          {asks && found.data && found.data.length > 0 && (
            <Panel pad={0} gap={0} style={{ paddingHorizontal: 14 }}>
              {found.data.map((row, i) => (
                <Hit key={row.id} row={row} first={i === 0} listId={listId} lists={lists} reload={moved} />
              ))}
            </Panel>
          )}
          {asks && !found.busy && found.data?.length === 0 && (
            <Text style={kit.muted}>{t('mobile.prices.cust_none_found')}</Text>
          )}
          {asks && members && <SectionLabel>{t('mobile.prices.tab_customers', { n: members.length })}</SectionLabel>}
        </>
      }
      error={error}
      errorAbove={members !== null}
      empty={t('mobile.prices.cust_empty')}
      refreshing={refreshing}
      onRefresh={() => {
        reloadLists();
        return reload(true);
      }}
      foot={<Text style={kit.muted}>{t('mobile.prices.cust_hint')}</Text>}
    />
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Text } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { SearchBox } from '@/ui/form';
import { InnerRow } from '@/ui/innerRow';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useAnswer } from '@/ui/useAnswer';
import { useFresh } from '@/ui/useFresh';
import {
  fetchListCustomers,
  type ListMember,
  type PriceList,
  searchCustomers,
  setCustomersPriceList,
} from '../priceLists';
import type { CustomerRow } from '../records';

type Props = { listId: string; lists: readonly PriceList[]; editable: boolean; reloadLists: () => void };
const callOf = ({ name, phone }: Pick<CustomerRow, 'name' | 'phone'>) => name || phone || '—';

/** Who pays by a list; a search puts further customers on it. */
export function CustomersTab({ listId, lists, editable, reloadLists }: Props) {
  const { t } = useTranslation();
  const { data: members, error, refreshing, reload } = useFresh(() => fetchListCustomers(listId), { focus: false });
  const { busy, error: notMoved, run } = useAction();
  const [query, setQuery] = useState('');
  const typed = query.trim();
  const asks = editable && typed.length >= 2;
  const search = () => searchCustomers(typed).catch(() => []);
  const found = useAnswer(search, asks ? typed : null, { wait: 250, keep: true });
  const [moved, setMoved] = useState<ReadonlyMap<CustomerRow, string | null>>(new Map()); // since the search answered

  const move = ({ id }: ListMember, to: string | null) =>
    run(id, async () => {
      await setCustomersPriceList([id], to);
      const hit = found.data?.find((row) => row.id === id);
      if (hit) setMoved(new Map(moved).set(hit, to));
      reloadLists();
      await reload();
    });
  const remove = async (member: ListMember) => {
    const sure = await ask({
      title: callOf(member),
      message: t('mobile.prices.remove_confirm'),
      yes: t('mobile.prices.remove'),
      danger: true,
    });
    if (sure) await move(member, null);
  };
  const hit = (row: CustomerRow, first: boolean) => {
    const now = moved.has(row) ? moved.get(row) : row.price_list_id;
    const other = now && (lists.find((one) => one.id === now)?.name ?? '?');
    const here = now === listId;
    return (
      <InnerRow
        key={row.id}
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
              busy={busy === row.id}
              disabled={busy !== null}
              onPress={() => move(row, listId)}
            />
          )
        }
      />
    );
  };
  return (
    <ListFrame
      items={members}
      keyOf={(member) => member.id}
      row={(member) => (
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
                  busy={busy === member.id}
                  disabled={busy !== null}
                  onPress={() => remove(member)}
                />
              )
            }
          />
        </Panel>
      )}
      head={
        <>
          {editable && (
            <SearchBox inset placeholder={t('mobile.prices.cust_search')} value={query} onChangeText={setQuery} />
          )}
          {asks && !found.data && <ActivityIndicator color={colors.primary} />}
          {asks && found.data && found.data.length > 0 && (
            <Panel pad={0} gap={0} style={{ paddingHorizontal: 14 }}>
              {found.data.map((row, i) => hit(row, i === 0))}
            </Panel>
          )}
          {asks && !found.busy && found.data?.length === 0 && (
            <Text style={kit.muted}>{t('mobile.prices.cust_none_found')}</Text>
          )}
          {notMoved && <ErrorLine text={notMoved} />}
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

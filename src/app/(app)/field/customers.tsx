import { useRouter } from 'expo-router';
import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useFeatureAllowed } from '@/core/features';
import { Button } from '@/ui/button';
import { ownText } from '@/ui/errors';
import { SearchBox } from '@/ui/form';
import { money, unbroken } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton, FilterChips } from '@/ui/listKit';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { fetchMyCustomers } from '@/workspaces/field/customers';
import { CustomerCard, DepositCard, WaitingCard } from '@/workspaces/field/myCustomers/cards';
import { type CustomerFilter, FILTERS, loadDeposits, loadWaiting } from '@/workspaces/field/myCustomers/lines';
import { type Row, useMyLists } from '@/workspaces/field/myCustomers/useMyLists';

const keyOf = (row: Row) =>
  'customer' in row ? row.customer.id : 'deposit' in row ? row.deposit.store_id : row.request.id;

const EMPTY = {
  all: 'mobile.field.no_customers',
  debt: 'mobile.field.no_customers',
  deposit: 'mobile.field.no_customers',
  today: 'mobile.dist.today_empty',
  transit: 'mobile.dist.transit_empty',
  pending: 'mobile.field.cr_none',
} as const;

/** The agent's customers: who owes, where goods have to be counted or brought, and whom the office has yet to accept. */
export default function FieldCustomers() {
  const { t } = useTranslation();
  const router = useRouter();
  const allowed = useFeatureAllowed();
  const params = useParams<{ filter?: string }>();
  const [filter, setFilter] = useState<CustomerFilter>(FILTERS.find((one) => one === params.filter) ?? 'all');
  const [typed, setTyped] = useState('');
  const query = useDeferredValue(typed); // what is typed shows first

  const customers = useFresh(fetchMyCustomers, { errorText: ownText });
  const stores = useFresh(loadDeposits);
  const requests = useFresh(loadWaiting);
  const { counts, rows, debt } = useMyLists(customers.data, stores.data?.rows ?? null, requests.data, filter, query);

  if (!customers.data && !customers.error) return <PageState />;
  const ofCustomers = filter === 'all' || filter === 'debt' || filter === 'deposit';
  const side = ofCustomers ? null : filter === 'pending' ? requests : stores;
  const missing = side?.error && !side.data; // what did not load is no empty list

  return (
    <ListFrame
      items={rows}
      keyOf={keyOf}
      row={(row) =>
        'customer' in row ? (
          <CustomerCard line={row.customer} />
        ) : 'deposit' in row ? (
          <DepositCard row={row.deposit} transit={filter === 'transit'} />
        ) : (
          <WaitingCard request={row.request} />
        )
      }
      error={customers.error ?? side?.error}
      errorAbove
      empty={missing ? '' : t(query.trim() ? 'mobile.ui.nothing_found' : EMPTY[filter])}
      refreshing={customers.refreshing}
      onRefresh={() => {
        stores.reload();
        requests.reload();
        return customers.reload(true);
      }}
      head={
        <>
          {allowed('/field/new-customer') && <AddButton label={t('mobile.field.cr_new')} to="/field/new-customer" />}
          <SearchBox inset placeholder={t('mobile.field.search_customers')} value={typed} onChangeText={setTyped} />
          <FilterChips
            options={counts.map(([key, count]) => ({ key, label: `${t(`mobile.field.f_${key}`)} · ${count}` }))}
            value={filter}
            onChange={setFilter}
          />
          <View style={s.tools}>
            {ofCustomers && (
              <Text style={[kit.heading, s.total]}>
                {t('mobile.field.total_debt')}: {unbroken(money(debt))}
              </Text>
            )}
            {allowed('/field/map') && (
              <Button
                label={t('mobile.field.map_short')}
                icon="map-marker-outline"
                look="soft"
                leads
                onPress={() => router.navigate('/field/map')}
              />
            )}
          </View>
        </>
      }
    />
  );
}

const s = StyleSheet.create({
  tools: { ...kit.row, justifyContent: 'space-between' },
  total: { flex: 1, color: colors.danger },
});

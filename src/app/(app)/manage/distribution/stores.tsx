import { useRouter } from 'expo-router';
import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SearchBox } from '@/ui/form';
import { joined, money, qty } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton, FilterChips } from '@/ui/listKit';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useManagesDeposits } from '@/workspaces/distribution/rights';
import { fetchDeposits } from '@/workspaces/distribution/settlements';
import {
  type ListedStore,
  listedStores,
  ofChip,
  STORE_CHIPS,
  searched,
  stateOf,
} from '@/workspaces/distribution/storeList';
import { fetchStores, storeValue } from '@/workspaces/distribution/stores';

const SEARCH_ABOVE = 6;

/** Without the deposits nobody knows what is overdue; the stores are there all the same. */
async function load() {
  const [stores, deposits] = await Promise.all([fetchStores(), fetchDeposits('all').catch(() => ({ rows: [] }))]);
  return listedStores(stores, deposits.rows);
}

export default function DistributionStores() {
  const { t } = useTranslation();
  const { filter = 'all' } = useParams<{ filter?: string }>();
  const [chosen, setChosen] = useState(filter);
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  const manages = useManagesDeposits();
  const { data, error, refreshing, reload } = useFresh(load);

  const names = {
    all: t('mobile.activity.tab_all'),
    overdue: t('mobile.hubu.f_overdue'),
    transit: t('mobile.dist.in_transit'),
  };
  const all = data ?? [];
  return (
    <ListFrame
      items={data && searched(ofChip(all, chosen), shownQuery)}
      keyOf={({ store }) => store.id}
      row={(row) => <StoreRow row={row} />}
      error={data ? null : error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      empty={t('cons.stores.empty')}
      head={
        data && (
          <>
            {manages && <AddButton label={t('cons.stores.new')} to="/manage/distribution/new-store" />}
            <FilterChips
              options={STORE_CHIPS.map((key) => ({ key, label: `${names[key]} · ${ofChip(all, key).length}` }))}
              value={chosen as (typeof STORE_CHIPS)[number]}
              onChange={setChosen}
            />
            {all.length > SEARCH_ABOVE && (
              <SearchBox inset placeholder={t('mobile.dist.search_stores')} value={query} onChangeText={setQuery} />
            )}
          </>
        )
      }
    />
  );
}

function StoreRow({ row }: { row: ListedStore }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { store, deposit } = row;
  const units = numberOf(store.on_hand_qty, Number.NaN, Number.NaN);
  const badges = {
    inactive: { label: t('mobile.mgmt.status_inactive'), tone: 'grey' },
    overdue: { label: t('mobile.dist.overdue_days', { n: deposit?.overdue_days }), tone: 'red' },
    coming: { label: t('mobile.dist.in_transit_value', { amount: money(store.in_transit_value) }), tone: 'blue' },
  } as const;
  const state = stateOf(row);
  return (
    <ListRow
      icon="storefront-outline"
      tint="green"
      title={store.name}
      lines={3}
      subtitle={joined(
        store.customer_name,
        deposit?.expeditor_name,
        t('mobile.dist.units', { count: units, qty: qty(units) }),
      )}
      value={money(storeValue(store))}
      subLines={5}
      badge={state && badges[state]}
      onPress={() => router.navigate({ pathname: '/manage/distribution/store/[id]', params: { id: store.id } })}
    />
  );
}

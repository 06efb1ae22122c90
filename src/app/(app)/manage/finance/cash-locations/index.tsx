import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchCashLocations, fetchLocationBalances } from '@/core/company/moneyPlaces';
import { fetchPlaces } from '@/core/company/places';
import { hasPerm, useAuthStore } from '@/core/session';
import { joined, money } from '@/ui/format';
import { AddButton } from '@/ui/listKit';
import { numberOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { finErr } from '@/workspaces/finance/errors';
import { byKind, KIND_VISUAL } from '@/workspaces/finance/places';

async function load() {
  const [places, balances, shops] = await Promise.all([
    fetchCashLocations(true),
    fetchLocationBalances(),
    fetchPlaces().catch(() => []),
  ]);
  return {
    groups: byKind(places),
    balances: new Map(balances.map(({ id, balance }) => [id, numberOf(balance)])),
    shops: new Map(shops.map(({ id, name }) => [id, name])),
  };
}

/** Every place where the company holds money. */
export default function CashLocationsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'cash.write'));
  const { data, error, refreshing, reload } = useFresh(load, { errorText: finErr });
  if (!data) return <PageState error={error} onRetry={reload} />;
  const open = (id: string) => router.navigate({ pathname: '/manage/finance/cash-locations/[id]', params: { id } });
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={error}>
      {writes && <AddButton label={t('mobile.fin2.cl.add')} onPress={() => open('new')} />}
      <Text style={kit.muted}>{t('mobile.fin2.cl.intro')}</Text>
      {data.groups.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.cl.empty')}</Text>}
      {data.groups.flatMap(({ kind, places }) => [
        <SectionLabel key={kind}>{t(`mobile.fin2.cl.kind_${kind}`)}</SectionLabel>,
        ...places.map(({ id, name, active, shop_location_id, currency_code }) => {
          const balance = data.balances.get(id) ?? 0;
          return (
            <ListRow
              key={id}
              icon={KIND_VISUAL[kind].icon}
              tint={active ? KIND_VISUAL[kind].tint : 'grey'}
              title={name}
              subtitle={joined(shop_location_id && data.shops.get(shop_location_id), currency_code)}
              badge={active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
              value={money(balance)}
              valueColor={balance < 0 ? colors.danger : undefined}
              onPress={writes ? () => open(id) : undefined}
            />
          );
        }),
      ])}
    </PageScroll>
  );
}

import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { fetchCashLocations, fetchLocationBalances } from '@/core/company/moneyPlaces';
import { hasPerm, useAuthStore } from '@/core/session';
import { joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { finErr } from '@/workspaces/finance/errors';
import { KIND_VISUAL } from '@/workspaces/finance/places';

async function load() {
  const [places, balances] = await Promise.all([fetchCashLocations(), fetchLocationBalances()]);
  const known = new Map(balances.map(({ id, balance }) => [id, numberOf(balance)]));
  return places
    .filter((place) => place.kind === 'bank' && place.active)
    .map((place) => ({ ...place, balance: known.get(place.id) ?? 0 }));
}

export default function BankAccountsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'cash.write'));
  const { data, error, refreshing, reload } = useFresh(load, { errorText: finErr });
  const open = (id: string) => router.navigate({ pathname: '/manage/finance/bank-accounts/[id]', params: { id } });
  return (
    <ListFrame
      items={data}
      keyOf={(account) => account.id}
      row={({ id, name, iban, bank_name, currency_code, balance }) => (
        <ListRow
          {...KIND_VISUAL.bank}
          title={name}
          subtitle={joined(iban, bank_name, currency_code)}
          subLines={4}
          value={money(balance)}
          valueColor={balance < 0 ? colors.danger : undefined}
          onPress={writes ? () => open(id) : undefined}
        />
      )}
      head={writes && <AddButton label={t('mobile.fin2.ba.create_title')} onPress={() => open('new')} />}
      error={error}
      errorAbove
      empty={t('mobile.fin2.ba.no_accounts')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { SearchBox } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { fetchCounterparties, PARTY_TYPES } from '@/workspaces/finance/parties';

const CHOICES = ['all', ...PARTY_TYPES] as const;

/** Customers and suppliers as the ledger sees them. */
export default function CounterpartiesList() {
  const { t } = useTranslation();
  const router = useRouter();
  const [typed, setTyped] = useState('');
  const [chosen, setChosen] = useState<(typeof CHOICES)[number]>('all');
  const q = useDebounced(typed);
  const type = chosen === 'all' ? undefined : chosen;
  const { data, error, refreshing, reload } = useFresh(() => fetchCounterparties({ q, type }), {
    question: chosen,
    watch: q.trim(),
  });
  return (
    <ListFrame
      items={data}
      keyOf={(row) => `${row.party_type} ${row.id}`}
      row={({ party_type, id, name, voen, phone, open_balance }) => (
        <ListRow
          icon={party_type === 'customer' ? 'account-outline' : 'truck-outline'}
          tint={party_type === 'customer' ? 'blue' : 'orange'}
          title={name || '—'}
          subtitle={joined(t(`mobile.fin2.cp.party_${party_type}`), voen, phone)}
          subLines={3}
          value={numberOf(open_balance) === 0 ? undefined : money(open_balance)}
          onPress={() =>
            router.navigate({
              pathname: '/manage/finance/counterparties/[type]/[id]',
              params: { type: party_type, id },
            })
          }
        />
      )}
      head={
        <>
          <SearchBox placeholder={t('mobile.fin2.cp.search')} value={typed} onChangeText={setTyped} />
          <ChipSet
            options={CHOICES}
            value={chosen}
            onChange={(one) => setChosen(one === chosen ? 'all' : one)}
            labelOf={(one) => t(one === 'all' ? 'mobile.fin2.all' : `mobile.fin2.cp.party_${one}`)}
          />
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.fin2.cp.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

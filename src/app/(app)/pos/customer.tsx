import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ApiError } from '@/core/api';
import { ErrorLine } from '@/ui/errorLine';
import { SearchBox } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { ListRow } from '@/ui/rows';
import { useAnswer } from '@/ui/useAnswer';
import type { CustomerRow } from '@/workspaces/customers/records';
import { useSaleExtras } from '@/workspaces/pos/cart';
import { nameOf } from '@/workspaces/pos/checkout/tender';
import { searchPosCustomers } from '@/workspaces/pos/till';

export default function PosCustomerPicker() {
  const { t } = useTranslation();
  const router = useRouter();
  const [query, setQuery] = useState('');
  const { data, error } = useAnswer(() => searchPosCustomers(query), query, {
    wait: 250,
    keep: true,
    errorText: (e) => (e instanceof ApiError ? e.message : t('mobile.pos2.offline_error')),
  });
  const pick = (customer: CustomerRow | null) => {
    useSaleExtras.getState().setCustomer(customer);
    router.back();
  };
  const rows = error ? [] : data;
  return (
    <ListFrame
      items={rows}
      keyOf={(row) => row.id}
      row={(row) => <Row customer={row} onPress={() => pick(row)} />}
      empty={error ? null : t('mobile.pos2.no_customers')}
      head={
        <View style={{ gap: 10 }}>
          <SearchBox placeholder={t('mobile.pos2.customer_search')} value={query} onChangeText={setQuery} autoFocus />
          {error && <ErrorLine text={error} />}
          {rows && (
            <ListRow
              icon="account-off-outline"
              tint="purple"
              title={t('mobile.pos2.walk_in')}
              onPress={() => pick(null)}
            />
          )}
        </View>
      }
    />
  );
}

function Row({ customer, onPress }: { customer: CustomerRow; onPress: () => void }) {
  const { t } = useTranslation();
  const { status, phone, current_balance, available_credit } = customer;
  const name = nameOf(customer) ?? '—';
  const limited = available_credit !== null && available_credit !== undefined;
  const badge =
    status === 'blocked'
      ? ({ label: t('mobile.pos2.status_blocked'), tone: 'red' } as const)
      : status === 'inactive'
        ? ({ label: t('mobile.pos2.status_inactive'), tone: 'orange' } as const)
        : Number(customer.overdue_amount) > 0
          ? ({ label: t('mobile.pos2.has_overdue'), tone: 'orange' } as const)
          : null;
  const facts = joined(
    customer.name && phone,
    Number(current_balance) !== 0 && t('mobile.pos2.balance_short', { amount: money(current_balance) }),
    limited && t('mobile.pos2.available_short', { amount: money(available_credit) }),
  );
  return <ListRow avatar={name} title={name} subtitle={facts} badge={badge} onPress={onPress} />;
}

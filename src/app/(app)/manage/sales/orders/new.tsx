import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { SearchBox } from '@/ui/form';
import { joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useAnswer } from '@/ui/useAnswer';
import { type CustomerLookupRow, lookupCustomers } from '@/workspaces/customers/lookup';

/** The first step of an order: for whom it is. */
export default function NewOrderCustomer() {
  const { t } = useTranslation();
  const router = useRouter();
  const [typed, setTyped] = useState('');
  const [tries, setTries] = useState(0);
  const q = typed.trim();
  const found = useAnswer(() => lookupCustomers(q), JSON.stringify([q, tries]), { wait: q ? 250 : 0, keep: true });
  const pick = ({ customer_id: customer, name }: CustomerLookupRow) => {
    router.dismissTo('/manage/sales/orders'); // "back" then leads from the order to the list
    router.navigate({ pathname: '/field/order', params: { customer, name } });
  };
  return (
    <ListFrame
      items={found.data}
      keyOf={({ customer_id }) => customer_id}
      row={(customer) => (
        <ListRow
          avatar={customer.name}
          title={customer.name}
          subtitle={joined(customer.customer_no, customer.phone, (customer.shop_names ?? []).join(', '))}
          onPress={() => pick(customer)}
        />
      )}
      error={found.busy || found.data?.length ? null : found.error}
      onRefresh={() => setTries(tries + 1)}
      empty={t('mobile.sales2.customer_none')}
      head={
        <>
          <Text style={kit.muted}>{t('mobile.sales2.new_pick_customer')}</Text>
          <SearchBox
            inset
            autoFocus
            placeholder={t('mobile.sales2.customer_search')}
            value={typed}
            onChangeText={setTyped}
          />
        </>
      }
    />
  );
}

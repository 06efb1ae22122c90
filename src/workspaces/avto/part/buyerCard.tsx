import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { SearchBox } from '@/ui/form';
import { joined, NONE, serverQty } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useAnswer } from '@/ui/useAnswer';
import { avtoErr } from '../errors';
import { findPartsCustomers, type PartsCustomer } from '../parts';
import { usePartsBasket } from '../partsBasket';

const LEAST = 2;
const choose = (customer: PartsCustomer | null) => usePartsBasket.setState({ customer });

/** To whom the basket is sold: anybody, or a customer whose discount counts. */
export function BuyerCard() {
  const { t } = useTranslation();
  const customer = usePartsBasket((basket) => basket.customer);
  const [query, setQuery] = useState('');
  const [tries, setTries] = useState(0);
  const typed = query.trim();
  const found = useAnswer(
    () => findPartsCustomers(typed),
    customer || typed.length < LEAST ? null : `${tries} ${typed}`,
    { errorText: avtoErr },
  );
  if (customer) {
    const rate = numberOf(customer.discount_pct);
    return (
      <Panel title={t('svcA.customer')}>
        <View style={kit.row}>
          <View style={kit.fill}>
            <Text style={kit.title}>{customer.name || customer.phone || NONE}</Text>
            <Text style={kit.muted}>
              {joined(customer.phone, customer.tier, rate > 0 && `${t('partsA.discount')} ${serverQty(rate)}%`)}
            </Text>
          </View>
          <Tap onPress={() => choose(null)}>
            <Text style={kit.link}>{t('partsA.change_customer')}</Text>
          </Tap>
        </View>
      </Panel>
    );
  }
  return (
    <Panel title={t('svcA.customer')}>
      <SearchBox inset placeholder={t('partsA.customer_ph')} value={query} onChangeText={setQuery} />
      {found.error && <PageState inline error={found.error} onRetry={() => setTries((count) => count + 1)} />}
      {found.data?.length === 0 && <Text style={kit.muted}>{t('mobile.ui.nothing_found')}</Text>}
      {found.data?.map((one, i) => {
        const rate = numberOf(one.discount_pct);
        return (
          <InnerRow
            key={one.id}
            first={i === 0}
            title={one.name || one.phone || NONE}
            sub={joined(one.phone, rate > 0 && `−${serverQty(rate)}%`)}
            onPress={() => choose(one)}
          />
        );
      })}
    </Panel>
  );
}

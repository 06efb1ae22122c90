import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/button';
import { kit } from '@/ui/styles';
import type { ReorderRow } from '../orderControl';
import { callCustomer, orderRouteFor } from './rules';

/** What ends a delay: a call, or an order at once. */
export function ContactButtons({ customer }: { customer: Pick<ReorderRow, 'customer_id' | 'name' | 'phone'> }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { customer_id: id, name, phone } = customer;
  return (
    <View style={s.buttons}>
      {phone && (
        <Button
          label={t('mobile.oc.call')}
          icon="phone-outline"
          look="soft"
          leads
          onPress={() => callCustomer(phone)}
          style={kit.fill}
        />
      )}
      <Button
        label={t('mobile.oc.create_order')}
        icon="cart-plus"
        leads
        onPress={() => router.navigate(orderRouteFor(id, name))}
        style={s.order}
      />
    </View>
  );
}

const s = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: 10 },
  order: { flex: 1.25 }, // its label is the longer one
});

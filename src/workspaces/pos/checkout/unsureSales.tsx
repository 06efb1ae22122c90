import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useAuthStore } from '@/core/session';
import { useSyncStore } from '@/core/syncStore';
import { Button } from '@/ui/button';
import { joined, money, unbroken } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { returnRight } from '../returnRight';
import { usePosSettings } from '../settings';
import { forgetSale, lookForSales, type UnsureSale, useUnsureSales } from '../unsureSales';

/** Sales on credit of which the cashier does not know whether they are booked. */
export function UnsureSales() {
  const user = useAuthStore((s) => s.claims?.sub);
  const { user: owner, sales } = useUnsureSales();
  useEffect(() => {
    lookForSales();
    return useSyncStore.subscribe(() => void lookForSales()); // it moves every few seconds, as long as there is a network
  }, []);
  if (owner !== user) return null;
  return sales.map((sale) => <Sale key={sale.id} sale={sale} />);
}

function Sale({ sale: { id, customer, sum, found } }: { sale: UnsureSale }) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((s) => s.claims);
  const settings = usePosSettings();
  const isBooked = found !== undefined && found !== 'hidden';
  const text = () => {
    if (found === 'hidden') return t('mobile.common.booked.maybe');
    return found ? t('mobile.pos2.unsure_booked', { no: found.doc_no ?? '' }) : t('mobile.pos2.unsure_open');
  };
  return (
    <View style={s.sale}>
      <Notice tone="orange" icon="cloud-question-outline">
        <Text style={kit.strong}>{unbroken(joined(t('mobile.pos2.unsure_sale'), customer, money(sum)))}</Text>
        <Text style={kit.muted}>{text()}</Text>
        {found && (
          <View style={s.buttons}>
            {isBooked && returnRight(claims, settings) !== 'none' && (
              <Button
                size="s"
                look="line"
                label={t('mobile.pos2.returns.button')}
                onPress={() => router.navigate({ pathname: '/pos/return/[id]', params: { id } })}
              />
            )}
            <Button size="s" look="line" label={t('mobile.ui.ok')} onPress={() => forgetSale(id)} />
          </View>
        )}
      </Notice>
    </View>
  );
}

const s = StyleSheet.create({
  sale: { paddingBottom: 8 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});

import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, isForeign, joined, money, moneyPlain, unbroken } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { AvtoCost } from '../costs';

type Props = {
  id: string;
  costs: readonly AvtoCost[];
  /** Whether this user may add one. */
  adds: boolean;
};

/** What the car has cost so far. */
export function CarCosts({ id, costs, adds }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <Panel title={t('avto.tab_costs')}>
      {costs.length === 0 && <Text style={kit.muted}>{t('mobile.avto.no_costs')}</Text>}
      <View>
        {costs.map((cost, i) => (
          <InnerRow
            key={cost.id}
            first={i === 0}
            title={codeText('avto.cost_', cost.cost_type)}
            sub={joined(fmtDate(cost.cost_date), cost.payee, codeText('avto.paid_', cost.paid_account ?? 'owed'))}
            subLines={3}
            right={<Amounts cost={cost} />}
          />
        ))}
      </View>
      {costs.length > 0 && (
        <Pair
          bold="both"
          line="above"
          label={t('avto.landed_title')}
          value={money(sumMoney(costs.map((cost) => cost.amount_azn)))}
        />
      )}
      {adds && (
        <Button
          leads
          look="soft"
          icon="camera-plus-outline"
          label={t('mobile.avto.add_cost_photo')}
          onPress={() => router.navigate(`/avto/car/cost?id=${encodeURIComponent(id)}`)}
        />
      )}
    </Panel>
  );
}

/** In manats, and below as it was paid. */
const Amounts = ({ cost: { amount_azn, amount, currency, rate } }: { cost: AvtoCost }) => (
  <View style={s.amounts}>
    <Text style={kit.amount}>{unbroken(money(amount_azn))}</Text>
    {isForeign(currency) && (
      <Text style={[kit.muted, s.right]}>{`${unbroken(`${moneyPlain(amount)} ${currency}`)} × ${Number(rate)}`}</Text>
    )}
  </View>
);

const s = StyleSheet.create({
  amounts: { alignItems: 'flex-end', maxWidth: '48%' },
  right: { textAlign: 'right' },
});

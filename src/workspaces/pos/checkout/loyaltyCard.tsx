import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { money } from '@/ui/format';
import { keepDigits } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useSaleExtras, useSaleTotals } from '../cart';
import { birthdayPctFor } from '../pricing';
import { usePosSettings } from '../settings';

/** Points to pay with, and the discount of the birth month. */
export function LoyaltyCard() {
  const { t } = useTranslation();
  const settings = usePosSettings();
  const { customer, pointsToRedeem, setPointsToRedeem } = useSaleExtras();
  const { usablePoints, pointsDiscount, birthdayDiscount } = useSaleTotals();
  const balance = Number(customer?.points_balance) || 0;
  const redeems = balance > 0 && Number(settings?.loyalty_points_redeem_rate) > 0;
  const pct = birthdayPctFor(customer?.birthday_date, settings);
  if (!customer || (!redeems && pct === 0)) return null;
  return (
    <Panel>
      {redeems && (
        <>
          <Text style={kit.muted}>
            {`${t('mobile.pos2.loyalty.redeem')} · ${t('mobile.pos2.loyalty.available', { count: balance, points: balance })}`}
          </Text>
          <View style={kit.row}>
            <View style={kit.fill}>
              <Field
                accessibilityLabel={t('mobile.pos2.loyalty.redeem')}
                keyboardType="number-pad"
                placeholder="0"
                value={pointsToRedeem ? String(pointsToRedeem) : ''}
                onChangeText={(text) => setPointsToRedeem(Math.min(balance, Number(keepDigits(text))))}
              />
            </View>
            <Button
              look="soft"
              style={s.all}
              label={t('mobile.pos2.loyalty.use_all')}
              onPress={() => setPointsToRedeem(balance)}
            />
          </View>
          {usablePoints > 0 && (
            <Text style={kit.strong}>
              {t('mobile.pos2.loyalty.value', {
                count: usablePoints,
                points: usablePoints,
                amount: money(pointsDiscount),
              })}
            </Text>
          )}
        </>
      )}
      {pct > 0 && (
        <Text style={kit.strong}>{t('mobile.pos2.loyalty.birthday', { pct, amount: money(birthdayDiscount) })}</Text>
      )}
    </Panel>
  );
}

const s = StyleSheet.create({ all: { flexShrink: 1, maxWidth: '55%' } });

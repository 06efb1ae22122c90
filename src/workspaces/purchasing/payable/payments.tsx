import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, joined, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { PayablePayment } from '../payables';

/** What was paid for a debt, with the ways to put a payment right. */
export function PayablePayments({ payments }: { payments: readonly PayablePayment[] }) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const go = (action: 'edit' | 'cancel', id: string) => () =>
    router.navigate(`/manage/purchasing/supplier-payments/${action}/${encodeURIComponent(id)}`);
  return (
    <>
      <SectionLabel>{t('mobile.pur2.payable.payments')}</SectionLabel>
      {payments.length === 0 && <Text style={kit.muted}>{t('mobile.pur2.payable.no_payments')}</Text>}
      {payments.map((one) => {
        const gone = one.status === 'cancelled';
        const live = !gone && numberOf(one.amount) > 0;
        return (
          <Panel key={one.id}>
            <View style={kit.row}>
              <Text style={[kit.title, kit.fill]}>{fmtDate(one.created_at)}</Text>
              <Text style={[kit.amount, gone && { textDecorationLine: 'line-through', color: colors.textMuted }]}>
                {money(gone ? (one.cancelled_amount ?? one.amount) : one.amount)}
              </Text>
            </View>
            <Text style={kit.muted}>
              {joined(
                one.from_advance ? t('apc.from_advance') : one.method && codeText('mobile.pur2.method.', one.method),
                one.account && codeText('accounts.', one.account),
                one.note,
              )}
            </Text>
            {gone && <Text style={kit.error}>{t('apc.already_cancelled', { reason: one.cancel_reason ?? '' })}</Text>}
            <View style={kit.wrap}>
              {live && !one.from_advance && hasPerm(claims, 'ap.payment.edit') && (
                <Button size="s" look="soft" label={t('apc.edit')} leads onPress={go('edit', one.id)} />
              )}
              {live && hasPerm(claims, 'ap.payment.cancel') && (
                <Button
                  size="s"
                  look="soft"
                  tone="red"
                  label={t(one.from_advance ? 'apc.cancel_advance' : 'apc.cancel')}
                  leads
                  onPress={go('cancel', one.id)}
                />
              )}
            </View>
          </Panel>
        );
      })}
    </>
  );
}

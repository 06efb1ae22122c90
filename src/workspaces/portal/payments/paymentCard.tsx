import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { PortalPayment } from '@/core/portal';
import { fmtDateTime, joined, money, unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { methodLabel } from './methodLabel';

/** Money that an agent has taken; the customer ticks what he has really paid. */
export function PaymentCard({ payment, onConfirm }: { payment: PortalPayment; onConfirm: Press }) {
  const { t } = useTranslation();
  const { doc_ref, date, method, expeditor_name, amount, status, confirmed_at } = payment;
  return (
    <Panel>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.title}>{doc_ref}</Text>
          <Text style={kit.muted}>{unbroken(joined(fmtDateTime(date), methodLabel(method), expeditor_name))}</Text>
        </View>
        <Text style={kit.amount}>{money(amount)}</Text>
      </View>
      {status === 'pending' && (
        <Tap role="checkbox" on={false} onPress={onConfirm} style={[kit.row, s.tick]}>
          <Icon name="checkbox-blank-outline" size={24} color={colors.warning} />
          <Text style={[s.text, { color: colors.warning }]}>{t('portal.pay_tick')}</Text>
        </Tap>
      )}
      {status === 'confirmed' && (
        <View style={kit.row}>
          <Icon name="checkbox-marked" size={24} color={TINT.green.fg} />
          <Text style={[s.text, { color: TINT.green.fg }]}>
            {confirmed_at
              ? t('mobile.portal.pay_confirmed', { at: fmtDateTime(confirmed_at) })
              : t('mobile.mgmt.status_confirmed')}
          </Text>
        </View>
      )}
    </Panel>
  );
}

const s = StyleSheet.create({
  tick: {
    minHeight: 44,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderWidth: 1.5,
    borderColor: TINT.orange.fg,
    borderRadius: 12,
  },
  text: { ...fonts.bodyMedium, flex: 1, fontSize: 14.5 },
});

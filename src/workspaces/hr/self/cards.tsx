import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { sharePdf } from '@/core/files';
import { codeText } from '@/i18n/codeText';
import { monthLabel } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { ownText } from '@/ui/errors';
import { Figure, Figures } from '@/ui/figure';
import { decimal, joined, money, serverQty, unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import type { LeaveBalance } from '../leaveBalances';
import { type OwnPayslip, ownPayslipPdf } from '../own';
import { daysOfTrip, TripStatusPill } from '../trip/tripCard';
import type { BusinessTrip } from '../trips';

/** How many days of each kind of leave are left. */
export function Balances({ of }: { of: readonly LeaveBalance[] }) {
  const { t } = useTranslation();
  const days = (n: LeaveBalance['available']) => decimal(serverQty(n));
  return (
    <Figures across={of.length > 1 ? 2 : 1}>
      {of.map((one) => (
        <Figure
          key={one.id}
          lead={<View style={[styles.dot, { backgroundColor: one.leave_type_color || colors.textMuted }]} />}
          label={one.leave_type_name}
          value={`${days(one.available)} ${t('mobile.hr2.w.my.days_left')}`}
          subLines={4}
          sub={t('mobile.hr2.my.used_reserved', { used: days(one.used_days), reserved: days(one.reserved_days) })}
        />
      ))}
    </Figures>
  );
}

/** A payslip; a press shares its PDF. */
export function Payslip({ of }: { of: OwnPayslip }) {
  const { t, i18n } = useTranslation();
  const [busy, setBusy] = useState(false);
  const share = async () => {
    setBusy(true);
    await sharePdf(ownPayslipPdf(of.run_id), `payslip_${of.period}.pdf`).catch((e) =>
      tell(t('mobile.hr2.my.pdf_failed'), ownText(e)),
    );
    setBusy(false);
  };
  const isLast = of.run_type === 'FINAL_SETTLEMENT';
  return (
    <Tap onPress={share} busy={busy} style={[kit.card, styles.payslip]}>
      <View style={kit.row}>
        <Text style={[kit.heading, kit.fill]}>
          {joined(monthLabel(`${of.period}-01`, i18n.language), isLast && t('mobile.hr2.w.pr.types.FINAL_SETTLEMENT'))}
        </Text>
        <Pill
          label={codeText('mobile.hr2.w.pr.status.', of.status)}
          tone={of.status === 'APPROVED' ? 'orange' : 'green'}
        />
      </View>
      <Text style={kit.muted}>
        {unbroken(
          joined(
            `${t('mobile.hr2.my.gross')}: ${money(of.gross)}`,
            `${t('mobile.hr2.my.deductions')}: ${money(of.total_deductions)}`,
          ),
        )}
      </Text>
      <View style={kit.row}>
        <Text style={[kit.text, kit.fill]}>
          {t('mobile.hr2.my.net')}: <Text style={kit.amount}>{money(of.net_pay)}</Text>
        </Text>
        {busy ? <ActivityIndicator color={TINT.red.fg} /> : <Icon name="share-variant" size={20} color={TINT.red.fg} />}
        <Text style={[kit.strong, { color: TINT.red.fg }]}>PDF</Text>
      </View>
    </Tap>
  );
}

export const OwnTrip = ({ of }: { of: BusinessTrip }) => (
  <Panel title={joined(of.trip_no, of.destination)} right={<TripStatusPill status={of.status} />}>
    <Text style={kit.muted}>{daysOfTrip(of)}</Text>
  </Panel>
);

const styles = StyleSheet.create({
  dot: { width: 10, height: 10, borderRadius: 5 },
  payslip: { gap: 6, padding: 14 },
});

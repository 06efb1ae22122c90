import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { minus, money, serverQty } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf, sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, type Tone, toneOf } from '@/ui/theme';
import type { SimplePayslip } from '../payslips';

const TONE: Record<string, Tone> = { draft: 'grey', approved: 'blue', paid: 'green' };

type Props = {
  of: SimplePayslip;
  name: string;
  /** Whether it shows all there is. */
  open: boolean;
  busy: boolean;
  onPress: Press;
  onApprove: Press;
  onDelete: Press;
};

/** A payslip; a press shows how its sum comes about. */
export function PayslipCard({ of, name, open, busy, onPress, onApprove, onDelete }: Props) {
  const { t } = useTranslation();
  const { status, gross_pay, net_pay, notes } = of;
  return (
    <Panel>
      <Tap onPress={onPress} style={{ gap: 6 }}>
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]}>{name}</Text>
          <Pill label={codeText('mobile.hr2.x.ps.status_', status)} tone={toneOf(TONE, status)} />
          <Icon name={open ? 'chevron-up' : 'chevron-down'} size={22} color={colors.textMuted} />
        </View>
        <Pair label={t('mobile.hr2.x.ps.gross')} value={money(gross_pay)} />
        <Pair label={t('mobile.hr2.x.ps.deductions')} value={minus(sumMoney([gross_pay, -numberOf(net_pay)]))} />
        <Pair label={t('mobile.hr2.x.ps.net')} value={money(net_pay)} bold="both" />
        {open && <Details of={of} />}
        {open && !!notes && <Text style={kit.muted}>{notes}</Text>}
      </Tap>
      {status === 'draft' && (
        <View style={kit.wrap}>
          <Button size="s" look="soft" tone="red" label={t('mobile.hr2.x.delete')} onPress={onDelete} />
          <Button size="s" label={t('mobile.hr2.approve')} busy={busy} onPress={onApprove} />
        </View>
      )}
    </Panel>
  );
}

function Details({ of }: { of: SimplePayslip }) {
  const { t } = useTranslation();
  const { advance_deductions: advances, other_deductions: other } = of;
  const insurance = sumMoney([of.unemployment_employee, of.medical_employee]);
  return (
    <>
      <Pair label={t('mobile.hr2.x.ps.working_days')} value={serverQty(of.working_days)} />
      <Pair label={t('mobile.hr2.x.ps.days_present')} value={serverQty(of.days_present)} />
      <Pair label={t('mobile.hr2.x.ps.income_tax')} value={minus(of.income_tax)} />
      <Pair label={t('mobile.hr2.x.ps.dsmf_employee')} value={minus(of.dsmf_employee)} />
      <Pair label={t('mobile.hr2.x.ps.unemp_medical')} value={minus(insurance)} />
      <Pair label={t('mobile.hr2.x.ps.dsmf_employer')} value={money(of.dsmf_employer)} />
      {numberOf(advances) > 0 && <Pair label={t('mobile.hr2.x.ps.advances')} value={minus(advances)} />}
      {numberOf(other) > 0 && <Pair label={t('mobile.hr2.x.ps.other')} value={minus(other)} />}
    </>
  );
}

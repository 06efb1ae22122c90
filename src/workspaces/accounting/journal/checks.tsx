import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { precheck } from './form';

type Props = { checks: ReturnType<typeof precheck>; hasReason: boolean };

/** The totals of an entry and what would keep it from being posted. */
export function Checks({ checks: { debit, credit, diff, balanced, controls, gap }, hasReason }: Props) {
  const { t } = useTranslation();
  const approves = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.approve'));
  return (
    <Panel gap={6}>
      <Pair label={t('mobile.fin2.gl.debit')} value={money(debit)} bold="value" />
      <Pair label={t('mobile.fin2.gl.credit')} value={money(credit)} bold="value" />
      {balanced ? (
        <Text style={[kit.strong, { color: TINT.green.fg }]}>{t('mobile.acc3.acc.je_balanced')}</Text>
      ) : debit !== 0 || credit !== 0 ? (
        <Text style={[kit.strong, { color: colors.warning }]}>
          {t('mobile.acc3.acc.je_unbalanced', { diff: money(diff) })}
        </Text>
      ) : null}
      <Text style={kit.heading}>{t('mobile.acc3.gl.precheck')}</Text>
      <CheckLine ok={balanced} text={t('mobile.acc3.gl.check_balanced')} />
      <CheckLine ok={!gap} text={t('mobile.acc3.gl.check_dims')} />
      {controls.length > 0 && (
        <CheckLine
          warns
          ok={hasReason}
          text={t(approves ? 'mobile.acc3.gl.check_control_self' : 'mobile.acc3.gl.check_control_approval')}
        />
      )}
    </Panel>
  );
}

function CheckLine({ ok, warns, text }: { ok: boolean; warns?: boolean; text: string }) {
  const color = !ok ? colors.danger : warns ? colors.warning : TINT.green.fg;
  return (
    <View style={[kit.row, { gap: 8 }]}>
      <Icon name={!ok ? 'close-circle' : warns ? 'alert-circle' : 'check-circle'} size={20} color={color} />
      <Text style={[kit.text, kit.fill]}>{text}</Text>
    </View>
  );
}

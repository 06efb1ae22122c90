import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { decimal, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Bar, Line } from '@/ui/reportCards';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import type { SubsMonth } from '../figures';

const change = (sign: '+' | '−', amount: Amount | null | undefined) => {
  const sum = numberOf(amount);
  return sum === 0 ? '–' : sign + money(sum);
};

/** How the revenue has changed in a month. `most`: the greatest of all months. */
export function MonthCard({ of, most }: { of: SubsMonth; most: number }) {
  const { t } = useTranslation();
  const isReckoned = of.source === 'invoices';
  return (
    <Panel title={of.month + (isReckoned ? ' *' : '')} gap={2}>
      <Bar label={t('mgmt.subs.end')} value={money(of.end)} share={numberOf(of.end) / most} color={TINT.green.fg} />
      <Line label={t('mgmt.subs.start')} value={money(of.start)} />
      <Line label={t('mgmt.subs.new')} value={change('+', of.new)} />
      <Line label={t('mgmt.subs.expansion')} value={change('+', of.expansion)} />
      <Line
        label={t('mgmt.subs.contraction')}
        value={change('−', of.contraction)}
        amber={numberOf(of.contraction) > 0}
      />
      <Line label={t('mgmt.subs.churn')} value={change('−', of.churn)} red={numberOf(of.churn) > 0} />
      <Line label={t('mgmt.subs.contracts')} value={String(of.contracts)} />
      <Line label={t('mgmt.subs.churn_rate')} value={`${decimal(of.churn_rate)}%`} />
      <Line label={t('mgmt.subs.billed')} value={money(of.billed)} />
      {isReckoned && <Text style={kit.muted}>{`* ${t('mgmt.subs.from_invoices')}`}</Text>}
    </Panel>
  );
}

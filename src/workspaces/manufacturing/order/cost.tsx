import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { joined, money, NONE, unbroken } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { ProductionOrder } from '../productionOrders';
import { costsOf, signed, toneOfDiff } from './costRules';

type Props = {
  /** A kind of cost, or `total`. */
  type: string;
  plan: Amount | null;
  actual: Amount;
  /** By how much it is above the plan; null without one. */
  diff: number | null;
  /** The colour of no difference. */
  none?: string;
  /** What stands behind the difference. */
  more?: string;
  why?: string | null;
};

/** A kind of cost as it was planned and as it has turned out. */
export function PlanActual({ type, plan, actual, diff, none = colors.textMuted, more = '', why }: Props) {
  const { t } = useTranslation();
  const isTotal = type === 'total';
  return (
    <View style={[kit.divided, { gap: 2, paddingTop: 8 }]}>
      <Pair
        bold={isTotal ? 'both' : 'value'}
        label={isTotal ? t('mobile.mfg2.ord.cost.total') : codeText('mobile.mfg2.ord.ctype.', type)}
        value={diff === null ? NONE : signed(diff) + more}
        color={diff === null ? colors.textMuted : toneOfDiff(diff, none)}
      />
      <Text style={kit.muted}>
        {unbroken(
          joined(
            `${t('mobile.mfg2.ord.cost.planned')} ${plan === null ? NONE : money(plan)}`,
            `${t('mobile.mfg2.ord.cost.actual')} ${money(actual)}`,
          ),
        )}
      </Text>
      {why && <Text style={kit.muted}>{why}</Text>}
    </View>
  );
}

/** What an order was planned to cost, and what it has cost so far. */
export function OrderCost({ order }: { order: ProductionOrder }) {
  const { t } = useTranslation();
  const { rows, total, hasPlan } = costsOf(order);
  return (
    <Panel title={t('mobile.mfg2.ord.cost.title')}>
      {[...rows, total].map(({ type, plan, actual }) => (
        <PlanActual
          key={type}
          type={type}
          plan={hasPlan ? plan : null}
          actual={actual}
          diff={hasPlan ? actual - Number(plan ?? 0) : null}
        />
      ))}
      {!hasPlan && <Text style={kit.muted}>{t('mobile.mfg2.ord.cost.no_plan')}</Text>}
      {Number(order.rejected_cost ?? 0) > 0 && (
        <Pair label={t('mobile.mfg2.ord.cost.rejected_cost')} value={money(order.rejected_cost)} />
      )}
    </Panel>
  );
}

import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { FitText } from '@/ui/fitText';
import { joined, minus, money, serverQty, unbroken } from '@/ui/format';
import { Icon, type IconName } from '@/ui/icon';
import { Pair } from '@/ui/pair';
import { IconTile, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT, type Tone } from '@/ui/theme';
import type { DrillKind, ManagerSummary } from '../dashboard';
import { bucketsOf, expensesText } from './rules';

type CardProps = {
  icon: IconName;
  tone: Tone;
  title: string;
  value: Amount;
  red?: boolean;
  sub?: string;
  onPress: () => void;
  children?: ReactNode;
};

function SummaryCard({ icon, tone, title, value, red, sub, onPress, children }: CardProps) {
  return (
    <Tap onPress={onPress} style={[kit.card, styles.card]}>
      <View style={kit.row}>
        <IconTile icon={icon} tint={tone} size={40} />
        <Text style={[kit.title, kit.fill]}>{title}</Text>
        <Icon name="chevron-right" size={22} color={colors.textMuted} />
      </View>
      <FitText style={[styles.value, red && { color: TINT.red.fg }]}>{money(value)}</FitText>
      {sub && <Text style={kit.muted}>{sub}</Text>}
      {children}
    </Tap>
  );
}

type Props = { summary: ManagerSummary; onOpen: (kind: DrillKind) => void };

/** The business over a period: each card opens what it is made of. */
export function SummaryCards({ summary, onOpen }: Props) {
  const { t } = useTranslation();
  const { deposit, actual_sales, approved_pending, collected, customer_debt, profit, as_of } = summary;
  const hasCost = deposit.value_cost !== null && deposit.value_cost !== undefined;
  return (
    <>
      <SummaryCard
        icon="package-variant-closed"
        tone="purple"
        title={t('mgrdash.deposit')}
        value={deposit.value}
        sub={joined(`${t('mgrdash.qty')}: ${serverQty(deposit.qty)}`, t('mgrdash.at_selling_price'))}
        onPress={() => onOpen('deposits')}
      >
        {hasCost && <Pair label={t('monthend.value_cost')} value={money(deposit.value_cost)} />}
      </SummaryCard>
      <SummaryCard
        icon="trending-up"
        tone="green"
        title={t('mgrdash.actual_sales')}
        value={actual_sales.net}
        sub={joined(
          `${t('mgrdash.gross')} ${money(actual_sales.gross)}`,
          `${t('mgrdash.returns')} ${minus(actual_sales.returns)}`,
        )}
        onPress={() => onOpen('sales')}
      >
        {!!approved_pending && approved_pending.count > 0 && (
          <View style={styles.pending}>
            <Text style={styles.pendingText}>
              {unbroken(`${t('mgrdash.approved_pending')}: ${money(approved_pending.net)} (${approved_pending.count})`)}
            </Text>
            <Pill tone="orange" label={t('mgrdash.status_confirmed')} />
          </View>
        )}
      </SummaryCard>
      <SummaryCard
        icon="cash-check"
        tone="blue"
        title={t('mgrdash.payments')}
        value={collected.amount}
        sub={t('mobile.mgr.payments_count', { count: collected.count })}
        onPress={() => onOpen('payments')}
      />
      <SummaryCard
        icon="account-cash-outline"
        tone="red"
        title={t('mgrdash.debt')}
        value={customer_debt.total}
        red={Number(customer_debt.total) > 0}
        sub={t('mobile.mgr.debt_as_of', { date: as_of })}
        onPress={() => onOpen('debt')}
      >
        {customer_debt.aging && (
          <View style={styles.ages}>
            {bucketsOf(customer_debt.aging).map(({ label, tone, amount }) => (
              <View key={label} style={[styles.age, { backgroundColor: TINT[tone].bg }]}>
                <Text style={[styles.days, { color: TINT[tone].fg }]}>{label}</Text>
                <FitText style={kit.strong}>{money(amount)}</FitText>
              </View>
            ))}
          </View>
        )}
      </SummaryCard>
      <SummaryCard
        icon="chart-line"
        tone="teal"
        title={t('mgrdash.profit')}
        value={profit.profit}
        red={Number(profit.profit) < 0}
        onPress={() => onOpen('profit')}
      >
        <View>
          <Pair label={t('mgrdash.net_sales')} value={money(profit.net_sales)} />
          <Pair label={t('mgrdash.cogs')} value={minus(profit.cogs)} />
          <Pair label={t('mgrdash.expenses')} value={expensesText(profit.expenses)} />
        </View>
      </SummaryCard>
    </>
  );
}

const styles = StyleSheet.create({
  card: { padding: 14, gap: 8 },
  value: { ...fonts.display, fontSize: 26, color: colors.text, fontVariant: ['tabular-nums'] },
  pending: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  pendingText: { ...fonts.bodyMedium, fontSize: 14, color: TINT.orange.fg },
  ages: { flexDirection: 'row', gap: 8 },
  age: { flex: 1, padding: 8, gap: 2, borderRadius: 10 },
  days: { ...fonts.bodyBold, fontSize: 12.5 },
});

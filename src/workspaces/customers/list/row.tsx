import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { daysSince } from '@/ui/days';
import { fmtDate, joined, money, NONE, unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { Avatar, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { useNow } from '@/ui/useDay';
import type { CustomerRow } from '../records';

/** What a customer owes and has paid ahead. Without branches the balance alone tells both. */
export function amountsOf(c: CustomerRow, branchesOn: boolean) {
  const balance = numberOf(c.current_balance, 0, 0);
  const late = numberOf(c.overdue_amount, 0, 0) > 0;
  return branchesOn
    ? {
        debt: numberOf(c.debt_amount, 0, 0),
        advance: numberOf(c.advance_amount, 0, 0),
        old: numberOf(c.old_debt_amount, 0, 0),
        late,
      }
    : { debt: Math.max(balance, 0), advance: Math.max(-balance, 0), old: 0, late };
}

type Props = {
  c: CustomerRow;
  branchesOn: boolean;
  withExpeditor: boolean;
  priceListName?: string;
  picking: boolean;
  picked: boolean;
  onPress: () => void;
  onLongPress?: () => void;
  onBranches: () => void;
};

export function CustomerListRow({ c, branchesOn, withExpeditor, priceListName, picking, picked, ...on }: Props) {
  const { t } = useTranslation();
  const place = joined(
    withExpeditor && (c.expeditor_name || t('mobile.cust3.list.no_expeditor')),
    c.district,
    c.parent_customer_name && joined(c.parent_customer_name, c.branch_type_name),
  );
  const branches = branchesOn && (c.is_business || !!c.branch_count);
  return (
    <View style={[kit.card, picked && styles.picked]}>
      <Tap
        role={picking ? 'checkbox' : 'button'}
        on={picking ? picked : undefined}
        onPress={on.onPress}
        onLongPress={on.onLongPress}
        style={styles.row}
      >
        {picking ? (
          <View style={styles.box}>
            <Icon
              name={picked ? 'checkbox-marked' : 'checkbox-blank-outline'}
              size={26}
              color={picked ? colors.primary : colors.textMuted}
            />
          </View>
        ) : (
          <Avatar name={c.name || c.phone || '?'} />
        )}
        <View style={styles.texts}>
          <Text style={kit.title} numberOfLines={2}>
            {c.name || NONE}
          </Text>
          <Text style={kit.muted} numberOfLines={2}>
            {joined(c.doc_no, c.phone)}
          </Text>
          {place !== '' && (
            <Text style={kit.muted} numberOfLines={3}>
              {place}
            </Text>
          )}
          <View style={styles.pills}>
            {c.status && c.status !== 'active' && (
              <Pill tone={c.status === 'blocked' ? 'red' : 'grey'} label={t(`mobile.cust3.list.status_${c.status}`)} />
            )}
            {priceListName && <Pill tone="purple" label={priceListName} />}
          </View>
        </View>
        <Amounts c={c} branchesOn={branchesOn} />
      </Tap>
      {branches && (
        <Tap onPress={picking ? undefined : on.onBranches} style={styles.branches}>
          <Pill tone="blue" label={t('mobile.cust3.list.branches_n', { count: c.branch_count ?? 0 })} />
        </Tap>
      )}
    </View>
  );
}

function Amounts({ c, branchesOn }: Pick<Props, 'c' | 'branchesOn'>) {
  const { t } = useTranslation();
  const { debt, advance, old, late } = amountsOf(c, branchesOn);
  const now = useNow();
  const days = c.last_sale_at ? daysSince(c.last_sale_at, now) : null;
  return (
    <View style={styles.amounts}>
      {debt > 0 && <Text style={[kit.amount, late && styles.late]}>{unbroken(money(debt))}</Text>}
      {late && c.overdue_days != null && (
        <Text style={[styles.small, styles.late]}>{t('mobile.cust3.list.late_days', { count: c.overdue_days })}</Text>
      )}
      {advance > 0 && (
        <Text style={[styles.small, styles.advance]}>
          {unbroken(t('mobile.cust3.list.advance', { amount: money(advance) }))}
        </Text>
      )}
      {old > 0 && (
        <Text style={[styles.small, styles.late]}>
          {unbroken(t('mobile.cust3.list.old_debt', { amount: money(old) }))}
        </Text>
      )}
      {days !== null && (
        <Text style={[styles.small, days > 30 && styles.longAgo]}>
          {days > 0 ? fmtDate(c.last_sale_at) : t('mobile.cust3.list.today')}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12, minHeight: 68, paddingHorizontal: 12, paddingVertical: 10 },
  picked: { borderColor: colors.primary },
  box: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 2 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 6 },
  branches: { alignSelf: 'flex-start', marginLeft: 64, marginTop: -8, paddingBottom: 10 }, // below the texts
  amounts: { alignItems: 'flex-end', maxWidth: '36%', gap: 2 },
  small: { ...fonts.body, fontSize: 12.5, textAlign: 'right', color: colors.textMuted },
  late: { color: colors.danger },
  advance: { color: TINT.green.fg },
  longAgo: { color: colors.warning },
});

/*
 * Lists the leave types as cards and offers two ways to get more of them: a form for one new type,
 * and a seeding action that reports its result in a message. One record holds the list, its error
 * and its busy state, and the seed row, the refresh gesture and the cards all draw on it. A tapped
 * card opens the same form route as the add button, with the type's id added to the params.
 */
import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { tell } from '@/ui/dialog';
import { joined, lower, serverQty } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { MenuGroup, MenuRow, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useRecord } from '@/ui/useRecord';
import { ruleErr } from '@/workspaces/hr/errors';
import { fetchLeaveTypes, type LeaveType, seedLeaveTypes } from '@/workspaces/hr/leaveTypes';

/** The kinds of leave, each with its rules. */
export default function LeaveTypes() {
  const { t } = useTranslation();
  const types = useRecord(() => fetchLeaveTypes(), { title: t('mobile.hr2.action_failed'), errorText: ruleErr });
  // The last callback gets what seedLeaveTypes resolves to and puts it into the message as n. The
  // row that calls this is disabled while busy is not null, so a second tap can't start another
  // seeding during the first.
  const seed = () => types.act('seed', seedLeaveTypes, (n) => tell(t('mobile.hr2.w.seeded', { n })));
  return (
    <ListFrame
      items={types.data}
      keyOf={(one) => one.id}
      row={(one) => <TypeCard of={one} />}
      head={
        <>
          <AddButton label={t('mobile.hr2.w.new_leave_type')} to="/manage/hr/leave/type" />
          <MenuGroup>
            <MenuRow
              first
              lines={2}
              icon="scale-balance"
              tint="purple"
              title={t('mobile.hr2.w.seed_az_types')}
              disabled={types.busy !== null}
              onPress={seed}
            />
          </MenuGroup>
        </>
      }
      error={types.error}
      errorAbove
      empty={t('mobile.hr2.x.empty')}
      refreshing={types.refreshing}
      onRefresh={() => types.reload(true)}
    />
  );
}

/**
 * Sums up the rule fields in three pairs. Where several fields could fill one pair, the order of
 * the tests decides: monthly accrual wins over the annual entitlement, and balances kept by year
 * win over the carry limit.
 */
function TypeCard({ of }: { of: LeaveType }) {
  const { t } = useTranslation();
  const router = useRouter();
  // Each entry is either a falsy flag or a translated phrase, and the filter leaves the phrases.
  // The cast is there because filter(Boolean) doesn't narrow the element type.
  const left = [
    of.exclude_weekends && t('mobile.hr2.w.no_weekends'),
    of.exclude_holidays && t('mobile.hr2.w.no_holidays'),
  ].filter(Boolean) as string[];
  // The first phrase stays as translated and the later ones go through lower, since they follow a
  // comma. With neither exclusion set, first is undefined and the calendar days text shows
  // instead.
  const [first, ...more] = left;
  // Only null means unlimited. The test is against null and not for truthiness, so that a limit of
  // 0 still shows as a number and not as ∞.
  const limit = of.carry_forward_limit_days === null ? '∞' : serverQty(of.carry_forward_limit_days);
  // Carrying days over needs days to be granted in the first place, by the year or by the month.
  // With neither, and no balances kept by year, the card shows a dash even if a limit is stored.
  const keeps = of.annual_entitlement_days !== null || of.accrues_monthly;
  return (
    <Panel
      title={of.name}
      dim={!of.is_active}
      right={
        <>
          {!of.is_active && <Pill label={t('mobile.mgmt.status_inactive')} tone="grey" />}
          <View style={[styles.dot, { backgroundColor: of.color }]} />
        </>
      }
      onPress={() => router.navigate({ pathname: '/manage/hr/leave/type', params: { id: of.id } })}
    >
      <Text style={kit.muted}>{joined(of.code, codeText('mobile.hr2.w.categories.', of.category))}</Text>
      <Pair
        label={t('mobile.hr2.w.entitlement')}
        value={
          of.accrues_monthly
            ? `${serverQty(of.monthly_accrual_days)}/${t('mobile.hr2.w.month_short')}`
            : serverQty(of.annual_entitlement_days)
        }
      />
      <Pair
        label={t('mobile.hr2.w.counting')}
        value={first ? [first, ...more.map(lower)].join(', ') : t('mobile.hr2.w.calendar_days')}
      />
      <Pair
        label={t('mobile.hr2.w.balance_rule')}
        value={
          of.keep_balances_by_year
            ? t('mobile.hr2.w.by_year_oldest_first')
            : keeps
              ? `${t('mobile.hr2.w.carry')}: ${limit}`
              : '—'
        }
      />
    </Panel>
  );
}

/**
 * A radius of 6 is half the side of 12, which makes the square a circle. Its colour is added per
 * card from the leave type.
 */
const styles = StyleSheet.create({ dot: { width: 12, height: 12, borderRadius: 6 } });

import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ownText } from '@/ui/errors';
import { SearchBox } from '@/ui/form';
import { bakuDay, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { PeriodButton, PeriodSheet } from '@/ui/periodSheet';
import { type AnyPeriod, dm, isPeriod, periodRange } from '@/ui/periods';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { useBusinessToday } from '@/ui/useDay';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { type ActivityItem, fetchActivity, type PayingCustomer, TABS, type Tab } from '@/workspaces/field/activity';
import {
  badgeOf,
  type Filter,
  journalRows,
  lookOf,
  passes,
  routeOf,
  subtitleOf,
  titleOf,
} from '@/workspaces/field/activity/rules';
import { SplitCard } from '@/workspaces/field/activity/splitCard';
import { Totals } from '@/workspaces/field/activity/totals';
import { UnsentPayments, useUnsentPayments } from '@/workspaces/field/activity/unsent';

type Row = { row: ActivityItem; title?: string } | { customer: PayingCustomer };

/** The agent's own work, day by day: orders, payments, returns and what was asked of the office. */
export default function Activity() {
  const { t } = useTranslation();
  const params = useParams<{ period?: string; type?: string }>();
  const today = useBusinessToday();
  const [period, setPeriod] = useState<AnyPeriod>(isPeriod(params.period) ? params.period : 'today');
  const [custom, setCustom] = useState(() => periodRange('month', today));
  const [tab, setTab] = useState<Tab>(TABS.find((one) => one === params.type) ?? 'all');
  const [filter, setFilter] = useState<Filter>(null);
  const [typed, setTyped] = useState('');
  const [choosing, setChoosing] = useState(false);
  const q = useDebounced(typed.trim(), 400);

  const range = period === 'custom' ? custom : periodRange(period, today);
  const asked = { ...range, type: tab, q };
  const unsent = useUnsentPayments();
  const { data, error, refreshing, reload } = useFresh(() => fetchActivity(asked), {
    question: JSON.stringify(asked),
    watch: unsent.map(({ id }) => id).join(), // what has left the phone is in the journal now
    errorText: ownText,
  });
  const byCustomer = filter === 'by_customer';
  const rows: Row[] | null =
    data &&
    (byCustomer
      ? data.by_customer.map((customer) => ({ customer }))
      : journalRows(
          data.items.filter((item) => passes(item, filter)),
          today,
          tab,
        ));
  const rejected = data?.totals.rejected_count ?? 0;
  const nothingYet = period === 'today' && !filter && !q;

  return (
    <>
      <ListFrame
        items={rows}
        keyOf={(one) => ('customer' in one ? one.customer.customer_id : `${one.row.kind} ${one.row.id}`)}
        gap={8}
        row={(one) =>
          'customer' in one ? (
            <CustomerTotal
              row={one.customer}
              onPress={() => setFilter({ id: one.customer.customer_id, name: one.customer.customer_name || '-' })}
            />
          ) : (
            <JournalRow {...one} tab={tab} withDay={period !== 'today' && period !== 'yesterday'} />
          )
        }
        error={error}
        errorAbove
        empty={byCustomer ? t('mobile.activity.none_pay') : unsent.length === 0 && <Nothing today={nothingYet} />}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
        head={
          <>
            <SearchBox
              placeholder={t('mobile.activity.search')}
              clear={t('mobile.inv2.clear')}
              value={typed}
              onChangeText={setTyped}
            />
            <PeriodButton period={period} range={range} onPress={() => setChoosing(true)} />
            <ChipSet
              look="segment"
              tabs
              options={TABS}
              value={tab}
              onChange={(one) => {
                setTab(one);
                setFilter(null);
              }}
              labelOf={(one) => t(`mobile.activity.tab_${one}`)}
            />
            {filter && (
              <Tap onPress={() => setFilter(null)} style={s.filter}>
                <Text style={[kit.strong, s.filterText]} numberOfLines={1}>
                  {typeof filter === 'string' ? t(`mobile.activity.f_${filter}`) : filter.name}
                </Text>
                <Icon name="close" size={18} color={colors.primary} />
              </Tap>
            )}
            {data && <Totals totals={data.totals} tab={tab} onFilter={setFilter} />}
            {data && tab === 'all' && !filter && (
              <SplitCard split={data.totals.split} range={range} label={t(`mobile.activity.p_${period}`)} />
            )}
            {tab === 'all' && rejected > 0 && filter !== 'rejected' && (
              <Tap onPress={() => setFilter('rejected')}>
                <Text style={[kit.strong, { color: TINT.red.fg }]}>
                  {t('mobile.activity.rejected_n', { n: rejected })} ›
                </Text>
              </Tap>
            )}
            <UnsentPayments jobs={unsent} />
          </>
        }
      />
      <PeriodSheet
        visible={choosing}
        period={period}
        custom={custom}
        today={today}
        onClose={() => setChoosing(false)}
        onPick={(picked, days) => {
          setPeriod(picked);
          if (days) setCustom(days);
        }}
      />
    </>
  );
}

type JournalRowProps = { row: ActivityItem; title?: string; tab: Tab; withDay: boolean };

function JournalRow({ row, title, tab, withDay }: JournalRowProps) {
  const router = useRouter();
  const route = routeOf(row);
  return (
    <View style={s.row}>
      {title && <SectionLabel>{title}</SectionLabel>}
      <ListRow
        {...lookOf(row.kind)}
        title={titleOf(row)}
        subtitle={subtitleOf(row, tab, withDay)}
        lines={3}
        subLines={3}
        value={row.amount == null ? undefined : money(row.amount)}
        valueStruck={row.status === 'cancelled'}
        badge={badgeOf(row)}
        onPress={route === null ? undefined : () => router.navigate(route as Href)}
      />
    </View>
  );
}

function CustomerTotal({ row, onPress }: { row: PayingCustomer; onPress: () => void }) {
  const { t } = useTranslation();
  const { customer_name, count, last_at, total } = row;
  return (
    <ListRow
      avatar={customer_name ?? ''}
      title={customer_name || '-'}
      subtitle={t('mobile.activity.cust_sub', { n: count, date: dm(bakuDay(last_at)) })}
      value={money(total)}
      onPress={onPress}
    />
  );
}

function Nothing({ today }: { today: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const takesMoney = useAuthStore(({ claims }) => hasPerm(claims, 'ar.write'));
  return (
    <View style={s.nothing}>
      <Text style={[kit.heading, s.centred]}>{t(today ? 'mobile.activity.empty_today' : 'mobile.activity.empty')}</Text>
      {today && (
        <>
          <Text style={[kit.muted, s.centred]}>{t('mobile.activity.empty_hint')}</Text>
          {takesMoney && (
            <Button label={t('mobile.field.act_pay')} icon="cash" onPress={() => router.navigate('/field/pay')} />
          )}
          <Button
            label={t('mobile.field.kind_order')}
            icon="cart-outline"
            look="soft"
            onPress={() => router.navigate('/field/order')}
          />
        </>
      )}
    </View>
  );
}

const s = StyleSheet.create({
  row: { gap: 8 },
  filter: {
    ...kit.row,
    gap: 6,
    alignSelf: 'flex-start',
    minHeight: 36,
    paddingHorizontal: 14,
    borderRadius: 18,
    backgroundColor: TINT.purple.bg,
  },
  filterText: { flexShrink: 1, color: colors.primary },
  nothing: { gap: 10, paddingVertical: 24, paddingHorizontal: 16 },
  centred: { textAlign: 'center' },
});

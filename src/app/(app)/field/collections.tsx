import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { groupByDay, titledRows } from '@/ui/dayGroups';
import { dmy } from '@/ui/days';
import { errorText } from '@/ui/errors';
import { bakuDay, fmtTime, joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { FilterChips } from '@/ui/listKit';
import { sumMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { DaysFields, isRange } from '@/ui/periodSheet';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useBusinessToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { COLL_PERIODS, type CollPeriod, collRange } from '@/workspaces/field/collections';
import { type CollectedPayment, fetchMyCollections } from '@/workspaces/field/reports';

const notLoaded = (e: unknown) => errorText(e, { none: 'mobile.field.turnover_error' });

/** Who paid in a period, and whom: the agent or somebody else. */
export default function Collections() {
  const { t } = useTranslation();
  const params = useParams<{ period?: string }>();
  const today = useBusinessToday();
  const [period, setPeriod] = useState<CollPeriod>(COLL_PERIODS.find((one) => one === params.period) ?? 'today');
  const [custom, setCustom] = useState(() => collRange('this_month', today));
  const range = period === 'custom' ? custom : collRange(period, today);
  const good = isRange(range);
  const { data, error, refreshing, reload } = useFresh(good ? () => fetchMyCollections(range.from, range.to) : null, {
    question: `${range.from} ${range.to}`,
    focus: false,
    errorText: notLoaded,
  });
  const days = groupByDay(data?.items ?? [], ({ paid_at }) => paid_at);

  return (
    <ListFrame
      items={data && titledRows(days, (_, rows) => money(sumMoney(rows.map(({ amount }) => amount))))}
      keyOf={({ row }) => row.id}
      gap={8}
      row={({ row, title }) => <Payment row={row} total={title} />}
      error={good ? error : t('mobile.field.coll_bad_range')}
      errorAbove
      empty={t('mobile.field.coll_none')}
      refreshing={refreshing}
      onRefresh={good ? () => reload(true) : undefined}
      head={
        <>
          <FilterChips
            options={COLL_PERIODS.map((key) => ({ key, label: t(`mobile.field.coll_${key}`) }))}
            value={period}
            onChange={setPeriod}
          />
          {period === 'custom' && (
            <DaysFields
              value={custom}
              onChange={setCustom}
              today={today}
              labels={[t('mobile.field.coll_from'), t('mobile.field.coll_to')]}
            />
          )}
          <Text style={kit.muted}>
            {dmy(range.from)} - {dmy(range.to)}
          </Text>
          {data && (
            <Panel gap={4}>
              <Text style={kit.muted}>{t('mobile.field.collections')}</Text>
              <Text style={s.total}>{money(data.total)}</Text>
              <Text style={kit.muted}>{t('mobile.field.coll_counts', { n: data.count, c: data.customer_count })}</Text>
            </Panel>
          )}
        </>
      }
    />
  );
}

/** `total` comes with the first payment of a day. */
function Payment({ row, total }: { row: CollectedPayment; total?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, customer_id, customer_name, paid_at, method, doc_no, by_me, taken_by_name, amount } = row;
  const taker = !by_me && taken_by_name && t('mobile.field.coll_taken_by', { name: taken_by_name });
  const route = by_me
    ? `/field/payment?id=${encodeURIComponent(id)}&kind=payment`
    : `/field/${encodeURIComponent(customer_id)}`;
  return (
    <View style={s.row}>
      {total && (
        <View style={s.day}>
          <Text style={kit.strong}>{dmy(bakuDay(paid_at))}</Text>
          <Text style={kit.amount}>{total}</Text>
        </View>
      )}
      <ListRow
        icon="cash"
        tint="green"
        title={customer_name || '-'}
        subtitle={joined(fmtTime(paid_at), codeText('dist.method.', method), doc_no, taker)}
        subLines={7}
        value={money(amount)}
        onPress={() => router.navigate(route as Href)}
      />
    </View>
  );
}

const s = StyleSheet.create({
  row: { gap: 8 },
  day: { ...kit.row, justifyContent: 'space-between', paddingTop: 6, paddingHorizontal: 4 },
  total: { ...fonts.display, fontSize: 26, color: colors.text },
});

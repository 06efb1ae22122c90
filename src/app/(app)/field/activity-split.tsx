import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { dayTitle, groupByDay, titledRows } from '@/ui/dayGroups';
import { ownText } from '@/ui/errors';
import { joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { numberOf, sumMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { shortRange } from '@/ui/periods';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useBusinessToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { fetchActivity, SPLIT_LINES } from '@/workspaces/field/activity';
import { partOf, partRoute, partText, SPLIT_LOOKS, splitLabel, titleOf } from '@/workspaces/field/activity/rules';

const COUNTS = { old_debt: 'n_pay', undelivered: 'n_orders' } as const;

/** What one line of the journal's split is made of. */
export default function ActivitySplit() {
  const { t } = useTranslation();
  const router = useRouter();
  const today = useBusinessToday();
  const { m, from = '', to = from, label } = useParams<Partial<Record<'m' | 'from' | 'to' | 'label', string>>>();
  const line = SPLIT_LINES.find((one) => one === m) ?? 'cash';
  const title = splitLabel(line);
  useHeader({ title });
  const { data, error, refreshing, reload } = useFresh(() => fetchActivity({ from, to }), {
    question: `${from} ${to}`,
    errorText: ownText,
  });
  const items = data?.items.filter((item) => partOf(item, line) > 0) ?? [];
  const days = groupByDay(items, ({ at }) => at);
  const total = data?.totals.split
    ? numberOf(data.totals.split[line])
    : sumMoney(items.map((one) => partOf(one, line)));
  const count = line === 'old_debt' || line === 'undelivered' ? COUNTS[line] : 'n_sales';

  return (
    <ListFrame
      items={data && titledRows(days, (day) => dayTitle(day, today))}
      keyOf={({ row }) => `${row.kind} ${row.id}`}
      gap={8}
      row={({ row, title }) => {
        const route = partRoute(row);
        return (
          <View style={s.row}>
            {title && <SectionLabel>{title}</SectionLabel>}
            <ListRow
              {...SPLIT_LOOKS[line]}
              title={titleOf(row)}
              lines={3}
              subtitle={partText(row, line)}
              subLines={4}
              value={money(partOf(row, line))}
              onPress={route === null ? undefined : () => router.navigate(route as Href)}
            />
          </View>
        );
      }}
      error={error}
      errorAbove
      empty={t('mobile.activity.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <Panel gap={4}>
          <Text style={kit.muted}>{joined(label, shortRange({ from, to }))}</Text>
          <Text style={[s.total, line === 'open' && { color: colors.warning }]}>{data ? money(total) : '…'}</Text>
          {data && <Text style={kit.muted}>{t(`mobile.activity.${count}`, { n: items.length })}</Text>}
        </Panel>
      }
    />
  );
}

const s = StyleSheet.create({
  row: { gap: 8 },
  total: { ...fonts.display, fontSize: 26, color: colors.text },
});

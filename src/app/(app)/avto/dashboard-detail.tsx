import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { shareCsv } from '@/core/csv';
import { yearMonth } from '@/core/paths';
import { textOf } from '@/i18n/i18n';
import { monthLabel, utcToday } from '@/ui/days';
import { joined, unbroken } from '@/ui/format';
import { HeaderPill } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { cellText, columnName, isWarning, reasonText, tableOf, totalTexts } from '@/workspaces/avto/figure/cells';
import {
  DASH_METRICS,
  type DashPeriod,
  type DashRow,
  fetchDashboardDetail,
  figuresErrorText,
  mobileLink,
} from '@/workspaces/avto/figures';

/** A month that there is; the current one for any other text. */
function monthOf(text: string) {
  try {
    yearMonth(text);
    return text;
  } catch {
    return utcToday().slice(0, 7);
  }
}

type Item = { key: string; row: DashRow } | { key: string; row: null; title?: string; text?: string };

/** The records behind one of the figures, and how it is reckoned. */
export default function DashboardDetail() {
  const { t, i18n } = useTranslation();
  const params = useParams();
  const metric = DASH_METRICS.find((one) => one === params.metric) ?? 'cars';
  const period: DashPeriod = params.period === 'year' ? 'year' : 'month';
  const month = monthOf(params.month ?? '');
  const { data, error, refreshing, reload } = useFresh(() => fetchDashboardDetail(metric, period, month), {
    question: `${metric} ${period} ${month}`,
    errorText: figuresErrorText,
  });
  const file = useAction(figuresErrorText);
  const when = period === 'year' ? month.slice(0, 4) : monthLabel(`${month}-01`, i18n.language);
  const share = () =>
    data && file.run('share', () => shareCsv(`avto-paneli-${metric}-${month}`, tableOf(data), { quoteAll: true }));
  const title = joined(t(`mobile.avto2.dash.dt_${metric}`), when);
  useHeader({
    title,
    headerRight: () => data && <HeaderPill icon="file-excel-outline" label="Excel" onPress={async () => share()} />,
  });

  const itemsOf = (name: string, rows: readonly DashRow[]): Item[] =>
    rows.map((row, i) => ({ key: `${name} ${i}`, row }));
  const items: Item[] | null = data && [
    ...(data.rows.length > 0
      ? itemsOf('row', data.rows)
      : [{ key: 'none', row: null, text: t('mobile.avto2.dash.no_rows') }]),
    ...(data.excluded.length > 0 ? [{ key: 'excluded', row: null, title: t('mobile.avto2.dash.excluded_title') }] : []),
    ...itemsOf('excluded', data.excluded),
  ];
  return (
    <ListFrame
      items={items}
      keyOf={(item) => item.key}
      row={(item) => {
        if (item.row) return <RecordCard row={item.row} columns={data?.columns ?? []} />;
        return item.title ? <SectionLabel>{item.title}</SectionLabel> : <Text style={s.none}>{item.text}</Text>;
      }}
      error={file.error ?? error}
      errorAbove
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        data && (
          <Panel fill="purple" title={t('mobile.avto2.dash.how_calculated')}>
            <Text style={kit.muted}>{title}</Text>
            <Text style={kit.text}>{unbroken(textOf(`mobile.avto2.dash.f_${metric}`, totalTexts(data.totals)))}</Text>
          </Panel>
        )
      }
    />
  );
}

function RecordCard({ row, columns: [first, ...columns] }: { row: DashRow; columns: readonly string[] }) {
  const router = useRouter();
  const route = mobileLink(row.link);
  const reason = reasonText(row);
  return (
    <Panel
      title={cellText(first, row[first])}
      gap={3}
      onPress={route ? () => router.navigate(route as Href) : undefined}
    >
      {columns.map((column) => {
        const text = cellText(column, row[column]);
        if (text === '') return null;
        return (
          <Text key={column} style={[kit.muted, isWarning(column) && { color: colors.danger }]}>
            {`${columnName(column)}: ${unbroken(text)}`}
          </Text>
        );
      })}
      {reason !== '' && <Text style={kit.text}>{reason}</Text>}
    </Panel>
  );
}

const s = StyleSheet.create({ none: { ...kit.muted, paddingVertical: 24, textAlign: 'center' } });

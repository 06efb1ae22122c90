import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { today } from '@/ui/days';
import { decimal, joined, money, serverQty } from '@/ui/format';
import { GroupedList, numbered } from '@/ui/groupedList';
import { InnerRow } from '@/ui/innerRow';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { type ArchiveReport, fetchArchiveReport, GROUPINGS, type Grouping } from '@/workspaces/archive/archive';
import { Chips } from '@/workspaces/archive/kit';

type Item = ArchiveReport['items'][number];

async function load(grouping: Grouping, from: string, to: string) {
  const { total, items } = await fetchArchiveReport(grouping, from, to);
  return { total, items: numbered(items) };
}

export default function ArchiveReportScreen() {
  const { t } = useTranslation();
  const allowed = useAuthStore((session) => hasPerm(session.claims, 'reports.view', 'sales.read'));
  return allowed ? <Report /> : <PageState error={t('mobile.arch3.no_permission')} />;
}

function Report() {
  const { t } = useTranslation();
  const [from, setFrom] = useState(`${today().slice(0, 4)}-01-01`);
  const [to, setTo] = useState(today());
  const [grouping, setGrouping] = useState<Grouping>('period');
  const { data, ...list } = useFresh(() => load(grouping, from, to), {
    question: `${grouping} ${from} ${to}`,
    focus: false,
  });
  return (
    <GroupedList
      list={{ ...list, items: data?.items ?? null }}
      keyOf={({ at }) => `${grouping} ${at}`}
      row={({ row }, first) => <ReportRow item={row} grouping={grouping} first={first} />}
      head={
        <>
          <Panel gap={10}>
            <View style={kit.row}>
              <Text style={[kit.heading, kit.fill]}>{t('mobile.arch3.report_title')}</Text>
              <Pill tone="purple" label={t('archive.badge')} />
            </View>
            <DateField clearable label={t('mobile.arch3.date_from')} value={from} onChange={setFrom} />
            <DateField clearable label={t('mobile.arch3.date_to')} value={to} onChange={setTo} />
            <Chips
              options={GROUPINGS.map((id) => ({ id, label: t(`mobile.arch3.by_${id}`) }))}
              value={grouping}
              onChange={(id) => setGrouping(id as Grouping)}
            />
          </Panel>
          <Panel>
            <Pair bold="both" label={t('mobile.arch3.net')} value={data ? money(data.total) : '…'} />
          </Panel>
        </>
      }
    />
  );
}

function ReportRow({ item, grouping, first }: { item: Item; grouping: Grouping; first: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = item;
  const title = {
    period: item.period || '—',
    product: item.label || item.code || '—',
    customer: item.label || t('mobile.arch3.walk_in'),
  };
  const open = {
    period: undefined,
    product: () => id && router.navigate({ pathname: '/manage/inventory/catalog/archive/[id]', params: { id } }),
    customer: () => id && router.navigate({ pathname: '/archive', params: { customer_id: id } }),
  };
  const sub =
    grouping === 'product'
      ? `${t('mobile.arch3.qty')}: ${serverQty(item.quantity ?? 0)}`
      : joined(
          `${t('mobile.arch3.sales')}: ${decimal(item.sales ?? 0)}`,
          `${t('mobile.arch3.returns')}: ${decimal(item.returns ?? 0)}`,
          grouping === 'customer' ? `${t('archive.col.debt')}: ${money(item.debt)}` : null,
        );
  return (
    <InnerRow
      first={first}
      title={title[grouping]}
      sub={sub}
      value={money(item.total)}
      onPress={id ? (open[grouping] as () => void) : undefined}
    />
  );
}

import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareExcel } from '@/core/files';
import { ChipSet } from '@/ui/chipSet';
import { anyError } from '@/ui/errors';
import { fmtDate } from '@/ui/format';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { Rows } from '@/ui/longPage';
import { PageState } from '@/ui/pageState';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { toggled } from '@/ui/toggled';
import { useHeader } from '@/ui/useHeader';
import { useRecord } from '@/ui/useRecord';
import { AdviceRow } from '@/workspaces/reports/margin/adviceRow';
import { useFirst } from '@/workspaces/reports/margin/figures';
import { usePmFilters } from '@/workspaces/reports/margin/filterStore';
import { MarginFilters } from '@/workspaces/reports/margin/filters';
import { useMayOrder } from '@/workspaces/reports/margin/ordering';
import { forecastMonth, type PmSort, ranked } from '@/workspaces/reports/margin/rules';
import { GroupRow, MarginKpis, OrderChips, ProductRow, Totals } from '@/workspaces/reports/margin/summary';
import {
  fetchPmSummary,
  PM_ACTIONS,
  type PmAction,
  type PmGroup,
  type PmGrouping,
  type PmRow,
  pmExcel,
  pmOptions,
} from '@/workspaces/reports/productMargin';
import { Exports } from '@/workspaces/reports/report/exports';
import { More } from '@/workspaces/reports/report/more';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { useAsked } from '@/workspaces/reports/report/useReport';

const TABS = ['summary', 'actions'] as const;
type Tab = (typeof TABS)[number];
/** A group, or a product of the open one above it. */
type Line = { group?: PmGroup; row?: PmRow; inside?: boolean };
const keyOf = ({ id }: PmGroup) => id ?? 'none';

/** What each product sold, cost and earned, and what to do about it. */
export default function ProductMargin() {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const f = usePmFilters((store) => store.f);
  const options = useShared(pmOptions, { focus: true });
  const [grouping, setGrouping] = useState<PmGrouping>('product');
  const [chosenTab, setTab] = useState<Tab>('summary');
  const [chosenSort, setSort] = useState<PmSort | null>(null);
  const [action, setAction] = useState<PmAction | 'all'>('all');
  const [open, setOpen] = useState<readonly string[]>([]);

  const { asked, question, valid } = useAsked(f);
  const load = async () => ({ ...(await fetchPmSummary(asked, grouping)), grouping });
  const report = useRecord(valid ? load : null, {
    question,
    watch: grouping, // the figures stay meanwhile
    title: t('mobile.rep3.pm.po_failed'),
    errorText: (e, action) => (action ? anyError(e, action) : t('mobile.rep3.pm.load_error')),
  });
  const ordering = useMayOrder();
  const { data } = report;
  const costs = options.data?.with_cost ?? data?.with_cost ?? false;
  const tab = costs ? chosenTab : 'summary';
  const sort = chosenSort ?? (costs ? 'margin' : 'sales');

  useHeader({
    headerRight: () => (
      <HeaderActions>
        {options.data?.can_settings && (
          <HeaderSquare
            icon="cog-outline"
            label={t('mobile.rep3.pm.settings')}
            onPress={() => router.navigate('/manage/reports/product-margin/settings')}
          />
        )}
        <Exports excel={() => shareExcel(pmExcel(asked, grouping, tab), `mehsul-marja-${tab}`)} />
      </HeaderActions>
    ),
  });

  const rows = data?.rows ?? [];
  const products = ranked(rows, sort);
  const advised = action === 'all' ? rows : rows.filter((row) => row.action === action);
  const shown = useFirst(tab === 'actions' ? advised : products, JSON.stringify([f, tab, grouping, sort, action]));
  const awaited = !data || (grouping !== 'product' && data.grouping !== grouping);
  const productsIn = (group: PmGroup): Line[] => {
    const inside = new Set(group.products);
    return products.filter((row) => inside.has(row.product_id)).map((row) => ({ row, inside: true }));
  };
  const lines: Line[] =
    grouping === 'product'
      ? shown.items.map((row) => ({ row }))
      : awaited
        ? []
        : (data.groups ?? []).flatMap((group) => [
            { group },
            ...(open.includes(keyOf(group)) ? productsIn(group) : []),
          ]);
  const turn = (key: string) => setOpen(toggled(open, key));
  const actionText = (one: typeof action) => {
    if (one === 'all') return `${t('mobile.rep3.pm.all')} ${rows.length}`;
    const text = t(`mobile.rep3.pm.act.${one}`);
    return `${text} ${data?.action_counts[one]}`;
  };
  const openProduct = (id: string) =>
    router.navigate({ pathname: '/manage/reports/product-margin/[id]', params: { id } });

  return (
    <ReportPage
      report={{
        error: awaited && tab === 'summary' ? null : report.error,
        refreshing: report.refreshing,
        reload: (pull) => Promise.all([report.reload(pull), options.reload()]),
      }}
      filters={
        <>
          <MarginFilters options={options} />
          {costs && (
            <ChipSet
              tabs
              look="segment"
              options={TABS}
              value={tab}
              onChange={setTab}
              labelOf={(one) => t(`mobile.rep3.pm.tab_${one}`)}
            />
          )}
        </>
      }
    >
      {data?.compare_from && (
        <Text style={kit.muted}>
          {t('mobile.rep3.pm.compare_with', {
            period: `${fmtDate(data.compare_from)} – ${fmtDate(data.compare_to)}`,
          })}
        </Text>
      )}
      {tab === 'summary' ? (
        <>
          {data && <MarginKpis of={data} costs={costs} />}
          <Rows
            title={t('mobile.rep3.pm.products')}
            head={<OrderChips {...{ costs, sort, grouping }} onSort={setSort} onGroup={setGrouping} />}
            rows={lines}
            row={({ group, row, inside }, first) =>
              group ? (
                <GroupRow
                  of={group}
                  first={first}
                  costs={costs}
                  open={open.includes(keyOf(group))}
                  onPress={() => turn(keyOf(group))}
                />
              ) : (
                <ProductRow
                  of={row as PmRow}
                  first={first}
                  costs={costs}
                  inside={inside}
                  onPress={() => openProduct((row as PmRow).product_id)}
                />
              )
            }
            empty={
              awaited
                ? valid && <PageState inline error={report.loading ? null : report.error} onRetry={report.reload} />
                : t('mobile.rep3.pm.no_sales')
            }
            foot={
              data &&
              products.length > 0 && (
                <>
                  {grouping === 'product' && <More of={shown} />}
                  <Totals of={data} costs={costs} />
                </>
              )
            }
          />
        </>
      ) : (
        data && (
          <Rows
            title={t('mobile.rep3.pm.actions_title')}
            head={
              <ChipSet
                options={['all', ...PM_ACTIONS.filter((one) => data.action_counts[one])] as const}
                value={action}
                onChange={setAction}
                labelOf={actionText}
              />
            }
            rows={shown.items}
            row={(row, first) => (
              <AdviceRow
                of={row}
                first={first}
                month={forecastMonth(data.forecast_month, i18n.language)}
                ordering={options.data?.can_po ? { ...ordering, act: report.act, busy: report.busy } : undefined}
              />
            )}
            empty={t('mobile.rep3.pm.no_sales')}
            foot={<More of={shown} />}
          />
        )
      )}
    </ReportPage>
  );
}

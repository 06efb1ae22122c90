import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { useMenuAllowed } from '@/core/access';
import { canUsePos, hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { Figures } from '@/ui/figure';
import { FitText } from '@/ui/fitText';
import { money } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import type { IconName } from '@/ui/icon';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { IconTile, MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { ScreenHead } from '@/ui/screenHead';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, type Tone } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import {
  barsOf,
  DAYS,
  fetchDashboardSummary,
  firstDayOf,
  RANGES,
  type SalesRange,
  salesOf,
} from '@/workspaces/admin/dashboard';
import { SyncStatusCard } from '@/workspaces/admin/dashboard/syncCard';
import { fetchArchive } from '@/workspaces/archive/archive';
import { fetchInventorySummary } from '@/workspaces/inventory/stock';
import { fetchPosSummary, type PosSummary } from '@/workspaces/reports/sales';

type Section = { key: string; to: string; icon: IconName; tint: Tone };
const SECTIONS = [
  { key: 'inventory', to: '/manage/inventory', icon: 'cube-outline', tint: 'purple' },
  { key: 'distribution', to: '/manage/distribution', icon: 'storefront-outline', tint: 'green' },
  { key: 'customers', to: '/manage/customers', icon: 'account-group-outline', tint: 'blue' },
  { key: 'sales', to: '/manage/sales', icon: 'cart-outline', tint: 'teal' },
  { key: 'purchasing', to: '/manage/purchasing', icon: 'truck-outline', tint: 'pink' },
  { key: 'hr', to: '/manage/hr', icon: 'badge-account-horizontal-outline', tint: 'orange' },
  { key: 'finance', to: '/manage/finance', icon: 'wallet-outline', tint: 'green' },
  { key: 'reports', to: '/manage/reports', icon: 'chart-box-outline', tint: 'purple' },
  { key: 'archive', to: '/archive', icon: 'archive-outline', tint: 'grey' },
  { key: 'admin', to: '/manage/admin', icon: 'cog-outline', tint: 'grey' },
] as const satisfies Section[];

async function loadSummary() {
  const [summary, stock] = await Promise.all([fetchDashboardSummary(), fetchInventorySummary().catch(() => null)]);
  return { summary, stock };
}
const hasArchive = async () => (await fetchArchive('', { limit: 1 })).total > 0;

/** Where the office begins: today's figures and the sections that the user may open. */
export default function Dashboard() {
  const { t } = useTranslation();
  const router = useRouter();
  const today = useToday();
  const allowed = useMenuAllowed();
  const claims = useAuthStore((session) => session.claims);
  const [range, setRange] = useState<SalesRange>('today');
  const once = { focus: false };
  const figures = useFresh(loadSummary, { ...once, watch: today });
  const sales = useFresh(() => fetchPosSummary({ date_from: firstDayOf(range, today), date_to: today }), {
    ...once,
    question: `${range} ${today}`,
  });
  const { data: archived } = useFresh(hasArchive, once);
  const reload = async () => {
    await Promise.all([figures.reload(true), sales.reload()]);
  };
  const open = (to: string) => router.navigate(to as Href);

  const extra: Partial<Record<string, boolean>> = {
    distribution: hasPerm(claims, 'consignment.view'),
    archive: archived === true,
  };
  const sections = SECTIONS.filter(({ key, to }) => allowed(to) && extra[key] !== false);
  const { summary, stock } = figures.data ?? {};
  const low = stock?.low_stock_items ?? summary?.low_stock_count;
  const tile = (icon: IconName, tint: Tone, label: string, value: string, to: string) => (
    <Tap key={to} name={`${label}: ${value}`} onPress={() => open(to)} style={[kit.card, styles.tile]}>
      <View style={styles.tileHead}>
        <IconTile icon={icon} tint={tint} size={36} />
        <Text style={[kit.muted, kit.fill]} numberOfLines={2}>
          {label}
        </Text>
      </View>
      <FitText style={styles.value}>{value}</FitText>
    </Tap>
  );
  return (
    <SafeAreaView edges={['top']} style={kit.page}>
      <View style={styles.head}>
        <View style={kit.fill}>
          <ScreenHead title={t('mobile.dashboard.title')} />
        </View>
        {canUsePos(claims) && <HeaderSquare icon="cash-register" label="POS" onPress={() => open('/pos')} />}
        <HeaderSquare icon="account-outline" label={t('mobile.mgmt.account')} onPress={() => open('/account')} />
      </View>
      <PageScroll refreshing={figures.refreshing} onRefresh={reload} error={figures.error}>
        <Panel gap={12}>
          <View style={kit.row}>
            <View style={kit.fill}>
              <ChipSet
                look="segment"
                options={RANGES}
                value={range}
                onChange={setRange}
                labelOf={(one) => t(`mobile.dashboard.${one}`)}
              />
            </View>
            <Square icon="chart-bar" name={t('mobile.modules.sales')} onPress={() => open('/manage/sales')} />
          </View>
          {sales.busy && !sales.data ? <PageState inline /> : <Revenue range={range} summary={sales.data} />}
        </Panel>
        <Figures across={2}>
          {[
            tile('cash', 'green', t('mobile.dashboard.cash_on_hand'), money(summary?.cash_on_hand), '/manage/finance'),
            tile(
              'credit-card-outline',
              'purple',
              t('mobile.dashboard.card_sales_today'),
              money(summary?.card_sales_today),
              '/manage/sales/history',
            ),
            tile(
              'cube-outline',
              'orange',
              t('mobile.dashboard.stock_value'),
              money(stock?.total_inventory_value),
              '/manage/inventory/stock',
            ),
            tile(
              'alert-outline',
              'red',
              t('mobile.dashboard.low_on_stock'),
              low === undefined || low === null ? '—' : String(low),
              '/manage/inventory/reorder',
            ),
            tile(
              'file-document-outline',
              'blue',
              t('mobile.dashboard.receivable'),
              money(summary?.open_receivables),
              '/manage/customers/receivables',
            ),
            tile(
              'arrow-down',
              'purple',
              t('mobile.dashboard.payable'),
              money(summary?.open_payables),
              '/manage/purchasing/payables',
            ),
          ]}
        </Figures>
        <SyncStatusCard />
        <SectionLabel>{t('mobile.dashboard.manage')}</SectionLabel>
        <MenuGroup>
          {sections.map(({ key, to, icon, tint }, i) => (
            <MenuRow
              key={key}
              first={i === 0}
              icon={icon}
              tint={tint}
              title={t(`mobile.modules.${key}`)}
              subtitle={t(`mobile.modules.${key}_desc`)}
              onPress={() => open(to)}
            />
          ))}
        </MenuGroup>
      </PageScroll>
    </SafeAreaView>
  );
}

function Revenue({ range, summary }: { range: SalesRange; summary: PosSummary | null }) {
  const { t } = useTranslation();
  const sales = summary && salesOf(range, summary);
  const count = sales?.sales_count ?? 0;
  const bars = barsOf(summary?.daily_series ?? []);
  const thin = bars.length > 10;
  return (
    <View style={styles.revenue}>
      <View style={kit.fill}>
        <Text style={kit.muted}>{t('mobile.dashboard.revenue')}</Text>
        <FitText style={styles.amount}>{money(sales?.turnover)}</FitText>
        <Text style={kit.muted}>
          {range === 'today'
            ? t('mobile.mgmt.sales_today', { count })
            : t('mobile.mgmt.sales_in_days', { count, days: DAYS[range] })}
        </Text>
      </View>
      <View style={[styles.bars, { gap: thin ? 2 : 9 }]}>
        {bars.map((share, i) => (
          <View
            key={i}
            style={[
              { width: thin ? 3 : 13, height: `${share * 100}%`, borderRadius: thin ? 1.5 : 4 },
              { backgroundColor: i === bars.length - 1 ? colors.primary : '#CFC6F7' },
            ]}
          />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingRight: 14 },
  tile: { width: '100%', flexShrink: 1, gap: 6, borderRadius: 14, padding: 12 },
  tileHead: { flexGrow: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  value: { ...fonts.bodyBold, fontSize: 20, color: colors.text, fontVariant: ['tabular-nums'] },
  revenue: { flexDirection: 'row', alignItems: 'flex-end', gap: 12 },
  amount: { ...fonts.display, fontSize: 28, color: colors.text, fontVariant: ['tabular-nums'] },
  bars: { flexDirection: 'row', alignItems: 'flex-end', height: 80 },
});

import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { Figures } from '@/ui/figure';
import { fmtDate, joined, money, moneyWhole, serverQty, unbroken } from '@/ui/format';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { ListRow, StatCard } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useManagesDeposits } from '@/workspaces/distribution/rights';
import { fetchDepositExpeditors } from '@/workspaces/distribution/settlements';
import { type DistributionPanelSummary, fetchPanel, type PanelPeriod } from '@/workspaces/distribution/stores';

const PERIODS: PanelPeriod[] = ['today', 'week', 'month'];

const loadExpeditors = async () => (await fetchDepositExpeditors('all')).map(({ id, name }) => ({ id, label: name }));

export default function DistributionPanel() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useManagesDeposits();
  const [period, setPeriod] = useState<PanelPeriod>('today');
  const [expeditor, setExpeditor] = useState<string | null>(null);
  const { data: expeditors } = useFresh(loadExpeditors, { focus: false });
  const load = async () => ({ period, panel: await fetchPanel(period, expeditor) });
  const { data, error, refreshing, reload } = useFresh(load, { watch: `${period} ${expeditor}` });
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={data && error}>
      <ChipSet
        look="segment"
        options={PERIODS}
        value={period}
        onChange={setPeriod}
        labelOf={(one) => t(`mobile.dist4.panel.p_${one}`)}
      />
      {!!expeditors?.length && (
        <SelectField
          title={t('mobile.dist4.panel.expeditor')}
          icon="account-tie-outline"
          placeholder={t('mobile.dist4.panel.any_expeditor')}
          options={[{ id: null, label: t('mobile.dist4.panel.any_expeditor') }, ...expeditors]}
          selectedId={expeditor}
          onSelect={setExpeditor}
        />
      )}
      {manages && (
        <Button
          label={t('mobile.dist4.panel.give')}
          icon="truck-outline"
          onPress={() => router.navigate('/manage/distribution/place')}
        />
      )}
      {data ? <Summary {...data} /> : <PageState inline error={error} onRetry={reload} />}
    </PageScroll>
  );
}

function Summary({ panel, period }: { panel: DistributionPanelSummary; period: PanelPeriod }) {
  const { t } = useTranslation();
  const router = useRouter();
  const allowed = useMenuAllowed();
  const { deposit, debt, cash, sales, date_from, date_to } = panel;
  const go = (to: Extract<Href, string>, test: string = to) => (allowed(test) ? () => router.navigate(to) : undefined);
  const late = (days: number) => ({
    label: t('mobile.dist4.panel.overdue_days', { count: days }),
    tone: 'red' as const,
  });
  const seesCustomers = allowed('/manage/customers/list');
  return (
    <>
      <Text style={kit.muted}>{[...new Set([fmtDate(date_from), fmtDate(date_to)])].join(' – ')}</Text>
      <Figures across={2}>
        <StatCard
          icon="cube-outline"
          tint="blue"
          value={moneyWhole(Number(deposit.value))}
          label={t('mobile.dist4.panel.deposit')}
          onPress={() => router.navigate('/manage/distribution')}
        />
        <StatCard
          icon="account-cash-outline"
          tint="purple"
          value={moneyWhole(Number(debt.total))}
          label={t('mobile.dist4.panel.debt')}
          onPress={go('/manage/customers/receivables')}
        />
        <StatCard
          icon="cash-plus"
          tint="green"
          value={moneyWhole(Number(cash.total))}
          label={t('mobile.dist4.panel.cash')}
          onPress={go('/manage/finance/receipts')}
        />
        <StatCard
          icon="cash-check"
          tint="orange"
          value={moneyWhole(Number(sales.total))}
          label={t('mobile.dist4.panel.sales')}
          onPress={go('/manage/distribution/settlements?filter=pending_approval', '/manage/distribution/settlements')}
        />
      </Figures>
      <Panel gap={6}>
        <Text style={kit.muted}>
          {t('mobile.dist4.panel.deposit_sub', { n: deposit.customers, units: serverQty(deposit.units) })}
        </Text>
        <Text style={[kit.muted, Number(debt.overdue) > 0 && styles.red]}>
          {unbroken(
            `${t('mobile.dist4.panel.debt')}: ${t('mobile.dist4.panel.debt_sub', { amount: money(debt.overdue), n: debt.overdue_customers })}`,
          )}
        </Text>
        <Text style={kit.muted}>
          {unbroken(
            `${t('mobile.dist4.panel.cash')}: ${t('mobile.dist4.panel.cash_sub', {
              cash: money(cash.cash),
              card: money(cash.card),
              transfer: money(cash.transfer),
              shops: money(cash.from_counts),
            })}`,
          )}
        </Text>
        <Text style={kit.muted}>
          {`${t('mobile.dist4.panel.sales')}: ${t('mobile.dist4.panel.sales_sub', { n: sales.counts, pending: sales.pending })}`}
        </Text>
      </Panel>

      <Section title={`${t('mobile.dist4.panel.counts_due')} · ${panel.counts_due.length}`}>
        {panel.counts_due.map((row) => (
          <ListRow
            key={row.store_id}
            icon="storefront-outline"
            tint={row.state === 'overdue' ? 'red' : 'orange'}
            title={row.customer_name || row.store_name}
            subtitle={joined(
              row.store_name,
              row.expeditor_name,
              row.last_deposit_no && joined(row.last_deposit_no, fmtDate(row.last_deposit_date)),
            )}
            value={money(row.value)}
            badge={
              row.state === 'overdue'
                ? late(row.overdue_days)
                : { label: t('mobile.dist4.panel.chip_today'), tone: 'orange' }
            }
            onPress={() =>
              router.navigate({ pathname: '/manage/distribution/store/[id]', params: { id: row.store_id } })
            }
          />
        ))}
      </Section>
      <Section
        title={`${t('mobile.dist4.panel.payments')} · ${t('mobile.dist4.panel.week_total', { amount: money(panel.payments_expected_total) })}`}
      >
        {panel.payments_expected.map((row) => (
          <ListRow
            key={row.customer_id}
            icon="calendar-clock"
            tint={row.overdue_days > 0 ? 'red' : 'blue'}
            title={row.customer_name || '—'}
            subtitle={joined(
              `${t('mobile.dist4.panel.due_date')}: ${fmtDate(row.nearest_due)}`,
              row.expected_method && codeText('dist.method.', row.expected_method),
            )}
            value={money(row.debt)}
            badge={row.overdue_days > 0 ? late(row.overdue_days) : null}
            onPress={
              seesCustomers
                ? () => router.navigate({ pathname: '/manage/customers/[id]', params: { id: row.customer_id } })
                : undefined
            }
          />
        ))}
      </Section>
      <Section title={t(`mobile.dist4.panel.expeditors_${period}`)}>
        {panel.expeditors.map((row) => (
          <Panel
            key={row.expeditor_id}
            title={row.expeditor_name ?? '—'}
            right={<Text style={kit.heading}>{money(row.sales)}</Text>}
            gap={4}
          >
            <Text style={kit.muted}>
              {`${t('mobile.dist4.panel.col_deposits')}: ${row.deposits} · ${t('mobile.dist4.panel.col_counts')}: ${row.counts}`}
            </Text>
            <Text style={kit.muted}>
              {`${t('mobile.dist4.panel.col_shop')}: `}
              <Text style={styles.taken}>{money(row.taken_at_shop)}</Text>
              {unbroken(` · ${t('mobile.dist4.panel.col_debt')}: ${money(row.on_debt)}`)}
            </Text>
          </Panel>
        ))}
      </Section>
      <Text style={kit.muted}>{t('mobile.dist4.panel.shop_note')}</Text>
    </>
  );
}

function Section({ title, children }: { title: string; children: React.ReactNode[] }) {
  const { t } = useTranslation();
  return (
    <View style={styles.section}>
      <Text style={kit.heading} accessibilityRole="header">
        {unbroken(title)}
      </Text>
      {children.length > 0 ? children : <Text style={kit.muted}>{t('mobile.dist4.panel.none')}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: 8, marginTop: 6 },
  red: { color: colors.danger },
  taken: { fontWeight: '600', color: TINT.green.fg },
});

import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Figures } from '@/ui/figure';
import { fmtDate, money, moneyWhole } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { Pair } from '@/ui/pair';
import { IconTile, SectionLabel, StatCard } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { withDepositValue } from '@/workspaces/distribution/report';
import { fetchReport, fetchStores, type StoreReportRow, storeValue } from '@/workspaces/distribution/stores';

async function load() {
  const [report, stores] = await Promise.all([fetchReport(), fetchStores().catch(() => null)]);
  return withDepositValue(report, stores && new Map(stores.map((store) => [store.id, storeValue(store)])));
}

export default function DistributionReport() {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(load);
  return (
    <ListFrame
      items={data?.rows ?? null}
      keyOf={(row) => row.store_id}
      error={data ? null : error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      empty={t('cons.stores.empty')}
      head={
        data && (
          <>
            <StatCard
              icon="cube-outline"
              tint="blue"
              value={money(data.total_deposit_value ?? data.total_on_hand_value)}
              label={t('cons.report.total_on_hand')}
            />
            <Figures across={2}>
              <StatCard
                icon="cash-check"
                tint="green"
                value={moneyWhole(Number(data.total_sold))}
                label={t('cons.report.total_sold')}
              />
              <StatCard
                icon="alert-outline"
                tint="red"
                value={moneyWhole(Number(data.total_shrinkage))}
                label={t('cons.report.total_shrinkage')}
              />
            </Figures>
            <SectionLabel>{t('mobile.dist.stores')}</SectionLabel>
          </>
        )
      }
      row={(row) => <StoreCard {...row} />}
    />
  );
}

function StoreCard(row: StoreReportRow) {
  const { t } = useTranslation();
  const router = useRouter();
  const figure = (label: string, value: StoreReportRow['sold_total'], above?: string) => (
    <View style={kit.fill}>
      <Pair stacked bold="value" label={label} value={money(value)} color={Number(value) > 0 ? above : undefined} />
    </View>
  );
  return (
    <Tap
      onPress={() => router.navigate({ pathname: '/manage/distribution/store/[id]', params: { id: row.store_id } })}
      style={[kit.card, styles.card]}
    >
      <View style={kit.row}>
        <IconTile icon="storefront-outline" tint="green" size={40} />
        <View style={kit.fill}>
          <Text style={styles.name} numberOfLines={1}>
            {row.store_name}
          </Text>
          {row.customer_name ? (
            <Text style={kit.muted} numberOfLines={1}>
              {row.customer_name}
            </Text>
          ) : null}
        </View>
        <Icon name="chevron-right" size={22} color={colors.textMuted} />
      </View>
      <View style={kit.row}>
        {figure(t('mobile.dist.deposit_value'), row.deposit_value ?? row.on_hand_value)}
        {figure(t('mobile.dist.given'), row.placed_value)}
      </View>
      <View style={kit.row}>
        {figure(t('cons.settle.sold'), row.sold_total, TINT.green.fg)}
        {figure(t('cons.settle.shrinkage'), row.shrinkage_total, colors.danger)}
      </View>
      <Text style={[kit.muted, styles.foot]}>
        {`${t('cons.report.settlements')}: ${row.settlements}`}
        {row.last_settlement ? ` · ${t('cons.report.last')}: ${fmtDate(row.last_settlement)}` : ''}
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: { padding: 14, gap: 8 },
  name: { ...fonts.bodyBold, fontSize: 16, color: colors.text },
  foot: { borderTopWidth: 1, borderTopColor: colors.border, paddingTop: 8 },
});

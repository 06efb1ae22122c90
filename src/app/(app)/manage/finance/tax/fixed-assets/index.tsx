import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, money, NONE, unbroken } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { YearStepper } from '@/ui/monthPicker';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { fetchAssetsSummary, fetchTaxAssets, type TaxAsset, type TaxAssetsSummary } from '@/workspaces/tax/assets';
import { useYear } from '@/workspaces/tax/periodPage';
import { placesOrNone } from '@/workspaces/tax/placeField';

const HERE = '/manage/finance/tax/fixed-assets';

/** What property and profit tax of a year are reckoned from, and what it comes to. */
export default function TaxAssets() {
  const { t } = useTranslation();
  const router = useRouter();
  const [year, setYear] = useYear();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const load = async () => {
    const [assets, summary, places] = await Promise.all([
      fetchTaxAssets(year),
      fetchAssetsSummary(year),
      placesOrNone(),
    ]);
    return { assets, summary, placeOf: new Map(places.map(({ id, name }) => [id, name])) };
  };
  const { data, error, refreshing, reload } = useFresh(load, { question: String(year) });
  return (
    <ListFrame
      items={data?.assets ?? null}
      keyOf={(asset) => asset.id}
      row={(asset) => (
        <Asset
          asset={asset}
          place={data?.placeOf.get(asset.location_id ?? '')}
          onPress={() => router.navigate(`${HERE}/${encodeURIComponent(asset.id)}`)}
        />
      )}
      head={
        <>
          {edits && <AddButton label={t('tax.new_asset')} to={`${HERE}/new?year=${year}`} />}
          <YearStepper year={year} onChange={setYear} />
        </>
      }
      foot={data && <Summary summary={data.summary} />}
      error={error}
      errorAbove
      empty={t('tax.no_assets')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function Asset({ asset, place, onPress }: { asset: TaxAsset; place?: string; onPress: () => void }) {
  const { t } = useTranslation();
  const { name, inventory_no, depr_group, acquisition_date, acquisition_value, exempt } = asset;
  return (
    <Tap onPress={onPress} style={[kit.card, { padding: 14, gap: 3 }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{name}</Text>
        <Text style={kit.amount}>{money(acquisition_value)}</Text>
      </View>
      <Text style={kit.muted}>{joined(inventory_no, codeText('tax.depr.', depr_group), place ?? NONE)}</Text>
      <Text style={kit.muted}>{`${t('tax.acquired')}: ${fmtDate(acquisition_date)}`}</Text>
      <Text style={kit.muted}>
        {unbroken(
          joined(
            `${t('tax.value_start')}: ${money(asset.value_start_year)}`,
            `${t('tax.value_end')}: ${money(asset.value_end_year)}`,
          ),
        )}
      </Text>
      {exempt && <Pill label={t('tax.exempt')} tone="green" />}
    </Tap>
  );
}

function Summary({ summary: { depreciation, property } }: { summary: TaxAssetsSummary }) {
  const { t } = useTranslation();
  return (
    <>
      <Panel title={t('tax.tax_depreciation')}>
        {depreciation.groups.map(({ group, rate, amount }) => (
          <Pair key={group} label={`${codeText('tax.depr.', group)} (${numberOf(rate)}%)`} value={money(amount)} />
        ))}
        <Pair line="above" bold="both" label={t('tax.total')} value={money(depreciation.total)} />
      </Panel>
      <Panel title={t('tax.property_base')}>
        <Pair label={t('tax.value_start')} value={money(property.start)} />
        <Pair label={t('tax.value_end')} value={money(property.end)} />
        <Pair bold="both" label={t('tax.average')} value={money(property.average)} />
        <Pair label={t('tax.exempt_average')} value={money(property.exempt.average)} />
        <Pair label={t('tax.annual_property_tax')} value={money(property.annual_tax)} />
      </Panel>
    </>
  );
}

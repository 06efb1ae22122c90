import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { joined, money, moneyPlain, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { fonts } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { fetchAssetsSummary, fetchLandPlots, type LandPlot, type TaxAssetsSummary } from '@/workspaces/tax/assets';
import { yearOf } from '@/workspaces/tax/periods';

const HERE = '/manage/finance/tax/land-plots';

/** The company's land and this year's tax on it. */
export default function LandPlots() {
  const { t } = useTranslation();
  const router = useRouter();
  const year = yearOf(useToday());
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const load = async () => {
    const [plots, { land }] = await Promise.all([fetchLandPlots(), fetchAssetsSummary(year)]);
    return { plots, land, taxOf: new Map(land.plots.map((plot) => [plot.id, plot])) };
  };
  const { data, error, refreshing, reload } = useFresh(load, { question: String(year) });
  return (
    <ListFrame
      items={data?.plots ?? null}
      keyOf={(plot) => plot.id}
      row={(plot) => (
        <Plot
          plot={plot}
          tax={data?.taxOf.get(plot.id)}
          onPress={() => router.navigate(`${HERE}/${encodeURIComponent(plot.id)}`)}
        />
      )}
      head={edits && <AddButton label={t('tax.new_plot')} to={`${HERE}/new`} />}
      foot={
        data && (
          <Panel>
            <Pair
              bold="both"
              label={joined(t('tax.total'), t('tax.annual_tax', { year }))}
              value={money(data.land.total)}
            />
          </Panel>
        )
      }
      error={error}
      errorAbove
      empty={t('tax.no_plots')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

type PlotProps = { plot: LandPlot; tax?: TaxAssetsSummary['land']['plots'][number]; onPress: () => void };

function Plot({ plot, tax, onPress }: PlotProps) {
  const { t } = useTranslation();
  const { name, exempt, cadastre_no, area_m2, purpose, region } = plot;
  return (
    <Tap onPress={onPress} style={[kit.card, { padding: 14, gap: 3 }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{name}</Text>
        {!exempt && <Text style={kit.amount}>{money(tax?.tax)}</Text>}
      </View>
      {cadastre_no && <Text style={[kit.muted, fonts.mono]}>{cadastre_no}</Text>}
      <Text style={kit.muted}>
        {joined(`${t('tax.area')}: ${moneyPlain(area_m2)}`, `${t('tax.rate_100')}: ${tax?.rate_per_100m2 ?? NONE}`)}
      </Text>
      <View style={kit.wrap}>
        <Pill label={codeText('tax.land_purpose.', purpose)} tone="orange" />
        <Pill label={codeText('tax.land_region.', region)} tone="blue" />
        {exempt && <Pill label={t('tax.exempt')} tone="green" />}
      </View>
    </Tap>
  );
}

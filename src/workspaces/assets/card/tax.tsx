import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { fetchFaAssetTax } from '../acts';
import { faErr } from '../errors';
import { amt, percent, taxGroupName } from '../texts';

/** What the asset is worth to the tax office, and how far that is from the books. */
export function Tax({ id }: { id: string }) {
  const { t } = useTranslation();
  const { data, error, reload } = useFresh(() => fetchFaAssetTax(id), { errorText: faErr });
  if (!data) return <PageState inline error={error} onRetry={() => reload()} />;
  return (
    <>
      <Panel>
        <Pair none="—" label={t('mobile.fa3.tax_group')} value={data.group && taxGroupName(data.group)} />
        <Pair bold="both" label={t('mobile.fa3.tb.diff_total')} value={amt(data.difference_total)} />
      </Panel>
      {data.years.length === 0 && <Text style={kit.muted}>{t('mobile.fa3.tb.no_years')}</Text>}
      {data.years.map(({ year, locked, rate, ...sums }) => (
        <Panel
          key={year}
          title={String(year)}
          right={
            <Pill
              tone={locked ? 'green' : 'grey'}
              label={t(locked ? 'mobile.fa3.tb.locked' : 'mobile.fa3.tb.forecast')}
            />
          }
          gap={4}
        >
          <Pair label={t('mobile.fa3.tb.asset_base')} value={amt(sums.base)} />
          <Pair none="—" label={t('mobile.fa3.tb.rate')} value={rate == null ? null : percent(rate)} />
          <Pair label={t('mobile.fa3.tb.tax_dep')} value={amt(sums.tax)} />
          <Pair label={t('mobile.fa3.tb.closing_short')} value={amt(sums.closing)} />
          <Pair label={t('mobile.fa3.tb.accounting_dep')} value={amt(sums.accounting)} />
          <Pair bold="both" label={t('mobile.fa3.tb.difference')} value={amt(sums.difference)} />
        </Panel>
      ))}
      <Text style={kit.muted}>{t('mobile.fa3.tb.share_hint')}</Text>
    </>
  );
}

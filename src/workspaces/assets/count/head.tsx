import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDate, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Track } from '@/ui/track';
import { countReport, type FaCount } from '../counts';
import { FaExports } from '../kit';
import { countResultText, countStatusText } from '../texts';
import { RESULT_TONE } from './rules';

/** What is counted, and how far it has come. */
export function CountHead({ count }: { count: FaCount }) {
  const { t } = useTranslation();
  const { id, status, date, responsible, note, stats } = count;
  const { expected, found } = stats;
  return (
    <Panel
      title={joined(count.location || t('fa.cnt.all_locations'), fmtDate(date))}
      right={<Pill tone={status === 'open' ? 'blue' : 'green'} label={countStatusText(status)} />}
    >
      {!!responsible && <Text style={kit.muted}>{`${t('fa.cnt.signed_by')}: ${responsible}`}</Text>}
      {!!note && <Text style={kit.text}>{note}</Text>}
      <Text style={kit.strong}>{t('mobile.fa.progress', { expected, found })}</Text>
      <Track share={expected ? found / expected : 0} />
      <View style={kit.wrap}>
        {(['pending', 'missing', 'other_location', 'unknown'] as const).map(
          (result) =>
            stats[result] > 0 && (
              <Pill key={result} tone={RESULT_TONE[result]} label={`${countResultText(result)} ${stats[result]}`} />
            ),
        )}
      </View>
      <FaExports path={countReport(id)} name={`inventarizasiya-${date}`} />
    </Panel>
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { joined, unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, type Tone } from '@/ui/theme';
import type { FaSchedule, FixedAsset, ScheduleStatus } from '../assets';
import { amt, fmtMonth, scheduleText } from '../texts';
import { totalText } from './rules';

const TONES: Record<ScheduleStatus, Tone> = { planned: 'grey', partial: 'orange', posted: 'green' };

/** What the asset loses year by year; one year at a time shows its months. */
export function Schedule({ asset }: { asset: FixedAsset }) {
  const { t } = useTranslation();
  const [open, setOpen] = useState<number | null>(null);
  const { years, months, months_count: count, total } = asset.schedule;
  if (years.length === 0) return <Text style={kit.muted}>{t('mobile.fa3.no_schedule')}</Text>;
  const sum = totalText(asset);
  return (
    <>
      {years.map((one) => (
        <Year
          key={one.year}
          year={one}
          months={open === one.year ? months.filter(({ period }) => period.startsWith(String(one.year))) : null}
          onPress={() => setOpen(open === one.year ? null : one.year)}
        />
      ))}
      <Panel>
        <Pair
          bold="both"
          label={t('mobile.fa3.total')}
          value={joined(t('mobile.fa3.months_count', { count }), amt(total))}
        />
        {!!sum && <Text style={kit.muted}>{unbroken(sum)}</Text>}
      </Panel>
    </>
  );
}

type YearProps = {
  year: FaSchedule['years'][number];
  /** Null while it is folded. */
  months: FaSchedule['months'] | null;
  onPress: () => void;
};

function Year({ year, months, onPress }: YearProps) {
  const { t } = useTranslation();
  return (
    <Panel gap={4}>
      <Tap onPress={onPress} style={styles.head}>
        <Icon name={months ? 'chevron-down' : 'chevron-right'} size={22} color={colors.textMuted} />
        <Text style={[kit.strong, kit.fill]}>
          {joined(String(year.year), t('mobile.fa3.months_count', { count: year.months }))}
        </Text>
        <Pill tone={TONES[year.status]} label={scheduleText(year.status)} />
      </Tap>
      <Pair label={t('mobile.fa3.depreciation')} value={amt(year.amount)} />
      <Pair label={t('mobile.fa3.accumulated_short')} value={amt(year.accumulated)} />
      <Pair bold="both" label={t('mobile.fa3.nbv_year_end')} value={amt(year.nbv)} />
      {months?.map(({ period, amount, nbv, status }) => (
        <View key={period} style={[styles.month, kit.divided]}>
          <Text style={kit.muted}>{fmtMonth(period)}</Text>
          <Text style={[kit.text, styles.amount]}>{unbroken(amt(amount))}</Text>
          <Text style={[kit.text, styles.amount]}>{unbroken(amt(nbv))}</Text>
          <Text style={[kit.muted, styles.status]}>{scheduleText(status)}</Text>
        </View>
      ))}
    </Panel>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  month: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 6 },
  amount: { flex: 1, textAlign: 'right', fontVariant: ['tabular-nums'] },
  status: { width: 74, textAlign: 'right' },
});

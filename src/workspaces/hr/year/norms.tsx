import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { monthLabel } from '@/ui/days';
import { joined, serverQty } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { clearNormHours, fetchNormHours, type MonthNorm } from '../calendar';
import { hrErr } from '../errors';
import { PageBelow } from '../kit';
import { OpeningCard } from '../openingCard';
import type { YearProps } from './frame';

/** The hours by which a monthly salary is divided. */
export function Norms({ year, edits, head }: YearProps) {
  const { t } = useTranslation();
  const list = useFresh(() => fetchNormHours(year), { question: String(year), errorText: hrErr });
  return (
    <PageBelow head={head} record={list}>
      {(norms) => (
        <>
          <Text style={kit.muted}>{t('mobile.hr2.w.norms_hint')}</Text>
          {norms.map((one) => (
            <Row key={one.month} of={one} year={year} edits={edits} reload={list.reload} />
          ))}
        </>
      )}
    </PageBelow>
  );
}

type RowProps = { of: MonthNorm; year: number; edits: boolean; reload: () => unknown };

function Row({ of, year, edits, reload }: RowProps) {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const { busy, act } = useRowAction(reload, { title: t('mobile.hr2.action_failed'), errorText: hrErr, row: of });
  const { month, norm_hours, calendar_norm_hours, working_days, source, note, stored } = of;
  const differs = Number(norm_hours) !== Number(calendar_norm_hours);
  return (
    <OpeningCard
      title={monthLabel(`${year}-${String(month).padStart(2, '0')}-01`, i18n.language)}
      onPress={
        edits ? () => router.navigate({ pathname: '/manage/hr/calendar/norm', params: { year, month } }) : undefined
      }
      foot={
        edits &&
        stored && (
          <Button
            size="s"
            look="soft"
            label={t('mobile.hr2.w.use_calendar')}
            busy={busy !== null}
            onPress={() => act('clear', () => clearNormHours(year, month))}
          />
        )
      }
    >
      <Pair
        bold="value"
        label={t('mobile.hr2.w.norm_used')}
        value={serverQty(norm_hours)}
        color={differs ? TINT.orange.fg : undefined}
      />
      <Pair label={t('mobile.hr2.w.norm_in_calendar')} value={serverQty(calendar_norm_hours)} />
      <Pair label={t('mobile.hr2.w.work_days')} value={working_days} />
      <Text style={kit.muted}>{joined(codeText('mobile.hr2.w.norm_sources.', source), note)}</Text>
    </OpeningCard>
  );
}

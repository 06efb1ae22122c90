import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { dmy, monthLabel } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { joined, serverQty } from '@/ui/format';
import { weeksOf } from '@/ui/monthCalendar';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { useRecord } from '@/ui/useRecord';
import { type CalendarDay, DAY_KINDS, type DayKind, fetchCalendar, generateCalendar } from '../calendar';
import { hrErr } from '../errors';
import { PageBelow } from '../kit';
import { WEEKDAYS } from '../records';
import type { YearProps } from './frame';

const LOOK: Record<DayKind, { bg: string; fg: string }> = {
  WORKING: { bg: colors.surface, fg: colors.text },
  PRE_HOLIDAY_SHORT: TINT.orange,
  WEEKEND: { bg: '#F3F2EF', fg: colors.textMuted },
  PUBLIC_HOLIDAY: TINT.red,
  TRANSFERRED_REST: TINT.purple,
};

/** What each day of the year is. */
export function YearDays({ year, edits, head }: YearProps) {
  const { t, i18n } = useTranslation();
  const question = String(year);
  const calendar = useRecord(() => fetchCalendar(year), {
    question,
    title: t('mobile.hr2.action_failed'),
    errorText: hrErr,
  });
  const generate = async () => {
    const yes = t('mobile.hr2.w.regenerate');
    if (await ask({ title: yes, message: t('mobile.hr2.w.confirm_regenerate'), yes }))
      await calendar.act(
        'generate',
        () => generateCalendar(year),
        (made) => calendar.setData(made, question),
      );
  };
  return (
    <PageBelow head={head} record={calendar}>
      {({ stored, days, months }) => {
        const byDate = new Map(days.map((day) => [day.date, day]));
        return (
          <>
            <View style={kit.wrap}>
              {DAY_KINDS.map((kind) => (
                <View key={kind} style={styles.legend}>
                  <View style={[styles.swatch, { backgroundColor: LOOK[kind].bg }]} />
                  <Text style={kit.muted}>{t(`mobile.hr2.w.day_kinds.${kind}`)}</Text>
                </View>
              ))}
            </View>
            <Text style={kit.muted}>
              {t(stored ? 'mobile.hr2.w.calendar_stored' : 'mobile.hr2.w.calendar_generated')}
            </Text>
            {edits && (
              <Button
                look="soft"
                icon="refresh"
                label={t('mobile.hr2.w.regenerate')}
                busy={calendar.busy !== null}
                onPress={generate}
              />
            )}
            {months.map(({ norm_hours, working_days }, i) => {
              const month = `${year}-${String(i + 1).padStart(2, '0')}`;
              const norm = `${serverQty(norm_hours)} ${t('mobile.hr2.w.hours_short')}`;
              return (
                <Panel
                  key={month}
                  title={monthLabel(`${month}-01`, i18n.language)}
                  right={
                    <Text style={kit.muted}>{joined(norm, `${working_days} ${t('mobile.hr2.w.days_short')}`)}</Text>
                  }
                >
                  <Month month={month} days={byDate} edits={edits} />
                </Panel>
              );
            })}
          </>
        );
      }}
    </PageBelow>
  );
}

type MonthProps = { month: string; days: ReadonlyMap<string, CalendarDay>; edits: boolean };

function Month({ month, days, edits }: MonthProps) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <View style={{ gap: 4 }}>
      <View style={styles.week}>
        {WEEKDAYS.map((day) => (
          <Text key={day} style={[styles.cell, kit.muted, styles.head]} numberOfLines={1}>
            {t(`mobile.hr2.w.weekdays.${day}`)}
          </Text>
        ))}
      </View>
      {weeksOf(month).map((week) => (
        <View key={week.find(Boolean)} style={styles.week}>
          {week.map((date, i) => {
            const day = days.get(date ?? '');
            if (!day) return <View key={i} style={[styles.cell, styles.day]} />;
            const { bg, fg } = LOOK[day.kind] ?? LOOK.WORKING;
            return (
              <Tap
                key={day.date}
                name={`${dmy(day.date)}, ${codeText('mobile.hr2.w.day_kinds.', day.kind)}`}
                onPress={
                  edits
                    ? () => router.navigate({ pathname: '/manage/hr/calendar/day', params: { date: day.date } })
                    : undefined
                }
                style={[styles.cell, styles.day, { backgroundColor: bg }, day.manual && styles.manual]}
              >
                <Text style={[styles.number, { color: fg }]}>{Number(day.date.slice(8))}</Text>
              </Tap>
            );
          })}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  legend: { flexDirection: 'row', alignItems: 'center', gap: 6, marginRight: 6 },
  swatch: { width: 16, height: 16, borderRadius: 5, borderWidth: 1, borderColor: colors.border },
  week: { flexDirection: 'row', gap: 4 },
  cell: { flex: 1 },
  head: { textAlign: 'center' },
  day: {
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    borderWidth: 1.5,
    borderColor: 'transparent',
  },
  manual: { borderColor: colors.primary },
  number: { ...fonts.bodyMedium, fontSize: 15 },
});

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { monthLabel, shiftMonth } from './days';
import { fmtDate } from './format';
import { StepBar } from './stepBar';
import { Tap } from './tap';
import { colors, fonts } from './theme';
import { useToday } from './useDay';

/** The days of a month (YYYY-MM) in weeks from Monday, with null where a week begins before or ends after it. */
export function weeksOf(month: string): (string | null)[][] {
  const [year, number] = month.split('-').map(Number);
  const blanks = (new Date(Date.UTC(year, number - 1, 1)).getUTCDay() + 6) % 7;
  const days = new Date(Date.UTC(year, number, 0)).getUTCDate();
  return Array.from({ length: Math.ceil((blanks + days) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, weekday) => {
      const day = week * 7 + weekday - blanks + 1;
      return day < 1 || day > days ? null : `${month}-${String(day).padStart(2, '0')}`;
    }),
  );
}

type Props = {
  /** Exclusive. */
  after: string;
  /** Inclusive. */
  until: string;
  value?: string;
  onChange: (day: string) => void;
  /** The day whose month is shown at first when there is no value. */
  opens?: string;
};

export function MonthCalendar({ after, until, value, onChange, opens = after }: Props) {
  const { t, i18n } = useTranslation();
  const [month, setMonth] = useState((value || opens).slice(0, 7));
  const now = useToday();
  const reachesNow = after.slice(0, 7) <= now.slice(0, 7) && now.slice(0, 7) <= until.slice(0, 7);
  return (
    <View style={s.calendar}>
      <StepBar
        label={monthLabel(`${month}-01`, i18n.language)}
        names={[t('mobile.oc.prev_month'), t('mobile.oc.next_month')]}
        back={month > after.slice(0, 7)}
        next={`${month}-31` < until}
        onStep={(by) => setMonth(shiftMonth(month, by))}
        onPress={reachesNow ? () => setMonth(now.slice(0, 7)) : undefined}
      />
      <View style={s.week}>
        {([1, 2, 3, 4, 5, 6, 7] as const).map((weekday) => (
          <Text key={weekday} style={[s.cell, s.weekday]} numberOfLines={1}>
            {t(`mobile.oc.wd_${weekday}`)}
          </Text>
        ))}
      </View>
      {weeksOf(month).map((week) => (
        <View key={week.find(Boolean)} style={s.week}>
          {week.map((day, i) =>
            day ? (
              <Tap
                key={day}
                name={fmtDate(day)}
                on={day === value}
                disabled={day <= after || day > until}
                onPress={() => onChange(day)}
                style={s.cell}
              >
                <View style={[s.disc, day === now && s.now, day === value && s.chosen]}>
                  <Text style={[s.day, (day <= after || day > until) && s.off, day === value && s.chosenDay]}>
                    {Number(day.slice(8))}
                  </Text>
                </View>
              </Tap>
            ) : (
              <View key={i} style={s.cell} />
            ),
          )}
        </View>
      ))}
    </View>
  );
}

const s = StyleSheet.create({
  calendar: { gap: 2 },
  week: { flexDirection: 'row' },
  cell: { flex: 1, alignItems: 'center' },
  weekday: { ...fonts.bodyMedium, paddingVertical: 6, fontSize: 12.5, textAlign: 'center', color: colors.textMuted },
  disc: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 20 },
  now: { borderWidth: 1.5, borderColor: colors.primary },
  chosen: { backgroundColor: colors.primary },
  day: { ...fonts.body, fontSize: 16, color: colors.text },
  off: { color: '#C9C7CF' },
  chosenDay: { ...fonts.bodyBold, color: colors.primaryText },
});

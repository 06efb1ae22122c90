import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { FitText } from '@/ui/fitText';
import { isBadNumber } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { hrs } from '../hours';
import { dayOf, dayTotal, missingDays, usePrjWeek } from './store';

/** The short names of a week's days, from Monday on. */
const useDayNames = (): string[] => {
  const { t } = useTranslation();
  return t('prj.time.days', { returnObjects: true }) as unknown as string[];
};

/** The days of the week with their hours; one is chosen. Working days without any are red, and days with a text that is no number outlined. */
export function DayTabs({ week_start }: { week_start: string }) {
  const names = useDayNames();
  const today = useToday();
  const { t } = useTranslation();
  const missing = usePrjWeek((s) => missingDays(s, today).join()); // as a text, so that a keystroke draws no more than it changes
  const isMissing = (day: number) => missing.includes(String(day));
  return (
    <View style={s.column}>
      <View style={s.tabs} accessibilityRole="tablist">
        {names.map((name, day) => (
          <DayTab key={name} name={name} day={day} date={dayOf(week_start, day).slice(8)} missing={isMissing(day)} />
        ))}
      </View>
      {missing !== '' && (
        <Text style={kit.error}>{`${t('prj.time.missing')}: ${names.filter((_, i) => isMissing(i)).join(', ')}`}</Text>
      )}
    </View>
  );
}

type TabProps = { name: string; day: number; date: string; missing: boolean };

function DayTab({ name, day, date, missing }: TabProps) {
  const { t } = useTranslation();
  const on = usePrjWeek((s) => s.day === day);
  const total = usePrjWeek((s) => hrs(dayTotal(s, day)));
  const isBad = usePrjWeek((s) => s.rows.some((row) => isBadNumber(row.hours[day])));
  const setDay = usePrjWeek((s) => s.setDay);
  const ink = on ? s.inkOn : null;
  return (
    <Tap
      role="tab"
      on={on}
      name={`${name} ${date}, ${t('mobile.prj.total_h', { h: total })}`}
      onPress={() => setDay(day)}
      style={[s.tab, on && s.on, isBad && s.bad]}
    >
      <FitText style={[s.name, missing && s.missing, ink]}>{name}</FitText>
      <Text style={[s.date, ink]}>{date}</Text>
      <FitText style={[s.total, ink]}>{total}</FitText>
    </Tap>
  );
}

const s = StyleSheet.create({
  column: { gap: 8 },
  tabs: { flexDirection: 'row', gap: 4 },
  tab: {
    flex: 1,
    alignItems: 'center',
    gap: 1,
    paddingVertical: 7,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 12,
  },
  on: { backgroundColor: colors.primary, borderColor: colors.primary },
  bad: { borderColor: colors.danger },
  inkOn: { color: colors.primaryText },
  name: { ...fonts.bodyMedium, fontSize: 13, color: colors.textMuted },
  missing: { color: colors.danger },
  date: { ...fonts.bodyBold, fontSize: 16, color: colors.text },
  total: { ...fonts.body, fontSize: 13, color: colors.textMuted },
});

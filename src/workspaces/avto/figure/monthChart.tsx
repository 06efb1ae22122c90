import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { monthName } from '@/ui/days';
import { money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { type AvtoDashboard, DASH_LINES, type DashLine } from '../figures';
import { shortMonths } from './cells';

const INK: Record<DashLine, string> = { cars: TINT.blue.fg, service: TINT.green.fg, parts: TINT.orange.fg };
const HEIGHT = 120;

type Props = {
  monthly: AvtoDashboard['monthly'];
  /** The number of the month that is shown. */
  chosen: number;
  onChoose: (month: number) => void;
};

/** Month by month, what each line of business has brought. A loss has no bar. */
export function MonthChart({ monthly, chosen, onChoose }: Props) {
  const { t, i18n } = useTranslation();
  const shorts = shortMonths(i18n.language);
  const columns = monthly.map((one) => ({
    month: one.month,
    name: [
      monthName(one.month, i18n.language),
      ...DASH_LINES.map((line) => `${t(`lifeA.leg_${line}`)} ${money(one[line])}`),
    ],
    parts: DASH_LINES.map((line) => ({ line, size: Math.max(0, numberOf(one[line])) })),
  }));
  const scale = Math.max(1, ...columns.map(({ parts }) => parts.reduce((sum, { size }) => sum + size, 0)));
  return (
    <Panel>
      <View style={s.columns}>
        {columns.map(({ month, name, parts }) => (
          <Tap
            key={month}
            name={name.join(', ')}
            on={month === chosen}
            onPress={() => onChoose(month)}
            style={s.column}
          >
            <View style={s.bar}>
              {parts.map(
                ({ line, size }) =>
                  size > 0 && (
                    <View
                      key={line}
                      style={[s.part, { height: (size / scale) * HEIGHT, backgroundColor: INK[line] }]}
                    />
                  ),
              )}
            </View>
            <Text style={[s.month, month === chosen && s.chosen]} numberOfLines={1} maxFontSizeMultiplier={1.1}>
              {shorts[month - 1]}
            </Text>
          </Tap>
        ))}
      </View>
      <View style={[kit.wrap, s.legend]}>
        {DASH_LINES.map((line) => (
          <View key={line} style={s.entry}>
            <View style={[s.dot, { backgroundColor: INK[line] }]} />
            <Text style={kit.muted}>{t(`lifeA.leg_${line}`)}</Text>
          </View>
        ))}
      </View>
    </Panel>
  );
}

const s = StyleSheet.create({
  columns: { flexDirection: 'row', justifyContent: 'space-between', marginHorizontal: -6 },
  column: { flex: 1, alignItems: 'center', gap: 5, paddingVertical: 4 },
  bar: { width: 16, height: HEIGHT, flexDirection: 'column-reverse' }, // the first part stands at the bottom
  part: { width: 16, borderRadius: 2 },
  month: { ...fonts.body, fontSize: 11, color: colors.textMuted },
  chosen: { ...fonts.bodyBold, color: colors.primary },
  legend: { columnGap: 16 },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 9, height: 9, borderRadius: 4.5 },
});

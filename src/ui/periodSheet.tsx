import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from './bottomSheet';
import { Button } from './button';
import { DateField } from './dateField';
import type { Range } from './days';
import { Across } from './form';
import { Icon } from './icon';
import { type AnyPeriod, PERIODS, periodRange, shortRange } from './periods';
import { kit } from './styles';
import { type Press, Tap } from './tap';
import { colors } from './theme';

type ButtonProps = { period: AnyPeriod; range: Range; onPress: Press };

/** The chosen period with its days. */
export function PeriodButton({ period, range, onPress }: ButtonProps) {
  const { t } = useTranslation();
  return (
    <Tap onPress={onPress} style={[kit.card, s.button]}>
      <Icon name="calendar-month-outline" size={20} color={colors.primary} />
      <Text style={[kit.strong, kit.fill]}>{t(`mobile.activity.p_${period}`)}</Text>
      <Text style={kit.muted}>{shortRange(range, period)}</Text>
      <Icon name="chevron-down" size={20} color={colors.textMuted} />
    </Tap>
  );
}

type DaysProps = {
  value: Range;
  onChange: (range: Range) => void;
  /** The last day to choose. */
  today: string;
  labels: [from: string, to: string];
};

/** The first and the last day of a period, side by side. */
export const DaysFields = ({ value, onChange, today, labels: [from, to] }: DaysProps) => (
  <Across>
    {(['from', 'to'] as const).map((end) => (
      <DateField
        sheet
        key={end}
        label={end === 'from' ? from : to}
        value={value[end]}
        onChange={(day) => onChange({ ...value, [end]: day })}
        max={today}
        required
      />
    ))}
  </Across>
);

export const isRange = ({ from, to }: Range): boolean => from !== '' && to !== '' && from <= to;

type SheetProps = {
  visible: boolean;
  period: AnyPeriod;
  custom: Range;
  today: string;
  onClose: () => void;
  /** The range comes with "custom" only. */
  onPick: (period: AnyPeriod, range?: Range) => void;
};

/** Chooses one of the usual periods, or a first and a last day. */
export function PeriodSheet({ visible, period, custom, today, onClose, onPick }: SheetProps) {
  const { t } = useTranslation();
  const [days, setDays] = useState(custom); // what was picked stays when the sheet is closed
  const pick = (...picked: Parameters<SheetProps['onPick']>) => {
    onClose();
    onPick(...picked);
  };
  return (
    <BottomSheet visible={visible} title={t('mobile.activity.period')} onClose={onClose}>
      <View>
        {PERIODS.map((one, i) => {
          const on = one === period;
          return (
            <Tap key={one} role="radio" on={on} onPress={() => pick(one)} style={[s.preset, i > 0 && kit.divided]}>
              <Text style={[kit.text, kit.fill, on && s.on]}>{t(`mobile.activity.p_${one}`)}</Text>
              <Text style={[kit.muted, on && s.on]}>
                {shortRange(periodRange(one, today))}
                {on && ' ✓'}
              </Text>
            </Tap>
          );
        })}
      </View>
      <DaysFields
        value={days}
        onChange={setDays}
        today={today}
        labels={[t('mobile.activity.from'), t('mobile.activity.to')]}
      />
      <Button label={t('mobile.activity.show')} disabled={!isRange(days)} onPress={() => pick('custom', days)} />
    </BottomSheet>
  );
}

const s = StyleSheet.create({
  button: { ...kit.row, gap: 8, minHeight: 46, borderRadius: 12, paddingHorizontal: 12 },
  preset: { ...kit.row, minHeight: 46 },
  on: { ...kit.strong, color: colors.primary },
});

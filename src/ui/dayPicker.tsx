import { useState } from 'react';
import { View } from 'react-native';
import { BottomSheet } from './bottomSheet';
import { OneChip } from './chipSet';
import { addDays } from './days';
import { fmtDate } from './format';
import { MonthCalendar } from './monthCalendar';
import { StepBar } from './stepBar';
import { kit } from './styles';
import { useToday } from './useDay';

type Props = {
  /** Empty for all days. */
  value: string;
  onChange: (day: string) => void;
  todayLabel: string;
  /** Offers all days, under this name. */
  allLabel?: string;
};

/** The day that a list is about: a step back or forth, a calendar, today. */
export function DayPicker({ value, onChange, todayLabel, allLabel = '—' }: Props) {
  const now = useToday();
  const [open, setOpen] = useState(false);
  const allowAll = allLabel !== '—' && value !== '';
  const pick = (day: string) => {
    setOpen(false);
    onChange(day);
  };
  return (
    <View style={{ gap: 8 }}>
      <StepBar
        icon="calendar-outline"
        label={value ? fmtDate(value) : allLabel}
        names={['‹', '›']}
        onStep={(by) => onChange(addDays(value || now, by))}
        onPress={() => setOpen(true)}
      />
      {(value !== now || allowAll) && (
        <View style={kit.row}>
          {value !== now && <OneChip look="tint" label={todayLabel} onPress={() => onChange(now)} />}
          {allowAll && <OneChip look="tint" label={allLabel} onPress={() => onChange('')} />}
        </View>
      )}
      <BottomSheet visible={open} onClose={() => setOpen(false)}>
        <MonthCalendar after="2019-12-31" until="2100-12-31" value={value} opens={value || now} onChange={pick} />
      </BottomSheet>
    </View>
  );
}

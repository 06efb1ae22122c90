import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { DayField } from './dayField';
import { addDays, readClock } from './days';
import { Field } from './form';
import { useToday } from './useDay';

const REACH = 1830; // days, for a calendar below its field

type Props = {
  label: string;
  /** A day, a day with a time (YYYY-MM-DDTHH:MM) or nothing. */
  value: string;
  onChange: (value: string) => void;
  /** The calendar opens in a sheet, else below the field. */
  sheet?: boolean;
  /** The last day that can be picked in a sheet. */
  max?: string;
  withTime?: boolean;
  required?: boolean;
  clearable?: boolean;
  disabled?: boolean;
};

/** A day, picked on a calendar, and a time where one is asked for. */
export function DateField({
  label,
  value,
  onChange,
  sheet,
  max = '2100-12-31',
  withTime = false,
  required,
  clearable,
  disabled,
}: Props) {
  const now = useToday();
  const day = value.slice(0, 10);
  const time = withTime ? value.slice(11, 16) : '';
  const [typed, setTyped] = useState({ after: time, text: time });
  if (typed.after !== time) setTyped({ after: time, text: time });

  const pick = (picked: string) => {
    if (!picked) setTyped({ after: time, text: '' });
    onChange(
      picked && withTime ? `${picked}T${(typed.text.length === 5 && readClock(typed.text)) || '00:00'}` : picked,
    );
  };
  const type = (text: string) => {
    const kept = text.replace(/[^\d:]/g, '').slice(0, 5);
    setTyped({ after: time, text: kept });
    const read = readClock(kept);
    if (day && read) onChange(`${day}T${read}`);
  };
  const reach = sheet
    ? { after: '1999-12-31', until: max, opens: now < max ? now : max }
    : { after: addDays(now, -REACH), until: addDays(now, REACH), opens: now };
  return (
    <DayField
      {...reach}
      label={label}
      value={day}
      onChange={pick}
      sheet={sheet}
      required={required}
      clear={clearable}
      disabled={disabled}
      beside={
        withTime && (
          <Field
            style={s.time}
            accessibilityLabel={`${label}, 00:00`}
            value={typed.text}
            onChangeText={type}
            placeholder="00:00"
            maxLength={5}
            keyboardType="number-pad"
            editable={!disabled && !!day}
          />
        )
      }
    />
  );
}

const s = StyleSheet.create({ time: { width: 84, textAlign: 'center' } });

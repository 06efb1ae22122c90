import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { dmy, toLocalDateTime } from './days';
import { Field } from './form';
import { fmtDate, parseDmy } from './format';
import { useNumberInput } from './strayCodes';

type Props = {
  label: string;
  /** YYYY-MM-DD, with a time an instant, or nothing; null while what is typed is neither. */
  value: string | null;
  onChange: (day: string | null) => void;
  invalidText: string;
  /** Asks for a time, too, on the phone's own clock. */
  withTime?: boolean;
  required?: boolean;
  disabled?: boolean;
  placeholder?: string;
  autoFocus?: boolean;
};

/** The instant of a day and a time as people type them; without a time its midnight. Null for anything else. */
export function parseDmyTime(text: string): string | null {
  const [, typed, hours = '0', minutes = '0'] = /^(\S+)(?:\s+(\d\d?)[:.](\d\d))?$/.exec(text.trim()) ?? [];
  const day = parseDmy(typed ?? '');
  if (!day || Number(hours) > 23 || Number(minutes) > 59) return null;
  const [year, month, date] = day.split('-').map(Number);
  return new Date(year, month - 1, date, Number(hours), Number(minutes)).toISOString();
}
const withClock = (instant: string) => {
  const at = toLocalDateTime(instant);
  return `${dmy(at)} ${at.slice(11)}`;
};

/** A date typed as day.month.year, for days that lie too far back for a calendar, and for moments. */
export function TypedDateField({ value, onChange, invalidText, withTime, disabled, placeholder, ...field }: Props) {
  const { t } = useTranslation();
  const written = (of: string | null) => (of ? (withTime ? withClock(of) : fmtDate(of)) : '');
  // The text stays as it is typed, whatever its own change makes of the value; any other new value shows.
  const shown = { value, start: value, text: written(value), typed: false, left: false };
  const [kept, keep] = useState(shown);
  let now = kept;
  if (kept.typed || value !== kept.value) {
    now = kept.typed ? { ...kept, value, typed: false } : shown;
    keep(now);
  }
  const { start, text, left } = now;
  const whole = !withTime && text.trim().length >= 10; // nobody is still typing that
  const read = (typed: string) => {
    if (typed === written(start)) return start ?? ''; // with its seconds
    return typed.trim() ? (withTime ? parseDmyTime : parseDmy)(typed) : '';
  };
  const typing = useNumberInput({
    value: text,
    keep: (typed) => typed.replace(withTime ? /[^\d./: -]/g : /[^\d./-]/g, ''),
    onChange: (text) => {
      keep((k) => ({ ...k, text, typed: true }));
      onChange(read(text));
    },
    isDay: true,
  });
  return (
    <Field
      {...field}
      {...typing}
      value={text}
      onBlur={() => keep((k) => ({ ...k, left: true }))}
      placeholder={placeholder ?? t(withTime ? 'mobile.common.datetime_ph' : 'mobile.common.date_ph')}
      keyboardType={withTime ? 'numbers-and-punctuation' : 'phone-pad'}
      fault={(left || whole) && value === null ? invalidText : undefined}
      editable={!disabled}
    />
  );
}

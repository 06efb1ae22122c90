import { useState } from 'react';
import { Field } from './form';
import { fmtDate, parseDmy } from './format';

type Props = {
  label: string;
  /** YYYY-MM-DD, or nothing; null while what is typed is no day. */
  value: string | null;
  onChange: (day: string | null) => void;
  invalidText: string;
  required?: boolean;
  disabled?: boolean;
};

/** A date typed as day.month.year, for days that lie too far back for a calendar. */
export function TypedDateField({ value, onChange, invalidText, disabled, ...field }: Props) {
  const [text, setText] = useState(value ? fmtDate(value) : ''); // a later value does not change what is being typed
  const [left, setLeft] = useState(false);
  return (
    <Field
      {...field}
      value={text}
      onChangeText={(typed) => {
        const kept = typed.replace(/[^\d./-]/g, '');
        setText(kept);
        onChange(kept.trim() ? parseDmy(kept) : '');
      }}
      onBlur={() => setLeft(true)}
      placeholder="dd.mm.yyyy"
      keyboardType="phone-pad"
      fault={left && value === null ? invalidText : undefined}
      editable={!disabled}
    />
  );
}

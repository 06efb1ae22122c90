import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { BottomSheet } from './bottomSheet';
import { dmy } from './days';
import { FieldBox } from './fieldBox';
import { FieldLabel } from './form';
import { MonthCalendar } from './monthCalendar';
import { kit } from './styles';

type Props = {
  label?: string;
  value: string;
  onChange: (day: string) => void;
  /** Exclusive. */
  after: string;
  /** Inclusive. */
  until: string;
  /** The calendar opens in a sheet, else below the field. */
  sheet?: boolean;
  /** The day whose month an empty field opens on. */
  opens?: string;
  clear?: boolean;
  required?: boolean;
  disabled?: boolean;
  placeholder?: string;
  beside?: ReactNode;
};

/** A day, picked on a calendar. */
export function DayField({
  label,
  value,
  onChange,
  after,
  until,
  sheet,
  opens,
  clear,
  required,
  disabled,
  placeholder = '—',
  beside,
}: Props) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const pick = (day: string) => {
    setOpen(false);
    onChange(day);
  };
  const calendar = (
    <MonthCalendar after={after} until={until} opens={opens} value={value || undefined} onChange={pick} />
  );
  const name = label ?? t('mobile.ui.select');
  return (
    <View style={{ gap: 6 }}>
      {label ? <FieldLabel required={required}>{label}</FieldLabel> : null}
      <View style={kit.row}>
        <View style={kit.fill}>
          <FieldBox
            name={name}
            icon={sheet ? undefined : 'calendar-month-outline'}
            end={sheet ? 'calendar-blank-outline' : undefined} // a day fits into half the width of a phone
            text={value && dmy(value)}
            placeholder={placeholder}
            disabled={disabled}
            onPress={() => setOpen(!open)}
            onClear={clear && !disabled ? () => pick('') : undefined}
            clearName={t(sheet ? 'common.delete' : 'mobile.inv2.clear')}
          />
        </View>
        {beside}
      </View>
      {sheet ? (
        <BottomSheet visible={open} title={name} onClose={() => setOpen(false)}>
          {calendar}
        </BottomSheet>
      ) : (
        open && calendar
      )}
    </View>
  );
}

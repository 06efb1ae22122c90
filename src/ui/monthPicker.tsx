import { useTranslation } from 'react-i18next';
import { monthLabel, shiftMonth } from './days';
import { StepBar } from './stepBar';

type Props = {
  /** YYYY-MM */
  value: string;
  onChange: (month: string) => void;
};

/** The month that a page is about: a step back or forth. */
export function MonthPicker({ value, onChange }: Props) {
  const { language } = useTranslation().i18n;
  return (
    <StepBar
      icon="calendar-month-outline"
      label={monthLabel(`${value}-01`, language)}
      names={['‹', '›']}
      onStep={(by) => onChange(shiftMonth(value, by))}
    />
  );
}

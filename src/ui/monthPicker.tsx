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

/** `period`: YYYY-MM. */
export function MonthStepper({ period, onChange }: { period: string; onChange: (period: string) => void }) {
  const { i18n } = useTranslation();
  return (
    <StepBar label={monthLabel(`${period}-01`, i18n.language)} onStep={(by) => onChange(shiftMonth(period, by))} />
  );
}

export const YearStepper = ({ year, onChange }: { year: number; onChange: (year: number) => void }) => (
  <StepBar label={String(year)} onStep={(by) => onChange(year + by)} />
);

import { useTranslation } from 'react-i18next';
import { monthLabel, shiftMonth } from './days';
import { StepBar } from './stepBar';

/** The month that a page is about, as YYYY-MM. */
export function MonthStepper({ period, onChange }: { period: string; onChange: (period: string) => void }) {
  const { i18n } = useTranslation();
  return (
    <StepBar label={monthLabel(`${period}-01`, i18n.language)} onStep={(by) => onChange(shiftMonth(period, by))} />
  );
}

export const YearStepper = ({ year, onChange }: { year: number; onChange: (year: number) => void }) => (
  <StepBar label={String(year)} onStep={(by) => onChange(year + by)} />
);

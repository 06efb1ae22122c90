import { useTranslation } from 'react-i18next';
import { monthLabel, shiftMonth } from './days';
import { StepBar } from './stepBar';
import { useWorking } from './working';

/** The month that a page is about, as YYYY-MM. It stays while an action of the page runs. */
export function MonthStepper({ period, onChange }: { period: string; onChange: (period: string) => void }) {
  const { i18n } = useTranslation();
  const free = !useWorking();
  const label = monthLabel(`${period}-01`, i18n.language);
  return <StepBar label={label} back={free} next={free} onStep={(by) => onChange(shiftMonth(period, by))} />;
}

export function YearStepper({ year, onChange }: { year: number; onChange: (year: number) => void }) {
  const free = !useWorking();
  return <StepBar label={String(year)} back={free} next={free} onStep={(by) => onChange(year + by)} />;
}

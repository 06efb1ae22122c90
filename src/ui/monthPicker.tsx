import { useTranslation } from 'react-i18next';
import { monthLabel, shiftMonth } from './days';
import { StepBar } from './stepBar';
import { useWorking } from './working';

type Props = {
  period: string;
  onChange: (period: string) => void;
  /** Also while an action of the page runs, whose answer then shows under its own month only. */
  anytime?: boolean;
};

/** The month that a page is about, as YYYY-MM. It stays while an action of the page runs. */
export function MonthStepper({ period, onChange, anytime }: Props) {
  const { t, i18n } = useTranslation();
  const working = useWorking();
  const free = anytime || !working;
  const label = monthLabel(`${period}-01`, i18n.language);
  return (
    <StepBar
      label={label}
      names={[t('mobile.oc.prev_month'), t('mobile.oc.next_month')]}
      back={free}
      next={free}
      onStep={(by) => onChange(shiftMonth(period, by))}
    />
  );
}

export function YearStepper({ year, onChange }: { year: number; onChange: (year: number) => void }) {
  const free = !useWorking();
  return <StepBar label={String(year)} back={free} next={free} onStep={(by) => onChange(year + by)} />;
}

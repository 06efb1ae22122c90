import type { ReactNode } from 'react';
import { MonthStepper, YearStepper } from '@/ui/monthPicker';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { ReportExports } from '@/ui/reportExports';
import { StepBar } from '@/ui/stepBar';
import { useToday } from '@/ui/useDay';
import { setParams, useParams } from '@/ui/useParams';
import { isMonth, isQuarter, lastMonth, lastQuarter, periodLabel, shiftQuarter } from './periods';

// ---------------------------------------------------------------- which period

/** It stands in the route, so a link to another one changes it. One that nobody chose is reckoned from today. */
function usePeriodOf(name: string, fits: (period: string) => boolean, usual: (today: string) => string) {
  const asked = useParams()[name];
  const today = useToday();
  return [asked && fits(asked) ? asked : usual(today), (period: string) => setParams({ [name]: period })] as const;
}
/** The month that a screen is about, and the way to another one. */
export const useMonth = (usual: (today: string) => string = lastMonth) => usePeriodOf('period', isMonth, usual);
export const thisMonth = (today: string) => today.slice(0, 7);
export const useQuarter = () => usePeriodOf('period', isQuarter, lastQuarter);
const isYear = (year: string) => /^[1-9]\d{3}$/.test(year);
export function useYear() {
  const [year, setYear] = usePeriodOf('year', isYear, (today) => today.slice(0, 4));
  return [Number(year), (next: number) => setYear(String(next))] as const;
}

/** A year or one of its quarters. Of any other period its year. */
export function useYearOrQuarter() {
  const [asked, set] = usePeriodOf(
    'period',
    (period) => isYear(period.slice(0, 4)),
    (today) => today.slice(0, 4),
  );
  return [isQuarter(asked) ? asked : asked.slice(0, 4), set] as const;
}

type StepperProps = { period: string; onChange: (period: string) => void };
export const QuarterStepper = ({ period, onChange }: StepperProps) => (
  <StepBar label={periodLabel(period)} onStep={(by) => onChange(shiftQuarter(period, by))} />
);
/** For a period as often as `frequency` says. */
export function PeriodStepper({ frequency, period, onChange }: StepperProps & { frequency: string }) {
  if (frequency === 'annual') return <YearStepper year={Number(period)} onChange={(year) => onChange(String(year))} />;
  const Stepper = frequency === 'quarterly' ? QuarterStepper : MonthStepper;
  return <Stepper period={period} onChange={onChange} />;
}

// ---------------------------------------------------------------- its page

type Props<T> = {
  /** What `useFresh` gives, with the period in its `question`. */
  report: { data: T | null; error: string | null; refreshing: boolean; reload: (pull?: boolean) => unknown };
  above?: ReactNode;
  stepper: ReactNode;
  /** Shares the report as a workbook and on paper. `name`: of the file, without its ending. */
  files?: { path: string; name: string };
  /** Stands there before the answer does. */
  head?: ReactNode;
  foot?: ReactNode;
  children: (data: T) => ReactNode;
};

/** A report about a period. A long list has a `ListFrame` of its own, with `PeriodHead` above it. */
export function PeriodPage<T>({ report, foot, children, ...head }: Props<T>) {
  const { data, error, refreshing, reload } = report;
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={data && error}>
      <PeriodHead {...head} />
      {data === null ? <PageState inline error={error} onRetry={async () => reload()} /> : children(data)}
      {foot}
    </PageScroll>
  );
}
export const PeriodHead = ({
  above,
  stepper,
  files,
  head,
}: Pick<Props<unknown>, 'above' | 'stepper' | 'files' | 'head'>) => (
  <>
    {above}
    {stepper}
    {files && <ReportExports {...files} />}
    {head}
  </>
);

import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { LongPage } from '@/ui/longPage';

type Props = {
  /** What `useReport` tells. */
  report: { error: string | null; refreshing: boolean; reload: (pull: boolean) => unknown; busy?: boolean };
  /** What the report is asked for. */
  filters?: ReactNode;
  /** Nothing until the first answer. */
  children: ReactNode;
};

/** The page of a report: its filters, its figures, and its cards (`Rows`) with as many rows as there are. */
export function ReportPage({ report, filters, children }: Props) {
  const { t } = useTranslation();
  return (
    <LongPage
      head={filters}
      error={report.error}
      waits={report.busy !== false || report.error !== null}
      none={t('mobile.rep3.no_data')}
      refreshing={report.refreshing}
      onRefresh={() => report.reload(true)}
    >
      {children}
    </LongPage>
  );
}

import type { ReactNode } from 'react';
import { PageScroll } from './pageScroll';
import { PageState } from './pageState';

type Props<T> = {
  /** What `useRecord` or `useFresh` tells of the record. */
  record: {
    data: T | null;
    error: string | null;
    /** Why the last action has failed. */
    refusal?: string | null;
    refreshing: boolean;
    reload: (pull?: boolean) => unknown;
  };
  foot?: (data: T) => ReactNode;
  gap?: number;
  children: (data: T) => ReactNode;
};

/** The page of one record: a spinner or the error until it is there; what fails later is told above it, always in view. */
export function RecordPage<T>({ record, foot, gap, children }: Props<T>) {
  const { data, error, refusal, refreshing, reload } = record;
  if (data === null) return <PageState error={error} onRetry={async () => reload()} />;
  return (
    <PageScroll
      error={refusal ?? error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      foot={foot?.(data)}
      gap={gap}
    >
      {children(data)}
    </PageScroll>
  );
}

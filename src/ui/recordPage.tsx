import type { ReactNode } from 'react';
import { PageScroll } from './pageScroll';
import { PageState } from './pageState';
import { Panel } from './panel';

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
  /** Photos of the record that are still to be sent: they show also when it doesn't load. */
  waiting?: ReactNode;
  gap?: number;
  children: (data: T) => ReactNode;
};

/** The page of one record: a spinner or the error until it is there; what fails later is told above it, always in view. */
export function RecordPage<T>({ record, foot, waiting, gap, children }: Props<T>) {
  const { data, error, refusal, refreshing, reload } = record;
  if (data === null && error && waiting) {
    return (
      <PageScroll>
        <PageState inline error={error} onRetry={async () => reload()} />
        <Panel>{waiting}</Panel>
      </PageScroll>
    );
  }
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

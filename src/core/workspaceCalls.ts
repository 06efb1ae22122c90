import type { OutboxJob } from './outbox';

/** What the core calls in a workspace. The workspaces put their own functions in when the app starts. */
export const workspaceCalls = {
  isTracking: async (): Promise<boolean> => false,
  stopTracking: async (): Promise<void> => {},
  /** Queued writes in words. */
  namesOf: (jobs: readonly OutboxJob[]): string[] => jobs.map(({ kind }) => kind),
};

import type { OutboxJob } from './outbox';

/** What the core calls in a workspace. The workspaces put their own functions in when the app starts. */
export const workspaceCalls = {
  isTracking: async (): Promise<boolean> => false,
  stopTracking: async (): Promise<void> => {},
  /** Queues what a terminal of the shop floor was just sending when the app ended. */
  takeUp: async (): Promise<void> => {},
  /** Queued writes in words. */
  namesOf: (jobs: readonly OutboxJob[]): string[] => jobs.map(({ kind }) => kind),
};

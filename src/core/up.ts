/** What the core calls in a workspace. The root layout puts the workspaces' own functions in. */
export const up = {
  isTracking: async (): Promise<boolean> => false,
  stopTracking: async (): Promise<void> => {},
};

/** What the core calls in a workspace. The workspaces put their own functions in when the app starts. */
export const workspaceCalls = {
  isTracking: async (): Promise<boolean> => false,
  stopTracking: async (): Promise<void> => {},
};

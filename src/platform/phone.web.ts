export type PushTap = { id: string; action: string; data: Record<string, unknown> };

/** What the browser's phone has done, and what can be done to it: `phone` in the console and in tests. */
export const phone = {
  badge: 0,
  /** Addresses that were handed to other apps. */
  links: [] as string[],
  /** What the database has not answered yet. At zero all that the app has heard is written down. */
  statements: 0,
  /** The system ends the app while the camera is open, as it does on phones that are short of memory. */
  endsInCamera: false,
  onReceived: new Set<() => void>(),
  onTap: new Set<(tap: PushTap) => void>(),
  launchTap: null as PushTap | null,
  /** A notification arrives. */
  deliver() {
    for (const listener of phone.onReceived) listener();
  },
  /** The user taps a notification. */
  tap(data: Record<string, unknown>, id: string = crypto.randomUUID()) {
    phone.launchTap = { id, action: 'default', data };
    for (const listener of phone.onTap) listener(phone.launchTap);
  },
};

declare global {
  interface Window {
    phone: typeof phone;
  }
}
window.phone = phone;

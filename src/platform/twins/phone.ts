/**
 * The phone that the tests run on: what it stores, and what it does next. It outlives a restart of the app
 * (`jest.resetModules()`), as a real one does; `newPhone()` starts afresh.
 */
const fresh = () => ({
  /** Counts the starts of the app. What an ended app was waiting for never comes. */
  life: 0,
  whileAlive: async <T>(life: number, work: () => T): Promise<T> => {
    await null; // the end may come between asking and doing
    return life === phone.life ? work() : new Promise<never>(() => {});
  },
  store: {} as Record<string, string>,
  storeFails: false,
  databases: {} as Record<string, unknown>,
  online: true as boolean | null,
  networkListeners: new Set<(connected: boolean | null) => void>(),
  languages: ['az'],
  alerts: [] as { title: string; message?: string; buttons?: { text: string; onPress?: () => void }[] }[],
  links: [] as string[],
  opensLinks: true,
  shared: [] as { uri?: string; text?: string; mimeType?: string }[],
  files: {} as Record<string, string | Uint8Array>,
  canShare: true,
  picked: null as { uri: string; name: string; mimeType: string; size?: number } | null,
  pickFails: false,
  cameraAllowed: true,
  cameraFails: false,
  picture: null as { uri: string; width: number; height: number } | null,
  pending: null as { uri: string; width: number; height: number } | null,
  encoded: [] as { width?: number; height?: number; quality: number }[],
  positionAllowed: true,
  backgroundAllowed: true,
  fix: null as Fix | null,
  lastFix: null as Fix | null,
  mapShows: [] as { latitude: number; longitude: number }[],
  places: [] as { street?: string; streetNumber?: string; city?: string }[],
  tasks: {} as Record<string, (fixes: Fix[]) => Promise<void>>,
  tracking: new Set<string>(),
  notifications: { granted: true, canAsk: true },
  pushToken: 'phone-token' as string | null,
  tokenListeners: new Set<(token: string) => void>(),
  receivedListeners: new Set<() => void>(),
  tapListeners: new Set<(tap: Tap) => void>(),
  launchTap: null as Tap | null,
  badge: 0,
  beeps: 0,
  crashLog: '',
});

type Fix = {
  latitude: number;
  longitude: number;
  accuracy: number | null;
  speed: number | null;
  heading: number | null;
  at: number;
};
type Tap = { id: string; action: string; data: Record<string, unknown> };
type Phone = ReturnType<typeof fresh>;

const shared = globalThis as typeof globalThis & { testPhone?: Phone };
shared.testPhone ??= fresh();
export const phone: Phone = shared.testPhone;

export const newPhone = () => Object.assign(phone, fresh(), { life: phone.life });

/** The system ends the app. The files stay; load the modules anew for the next start. */
export function endApp() {
  phone.life++;
  for (const set of [phone.networkListeners, phone.tokenListeners, phone.receivedListeners, phone.tapListeners])
    set.clear();
}

export function setOnline(connected: boolean | null) {
  phone.online = connected;
  for (const listener of phone.networkListeners) listener(connected);
}

/** Presses a button of the newest alert. */
export function pressAlert(text: string) {
  const button = phone.alerts.at(-1)?.buttons?.find((b) => b.text === text);
  if (!button) throw new Error(`no button "${text}" on the alert`);
  button.onPress?.();
}

// A browser gets no notifications. Tests deliver and tap them through `window.phone`.
export type PushTap = { id: string; action: string; data: Record<string, unknown> };
export type Permission = { granted: boolean; canAsk: boolean };

const received = new Set<() => void>();
const taps = new Set<(tap: PushTap) => void>();
const listen =
  <T>(set: Set<T>) =>
  (listener: T) => {
    set.add(listener);
    return () => void set.delete(listener);
  };

const phone = {
  badge: 0,
  deliver: () => {
    for (const listener of received) listener();
  },
  tap: (data: Record<string, unknown>, id = crypto.randomUUID()) => {
    for (const listener of taps) listener({ id, action: 'default', data });
  },
};
if (typeof window !== 'undefined') Object.assign(window, { phone });

export const isDevice = () => false;
export const getPermission = async (): Promise<Permission> => ({ granted: true, canAsk: false });
export const askPermission = getPermission;
export const createChannel = async (_id: string, _name: string) => {};
export async function getDeviceToken(): Promise<string> {
  throw new Error('a browser has no push token');
}
export const onToken = (_listener: (token: string) => void) => () => {};
export const onReceived = listen(received);
export const onTap = listen(taps);
export const launchTap = async (): Promise<PushTap | null> => null;
export const forgetLaunchTap = async () => {};
export const setBadge = async (count: number) => void (phone.badge = count);
export const showWhileOpen = () => {};

import { phone } from './phone';

export type PushTap = { id: string; action: string; data: Record<string, unknown> };

const listen =
  <T>(set: () => Set<T>) =>
  (listener: T) => {
    set().add(listener);
    return () => void set().delete(listener);
  };

export const isDevice = () => phone.pushToken !== null;
export const getPermission = async () => phone.notifications;
export async function askPermission() {
  phone.notifications = { granted: phone.notifications.canAsk, canAsk: false };
  return phone.notifications;
}
export const createChannel = async (_id: string, _name: string) => {};
export async function getDeviceToken() {
  if (phone.pushToken === null) throw new Error('no push here');
  return phone.pushToken;
}
export const onToken = listen<(token: string) => void>(() => phone.tokenListeners);
export const onReceived = listen<() => void>(() => phone.receivedListeners);
export const onTap = listen<(tap: PushTap) => void>(() => phone.tapListeners);
export const launchTap = async () => phone.launchTap;
export const forgetLaunchTap = async () => void (phone.launchTap = null);
export const setBadge = async (count: number) => void (phone.badge = count);
export const showWhileOpen = () => {};

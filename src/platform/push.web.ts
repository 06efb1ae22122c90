import { type PushTap, phone } from './phone.web';

export type { PushTap };
export type Permission = { granted: boolean; canAsk: boolean };

const listen =
  <T>(listeners: Set<T>) =>
  (listener: T) => {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  };

export const isDevice = () => false;
export const getPermission = async (): Promise<Permission> => ({ granted: true, canAsk: false });
export const askPermission = getPermission;
export const createChannel = async (_id: string, _name: string) => {};
export async function getDeviceToken(): Promise<string> {
  throw new Error('a browser has no push token');
}
export const onToken = (_listener: (token: string) => void) => () => {};
export const onReceived = listen(phone.onReceived);
export const onTap = listen(phone.onTap);
export const launchTap = async () => phone.launchTap;
export const forgetLaunchTap = async () => void (phone.launchTap = null);
export const setBadge = async (count: number) => void (phone.badge = count);
export const showWhileOpen = () => {};

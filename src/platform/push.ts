import * as Device from 'expo-device';
import * as Notifications from 'expo-notifications';

export type PushTap = { id: string; action: string; data: Record<string, unknown> };
export type Permission = { granted: boolean; canAsk: boolean };

export const isDevice = () => Device.isDevice;

const permission = (p: Notifications.NotificationPermissionsStatus): Permission => ({
  granted: p.granted,
  canAsk: p.canAskAgain,
});
export const getPermission = async () => permission(await Notifications.getPermissionsAsync());
export const askPermission = async () => permission(await Notifications.requestPermissionsAsync());

export async function createChannel(id: string, name: string) {
  await Notifications.setNotificationChannelAsync(id, { name, importance: Notifications.AndroidImportance.HIGH });
}

const text = (token: Notifications.DevicePushToken) =>
  typeof token.data === 'string' ? token.data : JSON.stringify(token.data);
export const getDeviceToken = async () => text(await Notifications.getDevicePushTokenAsync());

export function onToken(listener: (token: string) => void) {
  const subscription = Notifications.addPushTokenListener((token) => listener(text(token)));
  return () => subscription.remove();
}

export function onReceived(listener: () => void) {
  const subscription = Notifications.addNotificationReceivedListener(listener);
  return () => subscription.remove();
}

const tapOf = ({ notification, actionIdentifier }: Notifications.NotificationResponse): PushTap => ({
  id: notification.request.identifier,
  action: actionIdentifier,
  data: notification.request.content.data ?? {},
});

export function onTap(listener: (tap: PushTap) => void) {
  const subscription = Notifications.addNotificationResponseReceivedListener((r) => listener(tapOf(r)));
  return () => subscription.remove();
}

/** The tap that opened the app, until it is forgotten. */
export async function launchTap(): Promise<PushTap | null> {
  const response = await Notifications.getLastNotificationResponseAsync();
  return response ? tapOf(response) : null;
}
export const forgetLaunchTap = () => Notifications.clearLastNotificationResponseAsync();

export async function setBadge(count: number) {
  await Notifications.setBadgeCountAsync(count);
}

/** Notifications that arrive while the app is open: banner, list and sound, never the badge. */
export function showWhileOpen() {
  Notifications.setNotificationHandler({
    handleNotification: async () => ({
      shouldShowBanner: true,
      shouldShowList: true,
      shouldPlaySound: true,
      shouldSetBadge: false,
    }),
  });
}

import { Alert } from 'react-native';

export type AlertButton = { text: string; style?: 'default' | 'cancel' | 'destructive'; onPress?: () => void };

export function alert(title: string, message?: string, buttons?: AlertButton[], options?: { cancelable?: boolean }) {
  Alert.alert(title, message, buttons, { cancelable: false, ...options });
}

/** The phone draws its alerts itself; the browser needs this one in the root layout. */
export const AlertHost = () => null;

import { phone } from './phone';

export type AlertButton = { text: string; style?: 'default' | 'cancel' | 'destructive'; onPress?: () => void };

export const alert = (title: string, message?: string, buttons?: AlertButton[]) =>
  void phone.alerts.push({ title, message, buttons });
export const AlertHost = () => null;

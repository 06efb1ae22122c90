import { Alert, AppState } from 'react-native';

export type AlertButton = { text: string; style?: 'default' | 'cancel' | 'destructive'; onPress?: () => void };
type Question = { title: string; message?: string; buttons: AlertButton[]; cancelable: boolean };

// Android drops an open alert when the next one comes, and never shows one that is asked for while the app is hidden.
const waiting: Question[] = [];
// It also cuts a title after two lines, and nobody should answer half a question.
const LONGEST_TITLE = 36;
let showing = 0; // counts the times that an alert was shown

export function alert(title: string, message?: string, buttons?: AlertButton[], options?: { cancelable?: boolean }) {
  const shown = buttons?.length ? buttons : [{ text: 'OK' }];
  if (waiting.push({ title, message, buttons: shown, cancelable: options?.cancelable ?? false }) === 1) showFirst();
}

function showFirst() {
  if (!waiting.length) return;
  const [{ title, message, buttons, cancelable }] = waiting;
  const long = !message && title.length > LONGEST_TITLE;
  const turn = ++showing;
  const close = (onPress?: () => void) => {
    if (turn !== showing) return; // it has been shown again since
    waiting.shift();
    showFirst();
    onPress?.();
  };
  Alert.alert(
    long ? '' : title,
    long ? title : message,
    buttons.map(({ onPress, ...button }) => ({ ...button, onPress: () => close(onPress) })),
    { cancelable, onDismiss: cancelable ? () => close() : undefined },
  );
}

AppState.addEventListener('change', (state) => {
  if (state === 'active') showFirst();
});

/** The phone draws its alerts itself; the browser needs this one in the root layout. */
export const AlertHost = () => null;

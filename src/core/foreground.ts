import { AppState } from 'react-native';

/** Calls back each time the user returns to the app. */
export function onForeground(listener: () => void) {
  const subscription = AppState.addEventListener('change', (state) => state === 'active' && listener());
  return () => subscription.remove();
}

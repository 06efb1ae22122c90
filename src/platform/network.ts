import { addNetworkStateListener, getNetworkStateAsync } from 'expo-network';

/** Reports every change of the connection; null when the phone does not know. */
export function onNetwork(listener: (connected: boolean | null) => void) {
  const subscription = addNetworkStateListener((state) => listener(state.isConnected ?? null));
  return () => subscription.remove();
}

export const isConnected = async () => (await getNetworkStateAsync()).isConnected ?? null;

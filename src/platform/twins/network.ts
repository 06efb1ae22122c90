import { phone } from './phone';

export function onNetwork(listener: (connected: boolean | null) => void) {
  phone.networkListeners.add(listener);
  return () => void phone.networkListeners.delete(listener);
}
export const isConnected = async () => phone.online;

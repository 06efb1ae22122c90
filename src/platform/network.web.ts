export function onNetwork(listener: (connected: boolean | null) => void) {
  const report = () => listener(navigator.onLine);
  window.addEventListener('online', report);
  window.addEventListener('offline', report);
  return () => {
    window.removeEventListener('online', report);
    window.removeEventListener('offline', report);
  };
}

export const isConnected = async (): Promise<boolean | null> => navigator.onLine;

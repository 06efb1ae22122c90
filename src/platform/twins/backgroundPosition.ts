import { phone } from './phone';
import type { Fix } from './position';

export const defineTask = (name: string, onFixes: (fixes: Fix[]) => Promise<void>) =>
  void (phone.tasks[name] = onFixes);
export const backgroundGranted = async () => phone.backgroundAllowed;
export const askBackground = async () => phone.backgroundAllowed;
export const start = async (name: string, _options: object) => void phone.tracking.add(name);
export const stop = async (name: string) => void phone.tracking.delete(name);
export const isRunning = async (name: string) => phone.tracking.has(name);

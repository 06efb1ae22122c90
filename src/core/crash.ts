import { onUncaught } from '@/platform/uncaught';

type CrashListener = (error: Error) => void;

let listener: CrashListener | null = null;
let installed = false;

/** Sends every uncaught script error to the crash listener instead of ending the app. */
export function installCrashGuard() {
  if (installed) return;
  installed = onUncaught((thrown) => {
    const error = thrown instanceof Error ? thrown : new Error(String(thrown));
    try {
      listener?.(error);
    } catch {
      // a failing overlay must not raise the next uncaught error
    }
  });
}

export function setCrashListener(next: CrashListener | null) {
  listener = next;
}

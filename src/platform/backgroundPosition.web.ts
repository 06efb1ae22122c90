import { currentFix, type Fix } from './position';

// A page that is closed does nothing, so positions come while it is open.
const tasks = new Map<string, (fixes: Fix[]) => Promise<void>>();
const timers = new Map<string, ReturnType<typeof setInterval>>();

export const defineTask = (name: string, onFixes: (fixes: Fix[]) => Promise<void>) => void tasks.set(name, onFixes);
export const backgroundGranted = async () => false;
export const askBackground = async () => false;

type Options = { interval: number; title: string; body: string; color?: string };

export async function start(name: string, { interval }: Options) {
  await stop(name);
  const report = () =>
    currentFix('high').then(
      (fix) => tasks.get(name)?.([fix]),
      () => {}, // no position now; the next turn asks again
    );
  timers.set(name, setInterval(report, interval));
  report();
}

export async function stop(name: string) {
  clearInterval(timers.get(name));
  timers.delete(name);
}

export const isRunning = async (name: string) => timers.has(name);

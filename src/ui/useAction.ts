import { useRef, useState } from 'react';
import { pressedIn } from '@/core/sendOnce';
import { anyError } from './errors';
import { useWork } from './working';

/** The actions of a screen, one at a time; `busy` names the one that runs. Meanwhile the screen's other buttons are off. */
export function useAction(errorText: (e: unknown, name: string) => string = anyError) {
  const running = useRef(false); // also stands for the form
  const begin = useWork();
  const [busy, setBusy] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  const run = async (name: string, work: () => Promise<unknown>) => {
    if (running.current) return false;
    running.current = true;
    const end = begin();
    setBusy(name);
    setError(null);
    try {
      await pressedIn(running, work, false);
      return true;
    } catch (e) {
      setError(errorText(e, name));
      return false;
    } finally {
      running.current = false;
      end();
      setBusy(null);
    }
  };
  return { busy, error, setError, run };
}

import { useIsFocused } from 'expo-router';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';

/**
 * Scans taken one after another, in their order: whoever scans does not wait for the server.
 *
 *   const scans = useScanQueue(async (code) => add(await productByCode(code)), dialog !== null);
 *   <ScanField onScan={scans.take} … />
 *
 * The next one waits while `held`, such as while the last one has opened a question, and while another screen lies on top.
 * `work` handles its own failures. What must not go without a scan that is still waiting looks at `waiting`.
 */
export function useScanQueue(work: (code: string) => Promise<unknown>, held = false) {
  const [codes, setCodes] = useState<readonly string[]>([]);
  const running = useRef(false);
  const now = useRef(work);
  useLayoutEffect(() => {
    now.current = work;
  });
  const on = useIsFocused() && !held;
  useEffect(() => {
    if (!on || running.current || codes.length === 0) return;
    running.current = true;
    now.current(codes[0]).finally(() => {
      running.current = false;
      setCodes((all) => all.slice(1)); // drawn together with what the work has changed, such as an open question
    });
  }, [on, codes]);
  return { waiting: codes, take: (...more: string[]) => setCodes((all) => [...all, ...more]) };
}

/**
 * For a button that must not miss a scan: `run` does its work once none is waiting; until then `waits` is true. `stop` is
 * for a scan that has come to nothing: what waited for it is not done, and `tell` may say why.
 */
export function useAfterScans(waiting: number) {
  const work = useRef<(() => unknown) | null>(null);
  const [waits, setWaits] = useState(false);
  useEffect(() => {
    if (!waits || waiting > 0) return;
    setWaits(false);
    work.current?.();
    work.current = null;
  }, [waits, waiting]);
  return {
    waits,
    run: (next: () => unknown) => {
      work.current = next;
      setWaits(true);
    },
    stop: (tell?: () => void) => {
      if (!work.current) return;
      work.current = null;
      setWaits(false);
      tell?.();
    },
  };
}

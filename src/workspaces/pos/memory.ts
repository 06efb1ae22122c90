import { create } from 'zustand';
import { currentScope } from '@/core/scope';
import { onOtherCompany, readStored, writeStored } from '@/core/stored';
import { timeLimit } from '@/core/timeLimit';

const LONGEST = 15_000; // the screens that open meanwhile wait for the same answer

/** Something of the server that the till also needs offline: kept in memory and in the local database. */
export function remembered<T>(key: string, ask: (signal: AbortSignal) => Promise<T>) {
  const useCopy = create<{ data: T | null }>()(() => ({ data: null }));
  let running: Promise<T | null> | null = null;
  onOtherCompany(() => {
    running = null;
    useCopy.setState({ data: null });
  });

  async function renew(): Promise<T | null> {
    const scope = currentScope();
    const none = () => useCopy.getState().data === null;
    const put = (data: T | null) => {
      if (currentScope() === scope) useCopy.setState({ data });
    };
    const stored =
      none() &&
      readStored<T>(key).then(
        (data) => none() && put(data),
        () => {}, // the phone's own copy is only a help
      );
    try {
      const data = await timeLimit(LONGEST, ask);
      put(data);
      if (currentScope() === scope) await writeStored(key, data).catch(() => {});
    } catch {
      await stored;
    }
    return useCopy.getState().data;
  }
  /** Asks the server; until it answers, the last copy counts. Screens that open together share one request. */
  const load = () => {
    const mine = running ?? renew();
    running = mine;
    return mine.finally(() => {
      if (running === mine) running = null;
    });
  };
  return { load, useCopy };
}

import { useState } from 'react';
import { Notice } from '@/ui/notice';
import { useAction } from '@/ui/useAction';
import { expPayError } from './text';

/** What an action has come to; `part`: some of it failed. */
export type Outcome = { text: string; part?: boolean };

/** The actions of a card or a page, one at a time, with the notice of how the last one went. */
export function usePayAction(reload: () => unknown) {
  const { busy, error, run } = useAction(expPayError);
  const [last, setLast] = useState<Outcome | null>(null);
  const act = (name: string, work: () => Promise<Outcome | null>) => {
    setLast(null);
    return run(name, async () => {
      try {
        setLast(await work());
      } catch (e) {
        reload(); // somebody else may have been quicker
        throw e;
      }
    });
  };
  const notice = error ? (
    <Notice tone="red" text={error} />
  ) : (
    last && <Notice tone={last.part ? 'red' : 'green'} text={last.text} />
  );
  return { busy, act, notice };
}

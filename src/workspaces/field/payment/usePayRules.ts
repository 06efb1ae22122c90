import { useEffect, useRef, useState } from 'react';
import { keptAnswer } from '@/core/api';
import { within } from '@/core/timeLimit';
import { type FieldPaySettings, fetchPaySettings, NO_RULES } from '../payments';

const LONGEST = 10_000;

/** The company's rules for payments: those that the phone knows, then the server's. Without an answer the former go on. */
export function usePayRules(asks = true) {
  const [rules, setRules] = useState(NO_RULES);
  const answer = useRef<Promise<unknown>>(Promise.resolve());
  useEffect(() => {
    if (!asks) return;
    let fresh = false;
    const put = (answered: FieldPaySettings) => {
      fresh = true;
      setRules(answered);
    };
    keptAnswer<FieldPaySettings>('/field-payments/settings').then((kept) => kept && !fresh && setRules(kept));
    answer.current = fetchPaySettings().then(put, () => {});
  }, [asks]);
  /** Waits for the server's rules, or until it is clear that they don't come. */
  const settled = () => within(LONGEST, answer.current);
  return { rules, settled };
}

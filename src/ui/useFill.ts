import { useState } from 'react';

/**
 * The form of a loaded record: what was typed, and for the rest what the newest answer has. With `again` each answer drops
 * what was typed; "untouched": a form with something typed stays whole as it is.
 */
export function useFill<S, F extends object>(
  source: S | null,
  toForm: (source: S) => F,
  start: F,
  again: boolean | 'untouched' = false,
) {
  const [kept, keep] = useState({ from: null as S | null, filled: start, typed: {} as Partial<F> });
  let now = kept;
  const touched = Object.keys(kept.typed).length > 0;
  if (source !== null && source !== kept.from && !(again === 'untouched' && touched)) {
    now = { from: source, filled: toForm(source), typed: again ? {} : kept.typed };
    keep(now);
  }
  return {
    form: { ...now.filled, ...now.typed },
    touched: Object.keys(now.typed).length > 0,
    /** A change that builds on what is there is given as a function, which lets a long form's rows stay as they are. */
    set: (change: Partial<F> | ((form: F) => Partial<F>)) =>
      keep((k) => {
        const next = typeof change === 'function' ? change({ ...k.filled, ...k.typed }) : change;
        return { ...k, typed: { ...k.typed, ...next } };
      }),
    reset: () => keep((k) => ({ ...k, typed: {} })),
  };
}

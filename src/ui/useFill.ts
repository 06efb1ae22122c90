import { useState } from 'react';

/**
 * The form of a loaded record: filled by the first answer, by later ones only with `again`; "untouched": only while nothing
 * is typed that has not been saved.
 */
export function useFill<S, F extends object>(
  source: S | null,
  toForm: (source: S) => F,
  start: F,
  again: boolean | 'untouched' = false,
) {
  const [kept, keep] = useState({ from: null as S | null, form: start, touched: false });
  let now = kept;
  const anew = again === 'untouched' ? !kept.touched : again;
  if (source !== null && source !== kept.from && (anew || kept.from === null)) {
    now = { from: source, form: toForm(source), touched: false };
    keep(now);
  }
  return {
    form: now.form,
    touched: now.touched,
    /** A change that builds on what is there is given as a function, which lets a long form's rows stay as they are. */
    set: (change: Partial<F> | ((form: F) => Partial<F>)) =>
      keep((k) => {
        const next = typeof change === 'function' ? change(k.form) : change;
        return { ...k, form: { ...k.form, ...next }, touched: true };
      }),
    reset: () => keep((k) => ({ ...k, form: k.from === null ? start : toForm(k.from), touched: false })),
  };
}

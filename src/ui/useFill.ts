import { useState } from 'react';

/** The form of a loaded record: filled by the first answer, by later ones only with `again`. */
export function useFill<S, F extends object>(source: S | null, toForm: (source: S) => F, start: F, again = false) {
  const [kept, keep] = useState({ from: null as S | null, form: start, touched: false });
  let now = kept;
  if (source !== null && source !== kept.from && (again || kept.from === null)) {
    now = { from: source, form: toForm(source), touched: false };
    keep(now);
  }
  return {
    form: now.form,
    touched: now.touched,
    set: (change: Partial<F>) => keep((k) => ({ ...k, form: { ...k.form, ...change }, touched: true })),
    reset: () => keep((k) => ({ ...k, form: k.from === null ? start : toForm(k.from), touched: false })),
  };
}

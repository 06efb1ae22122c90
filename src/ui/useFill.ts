import { useState } from 'react';
import { mergeRows } from '@/core/mergeRows';

/** Fields with rows that have ids or keys, each with how a row is sent: of those only what was changed counts as typed. */
export type RowFields<F> = {
  [K in keyof F]?: F[K] extends readonly (infer R extends { id?: string | null } | { key?: string })[]
    ? (row: R) => object
    : never;
};

/** What was typed, over a newer answer. */
function overNewer<F extends object>(typed: Partial<F>, before: F, newest: F, rows: RowFields<F>): Partial<F> {
  const names = (Object.keys(rows) as (keyof F)[]).filter((name) => name in typed);
  const merged = names.map((name) => {
    const of = (form: Partial<F>) => form[name] as never;
    return [name, mergeRows(of(before), of(typed), of(newest), rows[name] as never)];
  });
  return names.length > 0 ? { ...typed, ...Object.fromEntries(merged) } : typed;
}

function without<F>(typed: Partial<F>, name: keyof F): Partial<F> {
  const { [name]: _, ...others } = typed;
  return others as Partial<F>;
}

/**
 * The form of a loaded record: what was typed, and for the rest what the newest answer has. With `again` each answer drops
 * what was typed; "untouched": a form with something typed stays whole as it is.
 */
export function useFill<S, F extends object>(
  source: S | null,
  toForm: (source: S) => F,
  start: F,
  again: boolean | 'untouched' = false,
  rows: RowFields<F> = {},
) {
  const [kept, keep] = useState({ from: null as S | null, filled: start, typed: {} as Partial<F> });
  let now = kept;
  const touched = Object.keys(kept.typed).length > 0;
  if (source !== null && source !== kept.from && !(again === 'untouched' && touched)) {
    const filled = toForm(source);
    now = { from: source, filled, typed: again ? {} : overNewer(kept.typed, kept.filled, filled, rows) };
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
    /** The field shows again what the newest answer has. */
    untype: (name: keyof F) => keep((k) => ({ ...k, typed: without(k.typed, name) })),
  };
}

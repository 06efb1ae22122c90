import { useState } from 'react';
import { mergeRows } from '@/core/mergeRows';
import { sameFields } from '@/core/sameFields';
import { dotted } from './numbers';

type RowOf<Field> = Field extends readonly (infer R extends object)[] ? R : never;
/** The fields of a form whose rows have ids or keys. */
type WithRows<F> = {
  [K in keyof F]-?: Extract<keyof RowOf<F[K]>, 'id' | 'key'> extends never ? never : K;
}[keyof F];
/** These fields, each with how a row is sent: of them only what was changed counts as typed. */
export type RowFields<F> = { [K in WithRows<F>]: (row: RowOf<F[K]>) => object };
/** What a form with such fields must name. */
export type NamesRows<F> = [WithRows<F>] extends [never] ? { rows?: undefined } : { rows: RowFields<F> };
/** The last argument of a form, which only a form without such fields can leave out. */
export type LastOptions<F, O> = [WithRows<F>] extends [never] ? [options?: O] : [options: O & NamesRows<F>];

type Merging<F> = {
  rows?: Partial<RowFields<F>>;
  /** What a newer answer has changed itself shows in place of what was typed there, until `showMine` puts that back. */
  yields?: boolean;
};

const plain = (value: unknown) => (typeof value === 'string' ? dotted(value) : value);
const differs = (one: unknown, other: unknown) => !sameFields({ one: plain(one) }, { one: plain(other) });

type Kept<S, F> = { from: S | null; filled: F; typed: Partial<F>; mine: Partial<F> };

/** What was typed, over a newer answer, and what of it has yielded to that. */
function overNewer<F extends object>(kept: Kept<unknown, F>, newest: F, { rows, yields = false }: Merging<F>) {
  const before = kept.filled;
  const typed = { ...kept.typed };
  const mine: Partial<F> = {};
  const merged = (name: keyof F, own: Partial<F>, theirs = false) => {
    const asSent = rows?.[name as never];
    if (!asSent) return own[name];
    return mergeRows(before[name] as never, own[name] as never, newest[name] as never, asSent, theirs) as F[keyof F];
  };
  const putAside = (name: keyof F, own: Partial<F>) => {
    const value = merged(name, own);
    if (differs(value, name in typed ? typed[name] : newest[name])) mine[name] = value;
  };
  for (const name of Object.keys(typed) as (keyof F)[]) {
    const yielded = yields && kept.from !== null && differs(before[name], newest[name]);
    if (yielded && !rows?.[name as never]) delete typed[name];
    else typed[name] = merged(name, kept.typed, yielded);
    if (yielded) putAside(name, kept.typed);
  }
  for (const name of Object.keys(kept.mine) as (keyof F)[]) if (!(name in mine)) putAside(name, kept.mine);
  return { typed, mine };
}

const without = <F extends object>(typed: Partial<F>, ...names: (keyof F)[]) =>
  Object.fromEntries(Object.entries(typed).filter(([name]) => !names.includes(name as keyof F))) as Partial<F>;

/**
 * The form of a loaded record: what was typed, and for the rest what the newest answer has. With `again` each answer drops
 * what was typed; "untouched": a form with something typed stays whole as it is.
 */
export function useFill<S, F extends object>(
  source: S | null,
  toForm: (source: S) => F,
  start: F,
  again: boolean | 'untouched' = false,
  merging: Merging<F> = {},
) {
  const [kept, keep] = useState<Kept<S, F>>({ from: null, filled: start, typed: {}, mine: {} });
  let now = kept;
  const touched = Object.keys(kept.typed).length > 0;
  if (source !== null && source !== kept.from && !(again === 'untouched' && touched)) {
    const filled = toForm(source);
    now = { from: source, filled, ...(again ? { typed: {}, mine: {} } : overNewer(kept, filled, merging)) };
    keep(now);
  }
  return {
    form: { ...now.filled, ...now.typed },
    touched: Object.keys(now.typed).length > 0,
    /** A change that builds on what is there is given as a function, which lets a long form's rows stay as they are. */
    set: (change: Partial<F> | ((form: F) => Partial<F>)) =>
      keep((k) => {
        const next = typeof change === 'function' ? change({ ...k.filled, ...k.typed }) : change;
        return { ...k, typed: { ...k.typed, ...next }, mine: without(k.mine, ...(Object.keys(next) as (keyof F)[])) };
      }),
    reset: () => keep((k) => ({ ...k, typed: {}, mine: {} })),
    /** The field shows again what the newest answer has. */
    untype: (name: keyof F) => keep((k) => ({ ...k, typed: without(k.typed, name) })),
    /** Null while nothing that was typed has yielded to a newer answer. */
    showMine:
      Object.keys(now.mine).length > 0
        ? () => keep((k) => ({ ...k, typed: { ...k.typed, ...k.mine }, mine: {} }))
        : null,
  };
}

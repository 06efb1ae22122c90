import { useState } from 'react';
import { mergeRows } from '@/core/mergeRows';
import { changedFields, sameFields, sameRows } from '@/core/sameFields';
import { dotted } from './numbers';
import { useBegin } from './working';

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
  /** The form at each press since the last answer: one of them may have been saved, and is then no colleague's change. */
  sent?: readonly F[];
};

const plain = (value: unknown) => (typeof value === 'string' ? dotted(value) : value);
const differs = (one: unknown, other: unknown) => 'one' in changedFields({ one: plain(one) }, { one: plain(other) });
/** The server writes a number in its own way: "05" comes back as 5. */
const isAsSent = (there: unknown, sent: unknown) => sameFields({ one: plain(there) }, { one: plain(sent) });

/** `mine` is how the fields would stand if what was typed had not yielded to a newer answer. */
type Kept<S, F> = { from: S | null; filled: F; typed: Partial<F>; mine: Partial<F>; sent: readonly F[] };

const namesOf = <F extends object>(...fields: Partial<F>[]) => Object.keys(Object.assign({}, ...fields)) as (keyof F)[];

/** Whether a field is a list of ids or names in each form: each of them then counts as a row. */
const isNames = <F>(name: keyof F, ...forms: F[]) =>
  forms.every(({ [name]: all }) => Array.isArray(all) && all.every((one) => typeof one === 'string'));

/** A field that both may have changed since `before`: row by row, or else as one of the two forms has it. */
function merged<F>(name: keyof F, rules: Merging<F>, before: F, mine: F, newest: F, theirs = false) {
  const { rows, sent = [], yields } = rules;
  const asSent = rows?.[name as never];
  const forms = [before, mine, newest, ...sent];
  if (yields && isNames(name, ...forms)) {
    const [old, own, now, ...out] = forms.map((form) => (form[name] as string[]).map((id) => ({ id })));
    return mergeRows(old, own, now, undefined, theirs, out).map(({ id }) => id) as F[keyof F];
  }
  if (!asSent) return theirs ? newest[name] : mine[name];
  const [old, own, now, ...out] = forms.map((form) => form[name] as never);
  return mergeRows(old, own, now, asSent, theirs, out) as F[keyof F];
}

/**
 * What was typed, over a newer answer, and what of it has yielded to that. Filled with 5, typed 7, and a colleague saves 6: 6
 * shows, and `mine` is 7. Had 6 been sent from here before, it is no colleague's: 7 shows.
 */
function overNewer<F extends object>(kept: Kept<unknown, F>, newest: F, rules: Merging<F>) {
  const merging = { ...rules, sent: kept.sent };
  const shown = { ...kept.filled, ...kept.typed };
  const before = { ...kept.filled };
  for (const name of namesOf(kept.typed))
    if (kept.sent.some((one) => isAsSent(newest[name], one[name]))) before[name] = newest[name];
  const typed: Partial<F> = {};
  for (const name of namesOf(kept.typed)) {
    const yields = merging.yields === true && kept.from !== null && differs(before[name], newest[name]);
    const isList = merging.rows?.[name as never] || isNames(name, before, shown, newest);
    if (!yields || isList) typed[name] = merged(name, merging, before, shown, newest, yields);
  }
  const own = { ...shown, ...kept.mine };
  const mine: Partial<F> = {};
  for (const name of namesOf(kept.typed, kept.mine)) {
    const value = merged(name, merging, before, own, newest);
    if (differs(before[name], own[name]) && differs(value, { ...newest, ...typed }[name])) mine[name] = value;
  }
  return { typed, mine };
}

/** What is typed now. It stands, too, once what has yielded is put back. */
function withTyped<S, F extends object>(kept: Kept<S, F>, change: Partial<F>, merging: Merging<F>): Kept<S, F> {
  const shown = { ...kept.filled, ...kept.typed };
  const mine = { ...kept.mine };
  for (const name of namesOf(mine))
    if (name in change) mine[name] = merged(name, merging, shown, { ...shown, ...mine }, { ...shown, ...change }, true);
  return { ...kept, typed: { ...kept.typed, ...change }, mine };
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
  merging: Merging<F> = {},
) {
  const [kept, keep] = useState<Kept<S, F>>({ from: null, filled: start, typed: {}, mine: {}, sent: [] });
  useBegin(() => keep((k) => ({ ...k, sent: [...k.sent, { ...k.filled, ...k.typed }] })));
  let now = kept;
  const touched = Object.keys(kept.typed).length > 0;
  if (source !== null && source !== kept.from && !(again === 'untouched' && touched)) {
    const filled = toForm(source);
    now = { from: source, filled, sent: [], ...(again ? { typed: {}, mine: {} } : overNewer(kept, filled, merging)) };
    keep(now);
  }
  const form = { ...now.filled, ...now.typed };
  const rowsOf = (all: F, name: keyof F): object[] =>
    (all[name] as never[]).map(merging.rows?.[name as never] as never);
  return {
    form,
    touched: Object.keys(now.typed).length > 0,
    /** Whether a field stands otherwise than in the newest answer. What was typed and taken back doesn't. */
    isChanged: () => namesOf(now.typed).some((name) => differs(now.filled[name], form[name])),
    /** Whether there are rows that the newest answer hasn't got as they stand here. */
    hasTypedRows: () =>
      namesOf(now.typed).some(
        (name) => merging.rows?.[name as never] && !sameRows(rowsOf(now.filled, name), rowsOf(form, name)),
      ),
    /** A change that builds on what is there is given as a function, which lets a long form's rows stay as they are. */
    set: (change: Partial<F> | ((form: F) => Partial<F>)) =>
      keep((k) => withTyped(k, typeof change === 'function' ? change({ ...k.filled, ...k.typed }) : change, merging)),
    reset: () => keep((k) => ({ ...k, typed: {}, mine: {} })),
    /** The field shows again what the newest answer has. */
    untype: (name: keyof F) =>
      keep((k) => {
        const { [name]: _, ...typed } = k.typed;
        return { ...k, typed: typed as Partial<F> };
      }),
    /** Null while nothing that was typed has yielded to a newer answer. */
    showMine: namesOf(now.mine).some((name) => differs(now.mine[name], form[name]))
      ? () => keep((k) => ({ ...k, typed: { ...k.typed, ...k.mine }, mine: {} }))
      : null,
  };
}

import { createStore } from 'zustand';
import { queue } from '@/core/queue';
import { useAuthStore } from '@/core/session';
import { dropStored, readStored, writeStored } from '@/core/stored';
import { dec, dotted, isBadQty } from '@/ui/numbers';
import type { Counted, RestaurantCount, RestaurantCountLine } from '../counts';

/** Quantities as they were typed, by line. A line that nobody has touched is missing. */
export type Typed = Readonly<Partial<Record<string, string>>>;

/**
 * What this user has typed into a count: kept on the phone until just that is saved, whatever becomes of the app, the
 * network or the screen. Only such lines are sent, so that two who count side by side leave each other's quantities alone.
 */
export function typedCount(count: string) {
  const key = `restaurant_count|${useAuthStore.getState().claims?.sub}|${count}`;
  const store = createStore<Typed>(() => ({}));
  const inTurn = queue();
  const put = (typed: Typed) => {
    store.setState(typed, true);
    inTurn(async () => {
      if (store.getState() !== typed) return; // the write of a newer one follows
      await (Object.keys(typed).length > 0 ? writeStored(key, typed) : dropStored(key));
    }).catch(() => {});
  };
  let opening: Promise<void> | null = null;
  const open = async () => {
    const kept = await readStored<Typed>(key).catch(() => null);
    if (kept) store.setState({ ...kept, ...store.getState() }, true);
  };
  /** Leaves out what `isOver` says is no longer needed. */
  const forget = (isOver: (line: string, text: string | undefined) => boolean) => {
    const before = Object.entries(store.getState());
    const left = before.filter(([line, text]) => !isOver(line, text));
    if (left.length < before.length) put(Object.fromEntries(left));
  };
  return {
    store,
    type: (line: string, text: string) => put({ ...store.getState(), [line]: text }),
    /** The count as the server has it. What it holds by now, as after a lost answer, is no longer this phone's. */
    with: async (loading: Promise<RestaurantCount>) => {
      opening ??= open();
      const [now] = await Promise.all([loading, opening]);
      const stored = new Map(now.lines.map((line) => [line.id, dec(line.counted_qty)]));
      forget((line, text) => !!stored.get(line) && stored.get(line) === dec(dotted(text)));
      return now;
    },
    isBad: () => Object.values(store.getState()).some((text) => isBadQty(text ?? '')),
    /** Those lines are saved, unless something else was typed into them meanwhile. An emptied one shows what is stored. */
    saved: (sent: Typed) => forget((line, text) => sent[line] === text),
    drop: () => put({}),
  };
}
export type TypedCount = ReturnType<typeof typedCount>;

/** What is sent of the lines: an emptied field clears nothing. */
export const countedOf = (lines: readonly RestaurantCountLine[], typed: Typed): Counted[] =>
  lines.flatMap(({ id }) => {
    const counted_qty = dotted(typed[id]);
    return counted_qty ? [{ id, counted_qty }] : [];
  });

/** All that is counted by now, as the screen shows it. */
export const shownOf = (lines: readonly RestaurantCountLine[], typed: Typed): Counted[] =>
  lines.flatMap(({ id, counted_qty }) => {
    const shown = dotted(typed[id]) || dec(counted_qty);
    return shown ? [{ id, counted_qty: shown }] : [];
  });

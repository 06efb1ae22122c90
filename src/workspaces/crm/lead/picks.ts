import { createStore } from 'zustand';

/** The leads that are picked for a new owner, in the order in which they were; null while none can be. */
export type Picks = ReadonlySet<string> | null;

/** A list has its own, so that a pick draws its row and the count anew, and not the list. */
export const makePicks = () => createStore<{ ids: Picks }>(() => ({ ids: null }));
export type PickStore = ReturnType<typeof makePicks>;

export const togglePick = (store: PickStore, id: string) =>
  store.setState(({ ids }) => {
    const next = new Set(ids);
    if (!next.delete(id)) next.add(id);
    return { ids: next };
  });
export const pickAll = (store: PickStore, more: readonly string[]) =>
  store.setState(({ ids }) => ({ ids: new Set([...(ids ?? []), ...more]) }));

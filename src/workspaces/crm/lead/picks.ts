import { createStore } from 'zustand';
import { toggledSet } from '@/ui/toggled';

/** The leads that are picked for a new owner, in the order in which they were; null while none can be. */
export type Picks = ReadonlySet<string> | null;

/** A list has its own, so that a pick draws its row and the count anew, and not the list. */
export const makePicks = () => createStore<{ ids: Picks }>(() => ({ ids: null }));
export type PickStore = ReturnType<typeof makePicks>;

export const togglePick = (store: PickStore, id: string) =>
  store.setState(({ ids }) => ({ ids: toggledSet(ids ?? [], id) }));
export const pickAll = (store: PickStore, more: readonly string[]) =>
  store.setState(({ ids }) => ({ ids: new Set([...(ids ?? []), ...more]) }));

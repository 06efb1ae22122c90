import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { create } from 'zustand';
import { onOtherCompany } from '@/core/stored';
import { i18n } from '@/i18n/i18n';
import { restErr } from './errors';
import { fetchRestaurants, type Restaurant } from './restaurants';

type RestaurantState = {
  /** The active ones; null until the server has told them. */
  list: readonly Restaurant[] | null;
  /** Why the last try to read them has failed. */
  failure: unknown;
  /** The one that was chosen last. It may have closed meanwhile. */
  rid: string | null;
  setRid: (rid: string | null) => void;
};

const START = { list: null, failure: null, rid: null };
/** The restaurants of the company and the one that all these screens are about, until the app ends. */
export const useRestaurantStore = create<RestaurantState>()((set) => ({ ...START, setRid: (rid) => set({ rid }) }));

const store = useRestaurantStore;
let asking: Promise<void> | null = null;
onOtherCompany(() => {
  asking = null;
  store.setState(START);
});

/** Reads the list of restaurants anew, once for all who ask meanwhile. */
function readRestaurants(): Promise<void> {
  if (asking) return asking;
  const mine: Promise<void> = fetchRestaurants()
    .then(
      (all) => {
        if (asking === mine) store.setState({ list: all.filter(({ active }) => active), failure: null });
      },
      (failure) => {
        if (asking === mine) store.setState({ failure });
        throw failure;
      },
    )
    .finally(() => {
      if (asking === mine) asking = null;
    });
  asking = mine;
  return mine;
}

const chosen = ({ list, rid }: RestaurantState) => list?.find(({ id }) => id === rid) ?? list?.[0] ?? null;

/**
 * The chosen restaurant, for a screen that shows something of it:
 *
 *   const place = useRestaurant();
 *   const board = useFresh(place.of(fetchOpenOrders, []), { question: place.question(), errorText: restErr });
 *
 * `of` gives what loads it: the second argument is the answer of a company without an active restaurant. Until it is known
 * which restaurants there are, every load asks for them first.
 */
export function useRestaurant() {
  const { language } = useTranslation().i18n;
  const list = useRestaurantStore((state) => state.list);
  const failure = useRestaurantStore((state) => state.failure);
  const restaurant = useRestaurantStore(chosen);
  useEffect(() => {
    if (language) readRestaurants().catch(() => {});
  }, [language]);
  const rid = restaurant?.id ?? null;
  return {
    list: list ?? [],
    restaurant,
    rid,
    /** Why they could not be read. */
    error: failure ? restErr(failure) : null,
    setRid: store.getState().setRid,
    reload: () => readRestaurants().catch(() => {}),
    /** For a form that can't be sent without one: why there is none. They are read again, for the next press. */
    whyNone: () => {
      readRestaurants().catch(() => {});
      return list ? i18n.t('mobile.rest2.errors.restaurant_not_found') : restErr(failure);
    },
    /** For `useFresh` and `useRecord`: another restaurant is another question, as is what else the screen asks by. */
    question: (...more: unknown[]) => JSON.stringify([rid, ...more]),
    of:
      <T>(load: (rid: string) => Promise<T>, none: T) =>
      async (): Promise<T> => {
        if (!store.getState().list) await readRestaurants();
        const now = chosen(store.getState())?.id ?? null;
        return rid && now === rid ? load(rid) : none; // for another one the next load has started
      },
  };
}

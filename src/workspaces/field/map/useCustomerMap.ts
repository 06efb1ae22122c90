import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { LatLng } from '@/platform/position';
import { errorText } from '@/ui/errors';
import { useFresh } from '@/ui/useFresh';
import {
  type CustomerMapData,
  fetchCustomerMap,
  type MapFilter,
  type MapPin,
  NO_FILTER,
  placeOf,
} from '../customerMap';

export const VIEWS = ['map', 'list', 'missing'] as const;
export type View = (typeof VIEWS)[number];

/** Where the map is to move: to all of these places, and then close to this one. */
export type Aim = { fit: LatLng[]; focus: LatLng | null };

const mapError = (e: unknown) => errorText(e, { none: 'custmap.load_error' });
const samePins = (a: readonly MapPin[], b: readonly MapPin[]) =>
  a.length === b.length && a.every((pin, i) => pin.customer_id === b[i].customer_id);

/** The customers on the map, what they are narrowed to, and what each answer of the server does to the map. */
export function useCustomerMap() {
  const [asked, setAsked] = useState({ filter: NO_FILTER, turn: 0 });
  const [view, setView] = useState<View>('map');
  const [selected, select] = useState<MapPin | null>(null);
  const [noPlace, setNoPlace] = useState<string | null>(null);
  const [camera, setCamera] = useState({ build: 0, aim: null as Aim | null });
  const awaited = useRef<string | null>(null); // the customer just chosen, until the answer comes
  const fitted = useRef(false);
  const last = useRef<readonly MapPin[]>([]);
  const { filter } = asked;
  const { data, error, refreshing, reload } = useFresh(() => fetchCustomerMap(filter), {
    watch: String(asked.turn),
    errorText: mapError,
  });

  const show = (next: View) => {
    setView(next);
    if (next === 'map') return;
    fitted.current = false;
    setCamera(({ build }) => ({ build, aim: null })); // the map comes back as it was at first
  };

  const answered = useEffectEvent(({ pins }: CustomerMapData) => {
    const matching = pins.filter(({ matches }) => matches);
    const find = (id?: string | null) => matching.find(({ customer_id }) => customer_id === id) ?? null;
    const wanted = awaited.current;
    const found = find(wanted);
    awaited.current = null;
    select((old) => found ?? find(old?.customer_id));
    if (found) setView('map');
    else if (wanted) setNoPlace(wanted);
    else setNoPlace((id) => (find(id) ? null : id)); // the place has been set meanwhile

    const anew = !samePins(pins, last.current);
    last.current = pins;
    const fits = (anew || !fitted.current) && view === 'map' && matching.length > 0;
    fitted.current = fits || (fitted.current && !anew);
    if (!anew && !fits && !found) return;
    const aim = { fit: fits ? matching.map(placeOf) : [], focus: found && placeOf(found) };
    setCamera(({ build }) => ({ build: anew ? build + 1 : build, aim }));
  });
  useEffect(() => {
    if (data) answered(data);
  }, [data]);

  return {
    data,
    error,
    refreshing,
    reload,
    filter,
    view,
    selected,
    camera,
    select,
    show,
    /** The chosen customer is not on the map. */
    isMissing: noPlace !== null && noPlace === filter.customer_id,
    apply(next: MapFilter) {
      const another = next.customer_id !== filter.customer_id;
      awaited.current = another && next.customer_id ? next.customer_id : null;
      fitted.current = awaited.current !== null;
      if (another) setNoPlace(null);
      setAsked(({ turn }) => ({ filter: next, turn: turn + 1 }));
    },
    focus(pin: MapPin) {
      select(pin);
      setView('map');
      setCamera(({ build }) => ({ build, aim: { fit: [], focus: placeOf(pin) } }));
    },
  };
}

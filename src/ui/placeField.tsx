import type { ComponentProps } from 'react';
import { fetchActivePlaces } from '@/core/company/places';
import { SelectField } from './picker';
import { useFresh } from './useFresh';

type Place = { id: string; name: string };

/** The places to choose from: none until they arrive, asked for again when the screen is returned to. */
export const usePlaces = (load: () => Promise<Place[]> = fetchActivePlaces): Place[] => useFresh(load).data ?? [];

type Props = Omit<ComponentProps<typeof SelectField>, 'options' | 'selectedId' | 'onSelect'> & {
  places: readonly Place[];
  value: string | null;
  onChange: (id: string | null) => void;
  /** A first choice that means every place. */
  all?: string;
};

/** Which place the goods are at. */
export const PlaceField = ({ places, value, onChange, all, ...field }: Props) => (
  <SelectField
    icon="storefront-outline"
    {...field}
    options={[...(all ? [{ id: null, label: all }] : []), ...places.map(({ id, name }) => ({ id, label: name }))]}
    selectedId={value ?? (all ? null : undefined)}
    onSelect={onChange}
  />
);

import { useTranslation } from 'react-i18next';
import { fetchPlaces } from '@/core/company/places';
import { NONE } from '@/ui/format';
import { ListField, orNone } from '@/ui/listField';
import { withOwn } from '@/ui/picker';
import { useFresh } from '@/ui/useFresh';

/** The places to name, for those who may see them. */
export const placesOrNone = orNone(fetchPlaces);

type Props = { value: string | null; onChange: (id: string | null) => void };

/** Where something stands; it may stand nowhere. */
export function PlaceField({ value, onChange }: Props) {
  const { t } = useTranslation();
  const places = useFresh(placesOrNone, { focus: false });
  const options = (places.data ?? []).map(({ id, name }) => ({ id, label: name }));
  return (
    <ListField
      captioned
      list={places}
      title={t('tax.location')}
      icon="map-marker-outline"
      options={[{ id: null, label: NONE }, ...withOwn(options, value)]}
      selectedId={value}
      onSelect={onChange}
    />
  );
}

import { useTranslation } from 'react-i18next';
import type { StockLocation } from '@/core/company/places';
import { Pick } from '../product/fields';

type Props = { places: readonly StockLocation[]; value: string | null; onChange: (id: string | null) => void };

/** Where a scale or a group of scales stands. A closed place is offered only to what stands there already. */
export function PlaceField({ places, value, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <Pick
      label={t('mobile.inv2.sc.location')}
      required
      icon="storefront-outline"
      options={places
        .filter((place) => place.active || place.id === value)
        .map((place) => ({ id: place.id, label: place.name }))}
      value={value}
      onChange={onChange}
    />
  );
}

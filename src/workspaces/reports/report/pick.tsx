import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { fetchPlacesWithDamaged } from '@/core/company/places';
import { ListField } from '@/ui/listField';
import type { PickerOption } from '@/ui/picker';
import { useFresh } from '@/ui/useFresh';

const HERE = { data: true, error: null, reload: async () => {} };

type Props = {
  label: string;
  options: readonly PickerOption[];
  /** Null for all. */
  value: string | null;
  onChange: (id: string | null) => void;
  /** What "all" is called. */
  all?: string;
  icon?: ComponentProps<typeof ListField>['icon'];
  /** What `useFresh` tells of the options, when they come from the server: one that did not come is asked for again. */
  list?: ComponentProps<typeof ListField>['list'];
};

/** Narrows a report to one of several; the first choice is all of them. */
export function Pick({ label, options, value, onChange, all, icon, list = HERE }: Props) {
  const { t } = useTranslation();
  return (
    <ListField
      list={list}
      title={label}
      captioned
      icon={icon}
      options={[{ id: null, label: all ?? t('mobile.rep3.all') }, ...options]}
      selectedId={value}
      onSelect={onChange}
    />
  );
}

/** The same for the places with goods, those for damaged ones too. */
export function LocationPick({ value, onChange }: { value: string | null; onChange: (id: string | null) => void }) {
  const { t } = useTranslation();
  const places = useFresh(fetchPlacesWithDamaged, { focus: false });
  return (
    <Pick
      label={t('mobile.rep3.location')}
      icon="storefront-outline"
      list={places}
      options={(places.data ?? []).map(({ id, name }) => ({ id, label: name }))}
      value={value}
      onChange={onChange}
    />
  );
}

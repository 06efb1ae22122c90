import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { fetchLocations, type StockLocation } from '@/core/company/places';
import { DataList } from '@/ui/dataList';
import { ListRow } from '@/ui/rows';

export default function LocationsList() {
  const { t } = useTranslation();
  return (
    <DataList
      load={() => fetchLocations()}
      keyExtractor={({ id }) => id}
      renderItem={(place) => <LocationRow place={place} />}
      emptyText={t('mobile.mgmt.empty_locations')}
      add={{ label: t('mobile.locations_form.new_title'), to: '/manage/inventory/locations/new' }}
    />
  );
}

function LocationRow({ place }: { place: StockLocation }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <ListRow
      icon="storefront-outline"
      tint="green"
      title={place.name}
      subtitle={place.code}
      badge={place.active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
      onPress={() => router.navigate({ pathname: '/manage/inventory/locations/[id]', params: { id: place.id } })}
    />
  );
}

import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { carTitle, vinTail } from '@/workspaces/avto/cars';
import { fetchVehicles } from '@/workspaces/avto/vehicles';

/** The cars that have gone to their parts. */
export default function ScrapList() {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <DataList
      load={() => fetchVehicles({ stages: ['scrapped'] })}
      keyExtractor={(car) => car.id}
      renderItem={(car) => (
        <ListRow
          icon="car-off"
          tint="red"
          title={carTitle(car)}
          subtitle={joined(vinTail(car) && `VIN ${vinTail(car)}`, car.plate, car.stage_at && fmtDate(car.stage_at))}
          onPress={() => router.navigate(`/avto/car/scrap?id=${encodeURIComponent(car.id)}`)}
        />
      )}
      searchText={(car) => [car.make, car.model, car.vin, car.plate].join(' ')}
      emptyText={t('mobile.avto2.no_scrapped')}
    />
  );
}

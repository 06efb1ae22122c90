import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { DataList } from '@/ui/dataList';
import { joined, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { carTitle, vinTail } from '@/workspaces/avto/cars';
import { fetchUsedParts } from '@/workspaces/avto/scraps';

/** What was taken from scrapped cars and can be sold. */
export default function UsedParts() {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <DataList
      load={async () => (await fetchUsedParts()).rows}
      keyExtractor={(part) => part.id}
      renderItem={({ id, name, condition, vehicle, in_stock, price }) => (
        <ListRow
          icon="recycle"
          tint="teal"
          title={name}
          subtitle={joined(
            condition,
            vehicle && joined(carTitle(vehicle), vinTail(vehicle)),
            `${t('partsA.stock')}: ${numberOf(in_stock)}`,
          )}
          subLines={3}
          value={money(price)}
          onPress={() => router.navigate(`/avto/parts/${encodeURIComponent(id)}`)}
        />
      )}
      searchText={({ name, vehicle }) => [name, vehicle?.make, vehicle?.model, vehicle?.vin_tail].join(' ')}
      searchPlaceholder={t('partsA.search_ph')}
      emptyText={t('lifeA.no_used')}
    />
  );
}

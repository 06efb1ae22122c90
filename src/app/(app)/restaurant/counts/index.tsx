import { useNavigation, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { fmtDate, joined, NONE } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { useRecord } from '@/ui/useRecord';
import { countStatus } from '@/workspaces/restaurant/count/status';
import { createCount, fetchCounts } from '@/workspaces/restaurant/counts';
import { restErr } from '@/workspaces/restaurant/errors';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

/** The restaurant's counts, and the start of a new one. */
export default function Counts() {
  const { t } = useTranslation();
  const router = useRouter();
  const navigation = useNavigation();
  const place = useRestaurant();
  const { rid } = place;
  const counts = useRecord(place.of(fetchCounts, []), { question: place.question(), errorText: restErr });
  const starts = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.pos'));
  const open = (id: string) => router.navigate({ pathname: '/restaurant/counts/[id]', params: { id } });
  const start = async () => {
    if (!rid) return;
    await counts.act(
      'new',
      () => createCount(rid),
      ({ id }) => navigation.isFocused() && open(id),
    );
  };
  return (
    <RestaurantPage
      record={counts}
      head={
        starts && (
          <Button
            icon="plus"
            label={t('mobile.rest2.count.new')}
            onPress={start}
            busy={counts.busy !== null}
            disabled={!rid}
          />
        )
      }
      empty={t('mobile.rest2.count.empty')}
    >
      {(rows) =>
        rows.map(({ id, doc_no, status, count_date, blind }) => (
          <ListRow
            key={id}
            icon="clipboard-list-outline"
            tint={countStatus(status).tone}
            title={doc_no || NONE}
            subtitle={joined(count_date && fmtDate(count_date), blind && t('mobile.rest2.count.blind'))}
            badge={countStatus(status)}
            onPress={() => open(id)}
          />
        ))
      }
    </RestaurantPage>
  );
}

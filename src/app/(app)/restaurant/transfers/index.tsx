import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { fmtDate, joined, NONE, serverQty } from '@/ui/format';
import { AddButton } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { restErr } from '@/workspaces/restaurant/errors';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { fetchTransfers, type RestaurantTransfer } from '@/workspaces/restaurant/stock';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

/** Goods that were carried between the restaurant's stores and others. */
export default function Transfers() {
  const { t } = useTranslation();
  const place = useRestaurant();
  const transfers = useFresh(place.of(fetchTransfers, []), { question: place.question(), errorText: restErr });
  const adds = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.pos'));
  return (
    <RestaurantPage
      record={transfers}
      head={adds && <AddButton label={t('mobile.rest2.tr.new')} to="/restaurant/transfers/new" />}
      empty={t('mobile.rest2.tr.empty')}
    >
      {(rows) => rows.map((row) => <Transfer key={row.id} row={row} />)}
    </RestaurantPage>
  );
}

function Transfer({ row }: { row: RestaurantTransfer }) {
  const goods = row.lines.map(({ qty, product_name }) => `${serverQty(qty)}× ${product_name || NONE}`).join(', ');
  return (
    <ListRow
      icon="swap-horizontal"
      tint="blue"
      title={`${row.from_location_name || NONE} → ${row.to_location_name || NONE}`}
      subtitle={joined(row.doc_no, row.transfer_date && fmtDate(row.transfer_date), goods)}
      subLines={4}
    />
  );
}

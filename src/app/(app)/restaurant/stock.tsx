import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Figures } from '@/ui/figure';
import { ToggleRow } from '@/ui/form';
import { joined, money, serverQty, uom } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { ListRow, StatCard } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { usePoll } from '@/ui/usePoll';
import { restErr } from '@/workspaces/restaurant/errors';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { fetchRestStock, type RestaurantStockReport, type RestaurantStockRow } from '@/workspaces/restaurant/stock';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const EVERY = 30_000;
const NONE: RestaurantStockReport = { total_value: 0, low_count: 0, note: null, rows: [] };

/** What lies in the restaurant's store, and what runs low there. */
export default function RestaurantStock() {
  const { t } = useTranslation();
  const place = useRestaurant();
  const stock = useFresh(place.of(fetchRestStock, NONE), { question: place.question(), errorText: restErr });
  usePoll(stock, EVERY);
  const [lowOnly, setLowOnly] = useState(false);
  const shows = useDeferredValue(lowOnly); // the switch moves first
  return (
    <RestaurantPage record={stock}>
      {({ total_value, low_count, note, rows }) => {
        const shown = shows ? rows.filter(({ low }) => low) : rows;
        return (
          <>
            <Figures across={2}>
              <StatCard icon="cash" tint="purple" value={money(total_value)} label={t('mobile.rest2.stock.value')} />
              <StatCard
                icon="alert-outline"
                tint={low_count > 0 ? 'red' : 'grey'}
                value={String(low_count)}
                label={t('mobile.rest2.stock.low')}
                onPress={() => setLowOnly(!lowOnly)}
              />
            </Figures>
            <ToggleRow title={t('mobile.rest2.stock.low_only')} value={lowOnly} onChange={setLowOnly} />
            {note ? <Notice tone="orange" text={note} /> : null}
            {shown.length === 0 && <Text style={kit.muted}>{t('mobile.rest2.stock.empty')}</Text>}
            {shown.map((row) => (
              <StockRow key={row.product_id} row={row} />
            ))}
          </>
        );
      }}
    </RestaurantPage>
  );
}

function StockRow({ row }: { row: RestaurantStockRow }) {
  const { t } = useTranslation();
  const { name, on_hand, unit, reorder_threshold: least, value, low } = row;
  return (
    <ListRow
      icon={low ? 'alert-outline' : 'food-apple-outline'}
      tint={low ? 'red' : 'green'}
      title={name}
      subtitle={joined(
        `${t('mobile.rest2.stock.on_hand')}: ${serverQty(on_hand)} ${uom(unit)}`,
        least !== null && least !== undefined && `${t('mobile.rest2.stock.par')}: ${serverQty(least)}`,
      )}
      value={money(value)}
      valueColor={low ? colors.danger : undefined}
    />
  );
}

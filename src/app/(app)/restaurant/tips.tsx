import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateRangeBar, useRange } from '@/ui/dateRangeBar';
import { money } from '@/ui/format';
import { ListRow, StatCard } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { restErr } from '@/workspaces/restaurant/errors';
import { fetchTips, type TipsReport } from '@/workspaces/restaurant/reports';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const NONE: TipsReport = { total_tips: 0, rows: [] };

/** What each waiter got beside the bills in a period. */
export default function Tips() {
  const { t } = useTranslation();
  const place = useRestaurant();
  const [range, setRange] = useRange();
  const { from, to } = range;
  const tips = useFresh(
    place.of((rid) => fetchTips(rid, from, to), NONE),
    { question: place.question(from, to), errorText: restErr },
  );
  return (
    <RestaurantPage record={tips} head={<DateRangeBar value={range} onChange={setRange} />}>
      {({ total_tips, rows }) => (
        <>
          <StatCard
            icon="hand-coin-outline"
            tint="green"
            value={money(total_tips)}
            label={t('mobile.rest2.tips.total')}
          />
          {rows.length === 0 && <Text style={kit.muted}>{t('mobile.rest2.no_data')}</Text>}
          {rows.map(({ waiter_name, orders, tips: sum }, i) => (
            <ListRow
              key={`${i} ${waiter_name}`}
              avatar={waiter_name}
              title={waiter_name}
              subtitle={t('mobile.rest2.tips.orders', { count: orders })}
              value={money(sum)}
              valueColor={TINT.green.fg}
            />
          ))}
          <Text style={kit.muted}>{t('mobile.rest2.tips.note')}</Text>
        </>
      )}
    </RestaurantPage>
  );
}

import { useRouter } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Figures } from '@/ui/figure';
import { money, moneyWhole, serverQty } from '@/ui/format';
import { Hub, type HubItem } from '@/ui/hub';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { StatCard } from '@/ui/rows';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { usePoll } from '@/ui/usePoll';
import { fetchRestDashboard, fetchSalesByItem, type RestDashboard } from '@/workspaces/restaurant/reports';
import { RestaurantSwitcher } from '@/workspaces/restaurant/restaurantPage';
import { TableGrid } from '@/workspaces/restaurant/tableGrid';
import { fetchTables } from '@/workspaces/restaurant/tables';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const [POS, KITCHEN, VIEW] = ['restaurant.pos', 'restaurant.kitchen', 'restaurant.view'];
const TILES: [screen: string, icon: HubItem['icon'], title: ParseKeys, perm: string][] = [
  ['pos', 'cash-register', 'mobile.rest2.pos.title', POS],
  ['kds', 'chef-hat', 'mobile.rest2.kds.title', KITCHEN],
  ['menu-items', 'food-outline', 'mobile.rest2.menu.title', VIEW],
  ['reservations', 'calendar-account', 'mobile.rest2.res.title', VIEW],
  ['delivery', 'moped-outline', 'mobile.rest2.del.title', POS],
  ['day-close', 'calendar-check-outline', 'mobile.rest2.day.title', VIEW],
  ['sync', 'sync-alert', 'mobile.rest2.sync.title', VIEW],
  ['stock', 'warehouse', 'mobile.rest2.stock.title', VIEW],
  ['waste', 'delete-outline', 'mobile.rest2.waste.title', POS],
  ['counts', 'clipboard-list-outline', 'mobile.rest2.count.title', POS],
  ['requisitions', 'cart-arrow-down', 'mobile.rest2.req.title', POS],
  ['transfers', 'swap-horizontal', 'mobile.rest2.tr.title', POS],
  ['menu-engineering', 'chart-scatter-plot', 'mobile.rest2.me.title', VIEW],
  ['tips', 'hand-coin-outline', 'mobile.rest2.tips.title', VIEW],
  ['modifiers', 'tune-variant', 'mobile.rest2.mod.title', VIEW],
  ['recipes', 'book-open-variant', 'mobile.rest2.rec.title', VIEW],
  ['restaurants', 'storefront-outline', 'mobile.rest2.adm.title', VIEW],
];

const EVERY = 20_000;
const TOP = 5;

/** The restaurant's day as it runs, and the ways to all of the workspace. */
export default function RestaurantDashboard() {
  const { t } = useTranslation();
  const router = useRouter();
  const place = useRestaurant();
  const today = useToday();
  const claims = useAuthStore((session) => session.claims);
  const [sees, sells] = [VIEW, POS].map((perm) => hasPerm(claims, perm));
  const question = { question: place.question() };

  const loadDay = async (rid: string) => {
    const now = await fetchRestDashboard(rid);
    const date = now.business_date || today;
    return { now, top: (await fetchSalesByItem(rid, date, date)).slice(0, TOP) };
  };
  const loadTables = async (rid: string) => (await fetchTables(rid)).filter((table) => table.active);
  const day = useFresh(sees ? place.of<Awaited<ReturnType<typeof loadDay>> | null>(loadDay, null) : null, question);
  const tables = useFresh(
    sees ? place.of<Awaited<ReturnType<typeof loadTables>> | null>(loadTables, null) : null,
    question,
  );
  usePoll(day, sees ? EVERY : null);
  usePoll(tables, sees ? EVERY : null);

  const open = sells ? () => router.navigate('/restaurant/pos') : undefined;
  const now = day.error ? undefined : day.data?.now;
  const top = day.data?.top ?? [];
  const items = TILES.map(([screen, icon, title, perm]) => ({
    href: `/restaurant/${screen}` as HubItem['href'],
    icon,
    title: t(title),
    perms: [perm],
  }));
  const reload = () => {
    place.reload();
    tables.reload();
    return day.reload(true);
  };
  return (
    <Hub
      label={t('mobile.rest2.dash.screens')}
      items={items}
      refreshing={day.refreshing}
      onRefresh={sees ? reload : undefined}
    >
      {sees && place.error && <Notice tone="red" text={place.error} />}
      <RestaurantSwitcher />
      {now && <Numbers now={now} onOpen={open} />}
      {tables.data && !tables.error && (
        <Panel
          title={[t('mobile.rest2.dash.tables'), now && `${now.tables_occupied}/${now.tables_total}`]
            .filter(Boolean)
            .join(' · ')}
        >
          <TableGrid tables={tables.data} onPress={open} />
        </Panel>
      )}
      {top.length > 0 && (
        <Panel title={t('mobile.rest2.dash.top_items')}>
          {top.map(({ name, qty, sales }, i) => (
            <Pair key={`${i} ${name}`} label={`${serverQty(qty)} × ${name}`} value={money(sales)} bold="value" />
          ))}
        </Panel>
      )}
    </Hub>
  );
}

function Numbers({ now, onOpen }: { now: RestDashboard; onOpen?: () => void }) {
  const { t } = useTranslation();
  return (
    <>
      <Pair label={t('mobile.rest2.day.business_date')} value={now.business_date} />
      <Figures across={2}>
        <StatCard
          icon="cash"
          tint="green"
          value={moneyWhole(numberOf(now.gross_sales))}
          label={t('mobile.rest2.dash.gross')}
        />
        <StatCard icon="receipt" tint="purple" value={String(now.orders)} label={t('mobile.rest2.dash.orders')} />
        <StatCard
          icon="account-group-outline"
          tint="blue"
          value={String(now.guests)}
          label={t('mobile.rest2.dash.guests')}
        />
        <StatCard
          icon="calculator-variant-outline"
          tint="teal"
          value={money(now.avg_check)}
          label={t('mobile.rest2.dash.avg_check')}
        />
        <StatCard
          icon="clipboard-text-clock-outline"
          tint={now.open_orders > 0 ? 'orange' : 'grey'}
          value={String(now.open_orders)}
          label={t('mobile.rest2.dash.open_orders')}
          onPress={onOpen}
        />
        <StatCard
          icon="chef-hat"
          tint={now.kitchen_active > 0 ? 'orange' : 'grey'}
          value={String(now.kitchen_active)}
          label={t('mobile.rest2.dash.kitchen')}
        />
      </Figures>
    </>
  );
}

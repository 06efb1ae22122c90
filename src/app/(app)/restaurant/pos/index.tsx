import { useNavigation, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { isRefusal } from '@/core/api';
import { Button } from '@/ui/button';
import { Figures } from '@/ui/figure';
import { fmtTime, joined, money } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Tone, toneOf } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { usePoll } from '@/ui/usePoll';
import { useStay } from '@/ui/useStay';
import { restErr } from '@/workspaces/restaurant/errors';
import { type Board, fetchBoard, orderOfTable, startOrder } from '@/workspaces/restaurant/opening';
import type { RestaurantOrder } from '@/workspaces/restaurant/orders';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { TableGrid } from '@/workspaces/restaurant/tableGrid';
import type { RestaurantTable } from '@/workspaces/restaurant/tables';
import { orderTitle, payStatusText } from '@/workspaces/restaurant/texts';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const EVERY = 15_000;
const NONE: Board = { tables: [], orders: [] };
const PAID: Partial<Record<string, Tone>> = { paid: 'green', partial: 'orange' };

/** Where a waiter begins: the tables, the open orders, and the ways to a new one. */
export default function OrderBoard() {
  const { t } = useTranslation();
  const router = useRouter();
  const navigation = useNavigation();
  const place = useRestaurant();
  const { rid } = place;
  const board = useFresh(place.of(fetchBoard, NONE), { question: place.question(), errorText: restErr });
  usePoll(board, EVERY);
  const opening = useAction((e, name) => (isRefusal(e) ? restErr(e, name) : t('mobile.rest2.pos.no_answer')));
  useStay(opening.busy !== null);

  const open = (id: string) => router.navigate({ pathname: '/restaurant/pos/[id]', params: { id } });
  const begin = (name: string, work: (rid: string) => Promise<RestaurantOrder>) =>
    opening.run(name, async () => {
      if (!rid) return;
      const { id } = await work(rid);
      if (navigation.isFocused()) open(id);
    });
  const start = (order_mode: string) => begin(order_mode, (restaurant_id) => startOrder({ restaurant_id, order_mode }));
  const sit = (table: RestaurantTable) => {
    const known = board.data?.orders.find(({ table_code }) => table_code === table.code);
    return known ? open(known.id) : begin(table.id, (restaurant) => orderOfTable(restaurant, table));
  };
  const ask = (mode: string) => rid && router.navigate({ pathname: '/restaurant/pos/new', params: { mode, rid } });

  const buttons: [mode: string, label: string, onPress: () => unknown][] = [
    ['quick', t('mobile.rest2.pos.quick'), () => start('quick')],
    ['takeaway', t('mobile.rest2.pos.takeaway'), () => ask('takeaway')],
    ['delivery', t('mobile.rest2.pos.delivery'), () => ask('delivery')],
    ['staff_meal', t('mobile.rest2.pos.staff_meal'), () => start('staff_meal')],
  ];
  const head = (
    <Figures across={2}>
      {buttons.map(([mode, label, onPress]) => (
        <Button
          key={mode}
          look="soft"
          size="l"
          tone={mode === 'staff_meal' ? 'grey' : 'purple'}
          label={label}
          onPress={async () => void (await onPress())}
          busy={opening.busy === mode}
          disabled={!rid}
          style={kit.fill}
        />
      ))}
    </Figures>
  );
  return (
    <RestaurantPage record={{ ...board, refusal: opening.error, refuse: opening.setError }} head={head}>
      {({ tables, orders }) => (
        <>
          <Panel title={t('mobile.rest2.pos.tables')}>
            <TableGrid tables={tables} onPress={sit} disabled={opening.busy !== null} />
          </Panel>
          <SectionLabel>{t('mobile.rest2.pos.open_orders')}</SectionLabel>
          {orders.length === 0 && <Text style={kit.muted}>{t('mobile.rest2.pos.no_open')}</Text>}
          {orders.map((order) => (
            <OrderRow key={order.id} order={order} onOpen={open} />
          ))}
        </>
      )}
    </RestaurantPage>
  );
}

function OrderRow({ order, onOpen }: { order: RestaurantOrder; onOpen: (id: string) => void }) {
  const { id, table_code, payment_status } = order;
  return (
    <ListRow
      icon={table_code ? 'table-furniture' : 'receipt'}
      tint={PAID[payment_status] ?? 'purple'}
      title={orderTitle(order)}
      subtitle={joined(order.order_no, order.opened_at && fmtTime(order.opened_at))}
      value={money(order.total)}
      badge={{ label: payStatusText(payment_status), tone: toneOf(PAID, payment_status) }}
      onPress={() => onOpen(id)}
    />
  );
}

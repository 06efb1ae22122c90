import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { useUiHidden } from '@/core/uiLayout';
import { ChipSet } from '@/ui/chipSet';
import { DayPicker } from '@/ui/dayPicker';
import { SearchBox } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { usePoll } from '@/ui/usePoll';
import type { DeliveryStatus } from '@/workspaces/courier/calls';
import { deliveryErr } from '@/workspaces/delivery/errors';
import { OrderRow } from '@/workspaces/delivery/orderRow';
import { fetchOrders } from '@/workspaces/delivery/orders';
import { ACTIVE } from '@/workspaces/delivery/status';
import { useDeliveryText } from '@/workspaces/delivery/text';

const FILTERS = ['active', 'new', 'picking', 'on_the_way', 'delivered', 'returned', 'all'] as const;
type Filter = (typeof FILTERS)[number];
const CAN_HIDE: readonly Filter[] = ['picking', 'returned', 'all'];
const EVERY = 30_000;

const statusesOf = (filter: Filter): readonly DeliveryStatus[] | null =>
  filter === 'active' ? ACTIVE : filter === 'all' ? null : [filter];

export default function DispatchScreen() {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const router = useRouter();
  const dispatches = useAuthStore(({ claims }) => hasPerm(claims, 'delivery.dispatch'));
  const hidden = useUiHidden('dispatcher');
  const now = useToday();
  const [chosen, setFilter] = useState<Filter>('active');
  const [day, setDay] = useState<string | null>(null); // null: today, also after midnight
  const [typed, setTyped] = useState('');
  const settled = useDebounced(typed, 300);

  const shown = FILTERS.filter((one) => !(CAN_HIDE.includes(one) && hidden(`tab.${one}`)));
  const filter = shown.includes(chosen) ? chosen : 'active';
  const inForce = hidden('field.day_filter') ? now : (day ?? now);
  const text = hidden('field.search') ? '' : settled.trim();
  const orders = useFresh(() => fetchOrders(statusesOf(filter), inForce, text), {
    question: `${filter} ${inForce}`, // another day's orders never stand under this one
    watch: text,
    errorText: deliveryErr,
  });
  usePoll(orders, EVERY);
  const { data, error, refreshing, reload } = orders;

  return (
    <ListFrame
      items={data}
      keyOf={(order) => order.id}
      row={(order) => (
        <OrderRow
          order={order}
          onPress={() => router.navigate({ pathname: '/manage/delivery/order/[id]', params: { id: order.id } })}
        />
      )}
      head={
        <>
          {dispatches && <AddButton label={t('delivery.new_order')} to="/manage/delivery/order/new" />}
          <ChipSet
            options={shown}
            value={filter}
            onChange={setFilter}
            labelOf={(one) => dl(`f_${one}`)}
            look="pill"
            scroll
            tabs
          />
          {!hidden('field.day_filter') && (
            <DayPicker
              value={inForce}
              onChange={(picked) => setDay(picked === now ? null : picked)}
              todayLabel={dl('today')}
              allLabel={dl('all_days')}
            />
          )}
          {!hidden('field.day_hint') && <Text style={kit.muted}>{dl(inForce ? 'day_hint' : 'all_days_hint')}</Text>}
          {!hidden('field.search') && (
            <SearchBox placeholder={dl('search_orders')} value={typed} onChangeText={setTyped} />
          )}
        </>
      }
      error={error}
      errorAbove
      empty={dl('no_orders')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { ChipRow, FilterChip, SelectChip } from '@/ui/filters';
import { SearchBox } from '@/ui/form';
import { AddButton } from '@/ui/listKit';
import { PagedList } from '@/ui/pagedList';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { type Days, DaysChip } from '@/workspaces/sales/daysChip';
import { OrderRow } from '@/workspaces/sales/orderRow';
import {
  fetchHandoverCouriers,
  fetchHandoverExpeditors,
  fetchOrderCounts,
  type HandoverCandidate,
  listOrders,
  type SalesOrderFilter,
} from '@/workspaces/sales/orders';
import { ORDER_PERIODS, presetRange } from '@/workspaces/sales/periods';

const TABS = ['all', 'portal', 'expeditor'] as const;
type Tab = (typeof TABS)[number];

const STATUSES = [
  'submitted',
  'accepted',
  'awaiting_customer',
  'draft',
  'confirmed',
  'preparing',
  'ready',
  'handed_to_expeditor',
  'expeditor_received',
  'completed',
  'cancelled',
  'rejected',
] as const;

const DELIVERIES = ['dm_pickup', 'dm_expeditor', 'dm_courier', 'et_van_sale', 'et_pre_order'] as const;

const given = <T extends string>(among: readonly T[], param: string | undefined) =>
  among.find((one) => one === param) ?? null;

/** Sales orders from everywhere. A way back to the list that names no filter leaves it as it was. */
export default function SalesOrders() {
  const { tab, status } = useParams<{ tab?: string; status?: string }>();
  const [start, setStart] = useState({ tab, status });
  if ((tab || status) && (tab !== start.tab || status !== start.status)) setStart({ tab, status });
  return (
    <Orders
      key={`${start.tab} ${start.status}`}
      startTab={given(TABS, start.tab) ?? 'all'}
      startStatus={given(STATUSES, start.status)}
    />
  );
}

const NO_CHIPS = { status: null, delivery: null, expeditor: null, deliverer: null };
type Chips = Record<keyof typeof NO_CHIPS, string | null>;

function Orders({ startTab, startStatus }: { startTab: Tab; startStatus: string | null }) {
  const { t } = useTranslation();
  const mayAdd = useAuthStore(({ claims }) => hasPerm(claims, 'sales_orders.write'));
  const today = useToday();
  const [tab, setTab] = useState(startTab);
  const [typed, setTyped] = useState('');
  const [chips, setChips] = useState<Chips>({ ...NO_CHIPS, status: startStatus });
  const [days, setDays] = useState<Days<(typeof ORDER_PERIODS)[number]>>({ period: 'any', from: '', to: '' });
  const expeditors = useFresh(() => fetchHandoverExpeditors(), { focus: false });
  const couriers = useFresh(fetchHandoverCouriers, { focus: false });

  const [date_from, date_to] = days.period === 'custom' ? [days.from, days.to] : presetRange(days.period, today);
  const filter: SalesOrderFilter = {
    q: useDebounced(typed).trim(),
    status_filter: chips.status ?? '',
    delivery_method: (chips.delivery ?? '') as SalesOrderFilter['delivery_method'],
    expeditor_id: chips.expeditor ?? '',
    deliverer_id: chips.deliverer ?? '',
    date_from,
    date_to,
  };
  const question = JSON.stringify(filter);
  const list = usePaged((offset) => listOrders({ ...filter, source: tab }, offset), `${tab} ${question}`);
  const counted = useFresh(() => fetchOrderCounts(filter), { question, focus: false });
  const counts = counted.error ? null : counted.data;

  const all = { id: null, label: t('mobile.sales2.f_all') };
  const chip = (name: keyof Chips, title: string, options: { id: string; label: string }[]) => (
    <SelectChip
      title={title}
      options={[all, ...options]}
      value={chips[name]}
      onChange={(id) => setChips({ ...chips, [name]: id })}
    />
  );
  const people = (name: 'expeditor' | 'deliverer', title: string, among: HandoverCandidate[] | null) =>
    among &&
    among.length > 0 &&
    chip(
      name,
      title,
      among.map(({ id, name: label }) => ({ id, label })),
    );
  const filtered = days.period !== 'any' || Object.values(chips).some(Boolean);

  return (
    <PagedList
      list={list}
      keyOf={({ id }) => id}
      row={(order) => <OrderRow order={order} />}
      empty={t('mobile.sales2.orders_empty')}
      head={
        <>
          {mayAdd && <AddButton label={t('mobile.sales2.new_order')} to="/manage/sales/orders/new" />}
          <ChipSet
            look="segment"
            tabs
            options={TABS}
            value={tab}
            onChange={setTab}
            labelOf={(one) => t(`mobile.sales2.tab_${one}`) + (counts ? `  ${counts[one]}` : '')}
            badgeOf={(one) =>
              one === 'portal' && counts && counts.portal_new > 0
                ? t('mobile.sales2.new_badge', { count: counts.portal_new })
                : null
            }
          />
          <SearchBox inset placeholder={t('mobile.sales2.orders_search')} value={typed} onChangeText={setTyped} />
          <ChipRow>
            {chip(
              'status',
              t('mobile.sales2.f_status'),
              STATUSES.map((id) => ({ id, label: t(`mobile.sales2.st_${id}`) })),
            )}
            {chip(
              'delivery',
              t('mobile.sales2.f_delivery'),
              DELIVERIES.map((key) => ({ id: key.slice(3), label: t(`mobile.sales2.${key}`) })),
            )}
            {people('expeditor', t('mobile.sales2.f_expeditor'), expeditors.data)}
            {people('deliverer', t('mobile.sales2.f_deliverer'), couriers.data)}
            <DaysChip
              periods={ORDER_PERIODS}
              labelOf={(period) => t(`mobile.sales2.d_${period}`)}
              value={days}
              onChange={setDays}
            />
            {filtered && (
              <FilterChip
                label={t('mobile.sales2.f_clear')}
                onPress={() => {
                  setChips(NO_CHIPS);
                  setDays({ ...days, period: 'any' });
                }}
              />
            )}
          </ChipRow>
          {list.items && <Text style={kit.strong}>{t('mobile.sales2.orders_count', { count: list.total })}</Text>}
        </>
      }
    />
  );
}

import { useState } from 'react';
import { Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { ChipSet } from '@/ui/chipSet';
import { Figure, Figures } from '@/ui/figure';
import { money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { fetchLiveCouriers } from '@/workspaces/delivery/couriers';
import { deliveryErr } from '@/workspaces/delivery/errors';
import { type DeliveryPeriod, fetchDashboard } from '@/workspaces/delivery/reports';
import { useDeliveryText } from '@/workspaces/delivery/text';

const PERIODS: readonly DeliveryPeriod[] = ['today', 'week', 'month'];
/** A count as it is: no grouping, no fixed decimals. */
const plain = (n: Amount) => String(Number(n) || 0);

export default function DeliveryDashboardScreen() {
  const { dl } = useDeliveryText();
  const [period, setPeriod] = useState<DeliveryPeriod>('today');
  const [courier, setCourier] = useState<string | null>(null);
  const choices = useFresh(fetchLiveCouriers, { focus: false }).data?.couriers ?? [];
  const { data, error, refreshing, reload } = useFresh(() => fetchDashboard(period, courier), {
    question: `${period} ${courier}`,
    errorText: deliveryErr,
  });
  const moved = (row: { taken: Amount; delivered: Amount; returned: Amount; on_hand: Amount }, rest: string) =>
    [
      `${dl('taken')} ${plain(row.taken)}`,
      `${dl('delivered')} ${plain(row.delivered)}`,
      `${dl('returned')} ${plain(row.returned)}`,
      `${rest} ${plain(row.on_hand)}`,
    ].join(' · ');
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
      <ChipSet
        options={PERIODS}
        value={period}
        onChange={setPeriod}
        labelOf={(one) => dl(`p_${one}`)}
        look="segment"
        tabs
      />
      <SelectField
        title={dl('courier')}
        icon="moped-outline"
        placeholder={dl('all_couriers')}
        options={[{ id: null, label: dl('all_couriers') }, ...choices.map(({ id, name }) => ({ id, label: name }))]}
        selectedId={courier}
        onSelect={setCourier}
      />
      {error && <Notice tone="red" text={error} />}
      {!data && !error && <PageState inline />}
      {data && (
        <>
          <Figures across={2}>
            <Figure label={dl('taken')} value={plain(data.totals.taken)} />
            <Figure label={dl('delivered')} value={plain(data.totals.delivered)} />
            <Figure label={dl('on_couriers')} value={plain(data.totals.on_hand)} />
            <Figure label={dl('returned')} value={plain(data.totals.returned)} />
            <Figure label={dl('cash')} value={money(data.totals.cash)} />
            <Figure label={dl('card')} value={money(data.totals.card)} />
            <Figure label={dl('cash_on_couriers')} value={money(data.totals.cash_on_hand)} />
            <Figure
              label={dl('orders_done')}
              value={`${plain(data.totals.delivered_orders)} / ${plain(data.totals.returned_orders)}`}
            />
          </Figures>
          <SectionLabel>{dl('per_courier')}</SectionLabel>
          {data.couriers.length === 0 && <Text style={kit.muted}>{dl('no_couriers')}</Text>}
          {data.couriers.map((row) => (
            <Panel key={row.courier_id} title={row.name ?? '—'}>
              <Text style={kit.muted}>{moved(row, dl('on_him'))}</Text>
              <Pair label={dl('cash')} value={money(row.cash)} />
              <Pair label={dl('card')} value={money(row.card)} />
              <Pair label={dl('cash_on_hand')} value={money(row.cash_on_hand)} bold="both" />
              <Pair
                label={dl('avg_time')}
                value={row.avg_delivery_minutes === null ? '—' : `${row.avg_delivery_minutes} ${dl('min')}`}
              />
            </Panel>
          ))}
          <SectionLabel>{dl('per_product')}</SectionLabel>
          {data.products.length === 0 ? (
            <Text style={kit.muted}>{dl('no_products')}</Text>
          ) : (
            <Panel gap={0}>
              {data.products.map((row, i) => (
                <InnerRow
                  key={row.product_id}
                  title={row.name ?? '—'}
                  sub={moved(row, dl('on_couriers'))}
                  first={i === 0}
                />
              ))}
            </Panel>
          )}
          <Text style={kit.muted}>{dl('reconcile_note')}</Text>
        </>
      )}
    </PageScroll>
  );
}

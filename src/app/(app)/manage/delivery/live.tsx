import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { mapsAvailable, openInMaps, toLatLng } from '@/core/position';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { Figure, Figures } from '@/ui/figure';
import { decimal, money, uom } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { numberOf, sumQty } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useNow } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { usePoll } from '@/ui/usePoll';
import { CallButton, CourierHead, useCourierText } from '@/workspaces/delivery/courierHead';
import { fetchLiveCouriers, type LiveCourier, minutesSince } from '@/workspaces/delivery/couriers';
import { deliveryErr } from '@/workspaces/delivery/errors';
import { drawnOf, LiveMap } from '@/workspaces/delivery/liveMap';
import { type DayPlanCourier, fetchDayPlan } from '@/workspaces/delivery/plan';
import { useDeliveryText } from '@/workspaces/delivery/text';

const EVERY = 30_000;

export default function LiveCouriersScreen() {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const courierText = useCourierText();
  const router = useRouter();
  const live = useFresh(fetchLiveCouriers, { errorText: deliveryErr });
  const planned = useFresh(fetchDayPlan); // the couriers don't wait for it
  usePoll(live, EVERY);
  usePoll(planned, EVERY);
  const { data, error, refreshing, reload } = live;
  const day = planned.error === null ? planned.data : null;
  const [chosen, setChosen] = useState<string | null>(null);

  const isShown = (id: string | null) => chosen === null || id === chosen;
  const couriers = (data?.couriers ?? []).filter((one) => isShown(one.id));
  const plan = day && {
    rows: day.rows.filter((row) => isShown(row.courier_id)),
    couriers: day.couriers.filter((one) => isShown(one.id)),
  };
  const warehouse = (data?.warehouse && toLatLng(data.warehouse.lat, data.warehouse.lng)) ?? null;
  const shown = { couriers, plan, warehouse };
  const planOf = (id: string) => day?.couriers.find((one) => one.id === id);
  const { drawn, stops } = drawnOf(shown);
  // A new map only for other couriers or other doors: what the dispatcher has panned stays.
  const identity = [
    chosen ?? 'all',
    drawn.map(({ courier }) => courier.id).join(),
    plan ? 'p' : '-',
    stops.map(({ row }) => row.key).join(),
  ].join('|');
  const open = (id: string) => router.navigate({ pathname: '/manage/delivery/courier/[id]', params: { id } });
  const chipText = (id: string | null) => {
    if (id === null) return t('mobile.route.m_all');
    const count = planOf(id)?.stops ?? 0;
    return [data?.couriers.find((one) => one.id === id)?.name, count > 0 && count].filter(Boolean).join(' · ');
  };
  return (
    <ListFrame
      items={data ? couriers : null}
      keyOf={(one) => one.id}
      row={(one) => <CourierCard courier={one} plan={planOf(one.id)} onPress={() => open(one.id)} />}
      head={
        <>
          {mapsAvailable && data && data.couriers.length > 1 && (
            <ChipSet
              options={[null, ...data.couriers.map((one) => one.id)]}
              value={chosen}
              onChange={setChosen}
              labelOf={chipText}
              look="pill"
              scroll
              tabs
            />
          )}
          {mapsAvailable ? (
            data && <LiveMap key={identity} {...shown} onOpen={open} />
          ) : (
            <Text style={kit.muted}>{t('mobile.map.no_embedded')}</Text>
          )}
          <Text style={kit.muted}>{dl('refresh_30s')}</Text>
        </>
      }
      error={error}
      errorAbove
      empty={courierText('delivery.no_couriers')}
      refreshing={refreshing}
      onRefresh={() => {
        reload(true);
        planned.reload();
      }}
    />
  );
}

type CardProps = { courier: LiveCourier; plan?: DayPlanCourier; onPress: () => void };

function CourierCard({ courier, plan, onPress }: CardProps) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const { position, phone } = courier;
  const silent = minutesSince(position?.at, useNow());
  const next = plan?.next_stop;
  const moves = courier.on_shift && courier.status !== 'waiting';
  const way = next && [
    t(moves ? 'mobile.route.m_next' : 'mobile.route.m_next_idle', { stop: next.stop, name: next.customer_name ?? '' }),
    next.leg_min != null && `~${next.leg_min} ${t('mobile.route.min')}`,
    silent !== null && t('mobile.route.m_last', { min: silent }),
  ];
  const money2 = plan && t('mobile.route.m_money', { cash: money(plan.cash), card: money(plan.card) });
  return (
    <View style={[kit.card, s.card]}>
      <Tap name={courier.name} onPress={onPress} style={s.info}>
        <CourierHead courier={courier} address />
        {way && <Text style={kit.text}>{way.filter(Boolean).join(' · ')}</Text>}
        {plan && (
          <Text style={kit.text}>
            {plan.stops > 0 ? `${money2} · ${decimal(plan.total_km, 0)} ${uom('km')}` : money2}
          </Text>
        )}
        {plan?.location_lost && (
          <Notice tone="red" icon="map-marker-off-outline" text={t('mobile.route.m_lost', { min: silent ?? '?' })} />
        )}
        <Figures across={3}>
          <Figure valueFirst size={15} label={dl('cash_on_hand')} value={money(courier.cash_on_hand)} />
          <Figure
            valueFirst
            size={15}
            label={dl('goods_on_him')}
            value={String(numberOf(sumQty(courier.goods.map((one) => one.qty))))}
          />
          <Figure valueFirst size={15} label={dl('f_active')} value={String(courier.active)} />
        </Figures>
        {!position && <Text style={kit.muted}>{t('mobile.delivery.no_position')}</Text>}
      </Tap>
      {position && !mapsAvailable && (
        <Button
          size="s"
          look="soft"
          label={t('mobile.field.open_map')}
          leads
          onPress={() => openInMaps({ latitude: position.lat, longitude: position.lng }, courier.name)}
        />
      )}
      {phone && <CallButton phone={phone} label={dl('call')} />}
    </View>
  );
}

const s = StyleSheet.create({ card: { padding: 14, gap: 8 }, info: { gap: 8 } });

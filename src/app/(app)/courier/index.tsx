import { type Href, useFocusEffect, useRouter } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useFeatureAllowed } from '@/core/features';
import { lookNow } from '@/core/sendOnce';
import { onNetwork } from '@/platform/network';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { tell } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Figure, Figures } from '@/ui/figure';
import { decimal, money, uom } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { sumMoney } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { UnsentJobs } from '@/ui/unsentJobs';
import { hasLeft, useCourierStore } from '@/workspaces/courier/actions';
import { type CourierDayRoute, departAll, fetchRoute, recalcMyRoute } from '@/workspaces/courier/calls';
import { LocationDisclosure } from '@/workspaces/courier/disclosure';
import { courierErr } from '@/workspaces/courier/errors';
import { NextStop } from '@/workspaces/courier/nextStop';
import { isOtherLoad, LOOK } from '@/workspaces/courier/order';
import { loadRoute, routeFault } from '@/workspaces/courier/routeLoad';
import { RouteMap } from '@/workspaces/courier/routeMap';
import { BatteryTip, ShiftCard } from '@/workspaces/courier/shiftCard';
import { StopRow } from '@/workspaces/courier/stopRow';
import { currentFix, isTracking } from '@/workspaces/courier/tracking';
import { COURIER_WRITES } from '@/workspaces/courier/unsent';
import { useShift } from '@/workspaces/courier/useShift';

const EVERY = 60_000;

export default function CourierRouteScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const route = useCourierStore((s) => s.route);
  const queued = useCourierStore((s) => s.queued);
  const [tab, setTab] = useState<'list' | 'map'>('list');
  const [fault, setFault] = useState<ReturnType<typeof routeFault> | null>(null);
  const [refreshing, setRefreshing] = useState(false);
  const [working, setWorking] = useState(false);
  const { shift, busy, load: loadShift, toggle, track, asking, answer } = useShift();
  const told = useRef(new Set<string>());

  const load = async (pull = false) => {
    if (pull) setRefreshing(true);
    try {
      const failed = await loadRoute();
      if (failed) setFault(null);
      if (!open.current.shift) loadShift(); // opened in a dead spot: without it no shift could be started or ended
      for (const { order_id, name, error } of failed ?? []) {
        if (told.current.has(order_id)) continue;
        told.current.add(order_id);
        const conflict = t('mobile.courier.conflict', { msg: error });
        if (name) tell(name, conflict);
        else tell(conflict);
      }
    } catch (e) {
      setFault(routeFault(e));
    }
    setRefreshing(false);
  };
  const open = useRef({ load, loadShift, shift });
  useEffect(() => {
    open.current = { load, loadShift, shift };
  });
  useFocusEffect(
    useCallback(() => {
      useCourierStore.getState().restore();
      open.current.load();
      open.current.loadShift();
      const timer = setInterval(() => open.current.load(), EVERY);
      const stop = onNetwork((connected) => connected && open.current.load()); // what has waited is sent now
      return () => {
        clearInterval(timer);
        stop();
      };
    }, []),
  );

  const toLeave = (of: CourierDayRoute | null) =>
    of?.stops.filter(({ id, status }) => (status === 'new' || status === 'picking') && !(id in queued)) ?? [];

  /** One of the two at a time: leaving with everything, finding the way anew. */
  const work = async (step: () => Promise<unknown>) => {
    if (working) return;
    setWorking(true);
    try {
      await step();
    } catch (e) {
      tell(courierErr(e));
    }
    setWorking(false);
  };
  const pickUpAll = () =>
    work(async () => {
      const now = await lookNow((signal) => fetchRoute(null, signal), LOOK).catch(() => null);
      const left = now ? [...now.stops, ...now.done].filter(hasLeft).map(({ id }) => id) : []; // perhaps since the route came
      const shown = toLeave(route).filter(({ id }) => !left.includes(id));
      if (now && isOtherLoad(shown, toLeave(now))) {
        await load();
        return tell(t('mobile.common.changed'));
      }
      await departAll();
      if (!(await isTracking())) await track();
      await loadShift();
      await load();
    });
  const recalc = () =>
    work(async () => {
      await recalcMyRoute(await currentFix());
      await load();
    });

  const toOrder = (id: string) => router.navigate({ pathname: '/courier/order/[id]', params: { id } });
  const onMap = route?.stops.filter((stop) => stop.has_location !== false) ?? [];
  const waiting = toLeave(route).length;
  const head = (
    <>
      <UnsentJobs kinds={COURIER_WRITES} />
      {shift && <ShiftCard shift={shift} busy={busy} onToggle={toggle} />}
      {shift?.on_shift && <BatteryTip />}
      <Shortcuts />
      {route && <DayFigures route={route} />}
      <ChipSet
        options={['list', 'map'] as const}
        value={tab}
        onChange={setTab}
        labelOf={(one) => t(`mobile.courier.tab_${one}`)}
        look="segment"
        tabs
      />
      {waiting > 0 && (
        <Button
          size="l"
          icon="truck-fast-outline"
          label={`${t('mobile.route.go')} · ${waiting}`}
          busy={working}
          onPress={pickUpAll}
        />
      )}
      {route && <WithoutPlace route={route} onOpen={toOrder} />}
      {fault && <ErrorLine text={typeof fault === 'string' ? fault : t(fault.key)} />}
      <LocationDisclosure visible={asking} onAnswer={answer} />
    </>
  );
  if (route && tab === 'map') {
    return (
      <View style={kit.page}>
        <ListFrame
          items={[]}
          keyOf={() => ''}
          row={() => <View />}
          head={head}
          empty={
            <View style={s.map}>
              <NextStop stops={onMap} busy={working} onRecalc={recalc} onSaved={() => load()} />
              <RouteMap
                key={mapKey(route)}
                stops={onMap}
                done={route.done}
                start={route.start}
                warehouse={route.warehouse}
                onOpen={toOrder}
              />
            </View>
          }
        />
      </View>
    );
  }
  return (
    <ListFrame
      items={route ? [...onMap, ...route.done] : fault ? [] : null}
      keyOf={(stop) => stop.id}
      row={(stop) => <StopRow stop={stop} sending={stop.id in queued} onPress={() => toOrder(stop.id)} />}
      head={head}
      empty={route ? t('delivery.no_route') : <View />}
      refreshing={refreshing}
      onRefresh={() => load(true)}
    />
  );
}

/** The map is drawn afresh when its stops change. */
const mapKey = ({ stops, done }: CourierDayRoute) =>
  `${stops.map((stop) => `${stop.id}${stop.stop}`).join()}|${done.map((stop) => stop.id).join()}`;

function Shortcuts() {
  const { t } = useTranslation();
  const router = useRouter();
  const allowed = useFeatureAllowed();
  const shown = (
    [
      ['/courier/on-hand', 'wallet-outline', t('mobile.courier.on_hand')],
      ['/courier/summary', 'chart-bar', t('mobile.courier.summary')],
    ] as const
  ).filter(([path]) => allowed(path));
  if (shown.length === 0) return null;
  return (
    <View style={kit.row}>
      {shown.map(([path, icon, label]) => (
        <Button
          key={path}
          style={kit.fill}
          look="soft"
          icon={icon}
          label={label}
          leads
          onPress={() => router.navigate(path as Href)}
        />
      ))}
    </View>
  );
}

function DayFigures({ route }: { route: CourierDayRoute }) {
  const { t } = useTranslation();
  const { plan, counts, distance_left_km: left } = route;
  const all = [...route.stops, ...route.done];
  let way = left ? `${decimal(left, 1)} ${uom('km')}` : '—';
  if (plan && plan.stops > 0) {
    const km = decimal(plan.total_km, 0);
    const [h, m] = [Math.floor(plan.total_min / 60), plan.total_min % 60];
    way = h > 0 ? t('mobile.route.km_time', { km, h, m }) : t('mobile.route.km_min', { km, m });
  }
  return (
    <Figures across={2}>
      <Figure label={t('mobile.route.orders')} value={String(counts.total)} />
      <Figure label={t('mobile.route.amount')} value={money(sumMoney(all.map((stop) => stop.total)))} />
      <Figure label={t('mobile.route.route')} value={way} />
      <Figure label={t('mobile.route.delivered')} value={`${counts.delivered}/${counts.total}`} />
    </Figures>
  );
}

function WithoutPlace({ route, onOpen }: { route: CourierDayRoute; onOpen: (id: string) => void }) {
  const { t } = useTranslation();
  const lost = route.stops.filter((stop) => stop.has_location === false);
  if (lost.length === 0) return null;
  return (
    <Notice tone="red" icon="map-marker-off-outline">
      <Text style={[kit.strong, { color: colors.danger }]}>
        {t('mobile.route.no_pin_title', { count: lost.length })}
      </Text>
      {lost.map((stop) => (
        <Tap key={stop.id} onPress={() => onOpen(stop.id)} style={s.lost}>
          <Text style={kit.text}>
            {[
              stop.customer_name ?? stop.doc_no,
              stop.sales_order_doc_no ?? stop.doc_no,
              t('mobile.route.no_pin_call'),
            ].join(' · ')}
          </Text>
        </Tap>
      ))}
    </Notice>
  );
}

const s = StyleSheet.create({ map: { gap: 10 }, lost: { minHeight: 44, justifyContent: 'center' } });

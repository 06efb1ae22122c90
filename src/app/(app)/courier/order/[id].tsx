import { Stack, useNavigation } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { ScrollView } from 'react-native';
import { ApiError } from '@/core/api';
import { otherAmount } from '@/core/outbox';
import { takePhoto, useRecoveredPhoto } from '@/core/photo';
import { lookNow } from '@/core/sendOnce';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { numberOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { ShareButton } from '@/ui/serverFiles';
import { refusalText } from '@/ui/toldJobs';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { type CourierAction, loadQueued, runCourierAction, useCourierStore } from '@/workspaces/courier/actions';
import { type DeliveryOrder, fetchCourierOrder, placeOf } from '@/workspaces/courier/calls';
import { courierErr } from '@/workspaces/courier/errors';
import { deliveredBody, isOtherLoad, LOOK, statusOf } from '@/workspaces/courier/order';
import { type Delivery, DeliveryForm, type Return, ReturnForm, reasonOf } from '@/workspaces/courier/orderForms';
import { OrderGoods, OrderHead, OrderState } from '@/workspaces/courier/orderHead';
import { shareQaime } from '@/workspaces/courier/qaime';
import { loadRoute } from '@/workspaces/courier/routeLoad';
import { currentFix } from '@/workspaces/courier/tracking';

export default function CourierOrder() {
  const { id } = useParams<{ id: string }>();
  return <Loaded key={id} id={id} />;
}

/** The order from the server, or the one on the route that the phone has kept. */
function Loaded({ id }: { id: string }) {
  const load = async () => {
    await useCourierStore.getState().restore();
    const order = await fetchCourierOrder(id);
    await loadQueued().then(useCourierStore.getState().setQueued, () => {}); // what waited may be sent or refused by now
    return order;
  };
  const { data, error, refreshing, reload, setData } = useFresh(load, { errorText: refusalOnly });
  const kept = useCourierStore((s) => s.order(id));
  const order = data ?? kept;
  if (!order) return <PageState error={error || null} onRetry={reload} />;
  return <Order order={order} error={error || null} refreshing={refreshing} onReload={reload} onAnswer={setData} />;
}

const refusalOnly = (e: unknown) => (e instanceof ApiError ? courierErr(e) : '');

type Props = {
  order: DeliveryOrder;
  error: string | null;
  refreshing: boolean;
  onReload: (pull?: boolean) => Promise<void>;
  onAnswer: (order: DeliveryOrder) => void;
};

function Order({ order, error, refreshing, onReload, onAnswer }: Props) {
  const { t } = useTranslation();
  const close = useClose('/courier');
  const navigation = useNavigation();
  const queued = useCourierStore((s) => s.queued[order.id]);
  const status = statusOf(order, queued);
  const [form, setForm] = useState<'delivered' | 'returned' | null>(null);
  const [delivery, setDelivery] = useState<Delivery>({ payment: 'cash', receiver: '', photo: null });
  const [returned, setReturned] = useState<Return>({ code: null, text: '' });
  const { busy, error: failed, setError, run } = useAction();

  const page = useRef<ScrollView>(null);
  useEffect(() => {
    if (!form) return;
    const timer = setTimeout(() => page.current?.scrollToEnd(), 250);
    return () => clearTimeout(timer);
  }, [form]);

  const route = `/courier/order/${order.id}`;
  const keepPhoto = ({ uri, base64 }: { uri: string; base64?: string }) =>
    base64 && setDelivery((now) => ({ ...now, photo: { uri, base64 } }));
  useRecoveredPhoto(route, (_, photo) => void keepPhoto(photo));
  const photo = async () => {
    const taken = await takePhoto({ route, tag: 'proof' }, { base64: true });
    if (taken) keepPhoto(taken);
  };

  const notDone = async (why: string) => {
    if (!navigation.isFocused()) return tell(why); // he has left, and takes it for done
    await onReload();
    setError(why);
  };
  // The position is asked for inside the action: a second press during that wait does nothing.
  const act = (action: CourierAction, bodyOf: (at: string, fix: ReturnType<typeof placeOf> | null) => object) =>
    run(action, async () => {
      const at = new Date().toISOString();
      const look = () => lookNow((signal) => fetchCourierOrder(order.id, signal), LOOK).catch(() => null);
      const now = action === 'depart' ? await look() : null;
      if (now && isOtherLoad([order], [now])) return notDone(t('mobile.common.changed'));
      const fix = action === 'depart' ? null : await currentFix();
      const taken = action === 'delivered' ? numberOf(order.amount_to_collect) : undefined;
      const result = await runCourierAction(order.id, action, bodyOf(at, fix && placeOf(fix)), taken);
      if (result.kind === 'rejected') return notDone(t('mobile.courier.conflict', { msg: result.message }));
      if (result.kind === 'queued') tell(t('mobile.courier.queued'));
      else {
        onAnswer(result.order);
        const other = otherAmount(result.order, taken); // he had set off without a network, and has taken what was shown
        if (other) tell(t('mobile.courier.conflict', { msg: refusalText(other, courierErr) }));
        if (!navigation.isFocused()) loadRoute().catch(() => {}); // he is back on a route that still has it open
      }
      setForm(null);
      if (action !== 'depart') close();
    });
  const openDelivery = () => {
    setDelivery((now) => ({ ...now, payment: order.payment_type === 'card' ? 'card' : 'cash' }));
    setForm('delivered');
  };
  const shown = status === 'on_the_way' ? form : null;
  return (
    <PageScroll ref={page} error={failed || error} refreshing={refreshing} onRefresh={() => onReload(true)}>
      <Stack.Screen options={{ title: order.doc_no }} />
      <OrderHead order={order} status={status} sending={queued !== undefined} />
      <OrderState order={order} status={status} />
      <OrderGoods order={order} status={status} />
      {order.sales_order_id && <Waybill id={order.id} />}
      {(status === 'new' || status === 'picking') && (
        <Button
          size="xl"
          icon="truck-fast-outline"
          label={t('mobile.courier.depart')}
          busy={busy === 'depart'}
          onPress={() => act('depart', () => ({}))}
        />
      )}
      {status === 'on_the_way' && !shown && (
        <>
          <Button size="xl" icon="check" label={t('mobile.courier.delivered')} onPress={openDelivery} />
          <Button
            size="l"
            tone="red"
            icon="keyboard-return"
            label={t('mobile.courier.returned')}
            onPress={() => {
              setError(null);
              setForm('returned');
            }}
          />
        </>
      )}
      {shown === 'delivered' && (
        <DeliveryForm
          order={order}
          value={delivery}
          onChange={setDelivery}
          onPhoto={photo}
          busy={busy !== null}
          onConfirm={() =>
            act('delivered', (at, fix) =>
              deliveredBody(order, { ...delivery, photo: delivery.photo?.base64 ?? null }, at, fix),
            )
          }
          onCancel={() => setForm(null)}
        />
      )}
      {shown === 'returned' && (
        <ReturnForm
          value={returned}
          onChange={setReturned}
          busy={busy !== null}
          onConfirm={() =>
            act('returned', (at, fix) => ({ reason: reasonOf(returned), reason_code: returned.code, ...fix, at }))
          }
          onCancel={() => setForm(null)}
        />
      )}
    </PageScroll>
  );
}

function Waybill({ id }: { id: string }) {
  const { t } = useTranslation();
  return (
    <ShareButton
      look="line"
      icon="file-document-outline"
      label={t('mobile.route.qaime_open')}
      share={() => shareQaime(id)}
      failed={t('mobile.route.qaime_offline')}
      errorText={() => undefined}
    />
  );
}

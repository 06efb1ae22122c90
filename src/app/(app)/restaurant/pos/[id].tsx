import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { money, serverQty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import { type LineAction, OrderLine } from '@/workspaces/restaurant/order/line';
import { dueOf, isEditable, lastStepOf, lineActions, termsOf } from '@/workspaces/restaurant/order/rules';
import { Totals } from '@/workspaces/restaurant/order/totals';
import {
  acceptOrder,
  closeOrder,
  compLine,
  fetchOrderCard,
  finalizeStaffMeal,
  isUnsent,
  type RestaurantOrder,
  type RestaurantOrderLine,
  removeLine,
  sendToKitchen,
  useOrderSeen,
  voidLine,
} from '@/workspaces/restaurant/orders';
import { orderTitle } from '@/workspaces/restaurant/texts';

export default function OrderScreen() {
  const { id } = useParams<{ id: string }>();
  return <Card key={id} id={id} />;
}

const SENDS = { comp: compLine, void: voidLine };
type Asked = { action: keyof typeof SENDS; line: RestaurantOrderLine };

/** A guest's order: its dishes, what they cost, and the next step. */
function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose('/restaurant/pos');
  const discounts = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.discount'));
  const [asked, ask] = useState<Asked | null>(null);
  const record = useRecord(() => fetchOrderCard(id), { question: id, errorText: restErr, terms: termsOf });
  const { data, busy, act, refusal, refuse, setData } = record;
  // A dish that is given free or voided by now needs no reason any more: the page tells what has become of it.
  const line = data?.lines.find((one) => one.id === asked?.line.id);
  const isAsked = line && lineActions(data as RestaurantOrder, line, discounts).some((one) => one === asked?.action);
  // Else "send", pressed as soon as he is back, would be about dishes that don't show yet.
  useEffect(() => useOrderSeen.subscribe(({ order }) => order?.id === id && setData(order, id)), [id, setData]);
  useHeader({ title: record.data ? orderTitle(record.data) : t('mobile.rest2.pos.order') });

  const onAct = (action: LineAction, line: RestaurantOrderLine) =>
    action === 'remove' ? act('remove', () => removeLine(id, line.id)) : open({ action, line });
  const open = (next: Asked) => {
    refuse(null); // it is not about this one
    ask(next);
  };
  /** The sheet keeps the reason until that has succeeded. */
  const confirm = async (reason: string) => {
    if (!asked) return;
    const { action, line } = asked;
    await act(
      `${action} ${line.id}`,
      () => SENDS[action](id, line.id, reason),
      () => ask(null),
    );
  };
  return (
    <>
      <RecordPage
        record={record}
        foot={(order) =>
          lastStepOf(order) !== 'finished' && <NextSteps order={order} busy={busy} act={act} onDone={close} />
        }
      >
        {(order) => (
          <>
            {order.needs_acceptance && (
              <Panel fill="purple">
                <Text style={kit.text}>{t('mobile.rest2.pos.qr_pending')}</Text>
                <Button
                  label={t('mobile.rest2.pos.accept')}
                  busy={busy === 'accept'}
                  onPress={() => act('accept', () => acceptOrder(id))}
                />
              </Panel>
            )}
            <Panel
              gap={0}
              title={order.customer_name || t('mobile.rest2.pos.lines')}
              right={order.order_no && <Text style={kit.muted}>{order.order_no}</Text>}
            >
              {order.lines.length === 0 && <Text style={kit.muted}>{t('mobile.rest2.pos.empty_order')}</Text>}
              {order.lines.map((line, i) => (
                <OrderLine
                  key={line.id}
                  line={line}
                  first={i === 0}
                  actions={lineActions(order, line, discounts)}
                  onAct={onAct}
                />
              ))}
            </Panel>
            <Totals order={order} />
            {lastStepOf(order) === 'finished' && <Notice tone="grey" text={t('mobile.rest2.pos.closed_order')} />}
          </>
        )}
      </RecordPage>
      <TextSheet
        visible={isAsked === true}
        title={t(asked?.action === 'comp' ? 'mobile.rest2.pos.comp_title' : 'mobile.rest2.pos.void_title')}
        hint={asked ? `${serverQty(asked.line.qty)} × ${asked.line.name}` : undefined}
        label={t(asked?.action === 'comp' ? 'mobile.rest2.pos.comp_reason' : 'mobile.rest2.pos.void_reason')}
        confirm={t(asked?.action === 'comp' ? 'mobile.rest2.pos.comp' : 'mobile.rest2.pos.void')}
        cancel={t('mobile.ui.close')}
        danger={asked?.action === 'void'}
        busy={busy !== null}
        onSubmit={confirm}
        onClose={() => busy === null && ask(null)}
      >
        {refusal && <ErrorLine text={refusal} />}
      </TextSheet>
    </>
  );
}

type StepProps = Pick<ReturnType<typeof useRecord<RestaurantOrder>>, 'busy' | 'act'> & {
  order: RestaurantOrder;
  onDone: () => void;
};
/** What a waiter does all evening: always at hand, however many dishes the order has. */
function NextSteps(props: StepProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { bottom } = useSafeAreaInsets();
  const { order, busy, act } = props;
  const { id } = order;
  return (
    <View style={[kit.foot, { paddingBottom: Math.max(bottom, 12) }]}>
      {isEditable(order) && (
        <View style={s.buttons}>
          <Button
            leads
            look={order.lines.length > 0 ? 'soft' : 'fill'}
            size="l"
            icon="plus"
            label={t('mobile.rest2.pos.add_items')}
            onPress={() => router.navigate({ pathname: '/restaurant/pos/menu', params: { order: id } })}
            style={kit.fill}
          />
          <Button
            look={order.lines.some(isUnsent) ? 'fill' : 'line'}
            tone="orange"
            size="l"
            icon="chef-hat"
            label={t('mobile.rest2.pos.send')}
            busy={busy === 'send'}
            onPress={() => act('send', () => sendToKitchen(id))}
            style={kit.fill}
          />
        </View>
      )}
      <LastStep {...props} />
    </View>
  );
}

/** What ends the order: its payment, then its close. */
function LastStep({ order, busy, act, onDone }: StepProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = order;
  const step = lastStepOf(order);
  if (step === 'staff-meal') {
    return (
      <Button
        size="l"
        label={t('mobile.rest2.pos.finalize_staff_meal')}
        busy={busy === 'staff-meal'}
        onPress={() => act('staff-meal', () => finalizeStaffMeal(id), onDone)}
      />
    );
  }
  return (
    <View style={s.buttons}>
      {step !== 'close' && (
        <Button
          size="l"
          tone="green"
          icon="cash"
          label={`${t('mobile.rest2.pos.pay')} · ${money(Math.max(0, dueOf(order)))}`}
          onPress={() => router.navigate({ pathname: '/restaurant/pos/pay', params: { order: id } })}
          style={kit.fill}
        />
      )}
      {step !== 'pay' && (
        <Button
          size="l"
          tone="green"
          label={t('mobile.rest2.pos.close')}
          busy={busy === 'close'}
          onPress={() => act('close', () => closeOrder(id), onDone)}
          style={kit.fill}
        />
      )}
    </View>
  );
}

const s = StyleSheet.create({ buttons: { flexDirection: 'row', gap: 8 } });

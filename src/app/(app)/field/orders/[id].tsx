import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useAuthStore } from '@/core/session';
import { isConnected } from '@/platform/network';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { fmtDateTime } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Timeline } from '@/ui/timeline';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { deliver } from '@/workspaces/field/deliver';
import { askDeleteDraft } from '@/workspaces/field/order/deleteDraft';
import { DeliverSheet, type DeliveryChoice } from '@/workspaces/field/order/deliverSheet';
import { type DeliveryLimit, inManats, limitOf } from '@/workspaces/field/order/deliveryRules';
import { orderError } from '@/workspaces/field/order/errors';
import { flowSteps } from '@/workspaces/field/order/flow';
import { NotDeliveredSheet } from '@/workspaces/field/order/notDeliveredSheet';
import { useOrderFoot } from '@/workspaces/field/order/orderFoot';
import { OrderHead, OrderLines } from '@/workspaces/field/order/orderParts';
import { canDeleteDraft } from '@/workspaces/field/order/rules';
import { orderNotDelivered } from '@/workspaces/field/orders';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import {
  afterEdit,
  deleteDraftOrder,
  fetchSalesOrder,
  keptSalesOrder,
  sendDraftOrder,
} from '@/workspaces/sales/orders';
import { QueuedEdit } from '@/workspaces/sales/queuedEdit';

/** One order, and what the agent can do with it. */
export default function FieldOrderDetail() {
  const { id } = useParams<{ id: string }>();
  const record = useRecord<SalesOrder>(() => fetchSalesOrder(id), {
    question: id,
    copy: () => keptSalesOrder(id),
    errorText: orderError,
    terms: ({ total, lines }) => [total, lines?.map((line) => [line.product_id, line.qty])],
  });
  if (!record.data) return <PageState error={record.error} onRetry={() => record.reload()} />;
  return <OrderCard key={id} order={record.data} record={record} />;
}

type CardProps = { order: SalesOrder; record: ReturnType<typeof useRecord<SalesOrder>> };

function OrderCard({ order, record }: CardProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/field/orders');
  const claims = useAuthStore((s) => s.claims);
  const [sheet, setSheet] = useState<'deliver' | 'not_delivered' | null>(null);
  const [limit, setLimit] = useState<DeliveryLimit | null>(null);
  const [note, setNote] = useState<string | null>(null);
  const { busy, act, refuse } = record;
  const { id } = order;
  const total = inManats(order);
  useHeader({ title: order.doc_no ?? '' });
  useFocusEffect(
    useCallback(
      () => () => {
        setNote(null);
        setLimit(null); // what the customer has paid meanwhile may do
      },
      [],
    ),
  );

  const offline = async () => {
    if ((await isConnected().catch(() => null)) !== false) return false;
    refuse(t('mobile.deliver.need_net'));
    return true;
  };

  const onDeliver = async (choice: DeliveryChoice) => {
    setSheet(null);
    refuse(null);
    if (choice.kind === 'pay') {
      const paid = { amt: choice.amount.toFixed(2), method: choice.method };
      const params = { customer: order.customer_id, order: id, doc: order.doc_no ?? '', total: String(total), ...paid };
      try {
        await afterEdit(id); // the customer pays for the order as it will be
        router.navigate({ pathname: '/field/pay', params });
      } catch (e) {
        refuse(orderError(e));
        record.reload();
      }
      return;
    }
    if (await offline()) return;
    const give = async () => {
      try {
        return (await deliver(id)).order;
      } catch (e) {
        const asked = limitOf(e, total);
        if (!asked) throw e;
        setLimit(asked);
        setSheet('deliver');
        return null;
      }
    };
    await act('deliver', give, (given) => {
      if (!given) return;
      setLimit(null);
      setNote(t('mobile.deliver.done'));
    });
  };
  const onNotDelivered = async (reason: string, action: 'tomorrow' | 'cancel') => {
    const question = { title: t('mobile.deliver.nd_cancel_q'), message: reason, no: t('mobile.ui.cancel') };
    if (action === 'cancel' && !(await ask({ ...question, yes: t('mobile.deliver.nd_cancel'), danger: true }))) return;
    setSheet(null);
    if (await offline()) return;
    await act(
      'not_delivered',
      () => orderNotDelivered({ id, reason, action }),
      () => setNote(action === 'tomorrow' ? t('mobile.deliver.nd_moved') : null),
    );
  };
  const remove = async () => {
    if (await askDeleteDraft(order)) await act('delete', () => deleteDraftOrder(id), close);
  };

  const foot = useOrderFoot({
    order,
    busy: busy !== null,
    onDeliver: () => setSheet('deliver'),
    onNotDelivered: () => setSheet('not_delivered'),
    onSend: () => act('send', () => sendDraftOrder(id)),
  });
  const { not_delivered: missed, resubmitted_by_id } = order;
  return (
    <>
      <PageScroll
        error={record.refusal ?? record.error}
        refreshing={record.refreshing}
        onRefresh={() => record.reload(true)}
        foot={foot}
      >
        <OrderHead order={order} />
        <QueuedEdit orderId={id} onGone={record.reload} />
        {note && <Notice tone="green" icon="check-circle" text={note} />}
        {missed && !note && (
          <Notice
            tone="orange"
            icon="truck-remove-outline"
            text={t('mobile.deliver.nd_note', { date: fmtDateTime(missed.at), reason: missed.reason ?? '' })}
          />
        )}
        {order.status === 'rejected' && order.reject_reason && (
          <Notice tone="red" text={t('mobile.field.order_reject_reason', { reason: order.reject_reason })}>
            {resubmitted_by_id && (
              <Text style={kit.text}>{t('mobile.field.tl_resent', { doc: order.resubmitted_by_doc_no || '—' })}</Text>
            )}
          </Notice>
        )}
        <Panel title={t('mobile.field.order_steps')}>
          <Timeline joined steps={flowSteps(order)} />
        </Panel>
        <OrderLines order={order} />
        {canDeleteDraft(order, claims) && (
          <Button
            look="line"
            tone="red"
            icon="trash-can-outline"
            label={t('mobile.field.delete_draft')}
            busy={busy === 'delete'}
            onPress={remove}
          />
        )}
      </PageScroll>
      <DeliverSheet
        key={limit ? `least ${limit.min}` : 'free'}
        visible={sheet === 'deliver'}
        total={numberOf(total)}
        minPay={limit?.min ?? null}
        note={limit && `${t('mobile.deliver.limit_title')}. ${limit.note}`}
        onClose={() => setSheet(null)}
        onConfirm={onDeliver}
      />
      <NotDeliveredSheet
        visible={sheet === 'not_delivered'}
        busy={busy !== null}
        onClose={() => setSheet(null)}
        onDone={onNotDelivered}
      />
    </>
  );
}

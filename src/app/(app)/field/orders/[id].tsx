import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useAuthStore } from '@/core/session';
import { isConnected } from '@/platform/network';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { fmtDateTime } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Timeline } from '@/ui/timeline';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { deliver } from '@/workspaces/field/deliver';
import { askDeleteDraft } from '@/workspaces/field/order/deleteDraft';
import { DeliverSheet, type DeliveryChoice } from '@/workspaces/field/order/deliverSheet';
import { type DeliveryLimit, limitOf } from '@/workspaces/field/order/deliveryRules';
import { flowSteps } from '@/workspaces/field/order/flow';
import { NotDeliveredSheet } from '@/workspaces/field/order/notDeliveredSheet';
import { useOrderFoot } from '@/workspaces/field/order/orderFoot';
import { OrderHead, OrderLines } from '@/workspaces/field/order/orderParts';
import { canDeleteDraft } from '@/workspaces/field/order/rules';
import { orderNotDelivered } from '@/workspaces/field/orders';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { deleteDraftOrder, fetchSalesOrder, keptSalesOrder, sendDraftOrder } from '@/workspaces/sales/orders';
import { QueuedEdit } from '@/workspaces/sales/queuedEdit';

const ownText = (e: unknown) =>
  errorText(e, {
    keys: (code) => [code === 'insufficient_stock' ? 'mobile.deliver.stock_body' : ''],
    none: (failure) => (failure as Error).message,
  });

/** One order, and what the agent can do with it. */
export default function FieldOrderDetail() {
  const { id } = useParams<{ id: string }>();
  const order = useFresh(() => fetchSalesOrder(id), {
    question: id,
    copy: () => keptSalesOrder(id),
    errorText: ownText,
  });
  if (!order.data) return <PageState error={order.error} onRetry={order.reload} />;
  return <OrderCard key={id} order={order.data} record={order} />;
}

type Loaded = {
  error: string | null;
  refreshing: boolean;
  reload: (pull?: boolean) => Promise<void>;
  setData: (order: never) => void;
};

function OrderCard({ order, record }: { order: SalesOrder; record: Loaded }) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/field/orders');
  const claims = useAuthStore((s) => s.claims);
  const [sheet, setSheet] = useState<'deliver' | 'not_delivered' | null>(null);
  const [limit, setLimit] = useState<DeliveryLimit | null>(null);
  const [note, setNote] = useState<string | null>(null);
  const { busy, error, setError, run } = useAction(ownText);
  useHeader({ title: order.doc_no ?? '' });
  useFocusEffect(useCallback(() => () => setNote(null), []));

  const put = (next: SalesOrder | null) => {
    if (next?.lines) record.setData(next as never);
    return record.reload();
  };
  const act = (name: string, work: () => Promise<unknown>) =>
    run(name, async () => {
      try {
        await work();
      } catch (e) {
        record.reload(); // it may have gone through, or the order is no longer what the buttons say
        throw e;
      }
    });
  const offline = async () => {
    if ((await isConnected().catch(() => null)) !== false) return false;
    setError(t('mobile.deliver.need_net'));
    return true;
  };

  const onDeliver = async (choice: DeliveryChoice) => {
    setSheet(null);
    setError(null);
    if (choice.kind === 'pay') {
      const { customer_id: customer, id, doc_no, total } = order;
      const paid = { amt: choice.amount.toFixed(2), method: choice.method };
      const params = { customer, order: id, doc: doc_no ?? '', total: String(total), ...paid };
      return router.navigate({ pathname: '/field/pay', params });
    }
    if (await offline()) return;
    await act('deliver', async () => {
      try {
        const delivered = await deliver(order.id);
        setLimit(null);
        setNote(t('mobile.deliver.done'));
        await put(delivered.order);
      } catch (e) {
        const asked = limitOf(e, order.total);
        if (!asked) throw e;
        setLimit(asked);
        setSheet('deliver');
      }
    });
  };
  const onNotDelivered = async (reason: string, action: 'tomorrow' | 'cancel') => {
    const question = { title: t('mobile.deliver.nd_cancel_q'), message: reason, no: t('mobile.ui.cancel') };
    if (action === 'cancel' && !(await ask({ ...question, yes: t('mobile.deliver.nd_cancel'), danger: true }))) return;
    setSheet(null);
    if (await offline()) return;
    await act('not_delivered', async () => {
      const next = await orderNotDelivered({ id: order.id, reason, action });
      setNote(action === 'tomorrow' ? t('mobile.deliver.nd_moved') : null);
      await put(next);
    });
  };
  const send = () => act('send', async () => put(await sendDraftOrder(order.id)));
  const remove = async () => {
    if (!(await askDeleteDraft(order))) return;
    await act('delete', async () => {
      await deleteDraftOrder(order.id);
      close();
    });
  };

  const foot = useOrderFoot({
    order,
    busy: busy !== null,
    onDeliver: () => setSheet('deliver'),
    onNotDelivered: () => setSheet('not_delivered'),
    onSend: send,
  });
  const { not_delivered: missed, resubmitted_by_id } = order;
  return (
    <>
      <PageScroll refreshing={record.refreshing} onRefresh={() => record.reload(true)} foot={foot}>
        <OrderHead order={order} />
        <QueuedEdit orderId={order.id} onGone={record.reload} />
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
          <Timeline steps={flowSteps(order)} />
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
        {(error ?? record.error) && <ErrorLine text={error ?? record.error ?? ''} />}
      </PageScroll>
      <DeliverSheet
        key={limit ? `least ${limit.min}` : 'free'}
        visible={sheet === 'deliver'}
        total={numberOf(order.total)}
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

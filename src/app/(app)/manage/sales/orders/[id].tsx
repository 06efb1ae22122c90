import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { ListRow, SectionLabel } from '@/ui/rows';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { Sending } from '@/ui/working';
import { GiftApprovalBanner, GiftMarginPanel } from '@/workspaces/sales/gifts';
import { AttachmentsCard } from '@/workspaces/sales/order/attachments';
import { DeliveryChoice } from '@/workspaces/sales/order/delivery';
import { Decision, OrderDetails } from '@/workspaces/sales/order/details';
import { OrderDocuments } from '@/workspaces/sales/order/documents';
import { OrderHead, Shortages, SourceBanner } from '@/workspaces/sales/order/head';
import { OrderHistory } from '@/workspaces/sales/order/history';
import { OrderLines, OrderTotals } from '@/workspaces/sales/order/lines';
import { OrderActions } from '@/workspaces/sales/order/orderActions';
import { OrderProgress } from '@/workspaces/sales/order/progress';
import { isEditable, isField, isPortal } from '@/workspaces/sales/order/rules';
import { type OrderCard, useOrderCard } from '@/workspaces/sales/order/useOrderCard';
import { approveGifts } from '@/workspaces/sales/orders';
import { QueuedEdit } from '@/workspaces/sales/queuedEdit';

/** The office's card of a sales order, wherever it comes from. */
export default function OfficeOrderDetail() {
  const { id } = useParams<{ id: string }>();
  return <OfficeOrder key={id} id={id} />;
}

function OfficeOrder({ id }: { id: string }) {
  const { t } = useTranslation();
  const { card, record } = useOrderCard(id);
  useHeader({ title: card?.order.doc_no || t('mobile.sales2.order') });
  if (!card) return <PageState error={record.error} onRetry={record.reload} />;
  return (
    <PageScroll error={record.error} refreshing={record.refreshing} onRefresh={() => record.reload(true)}>
      <Sending value={record.sending}>
        <Blocks card={card} />
      </Sending>
    </PageScroll>
  );
}

function Blocks({ card }: { card: OrderCard }) {
  const { t } = useTranslation();
  const { order, rights, busy, act } = card;
  return (
    <>
      <OrderHead order={order} />
      <QueuedEdit orderId={order.id} onGone={card.reload} />
      <Shortages order={order} />
      <SourceBanner order={order} />
      <SectionLabel>{t(isField(order) ? 'mobile.sales2.type' : 'mobile.sales2.delivery_title')}</SectionLabel>
      <DeliveryChoice card={card} />
      <SectionLabel>{t(isPortal(order) ? 'mobile.sales2.progress_portal' : 'mobile.sales2.progress')}</SectionLabel>
      <OrderProgress card={card} />
      <Decision order={order} />
      <OrderActions card={card} />
      <SectionLabel>{t('mobile.sales2.details')}</SectionLabel>
      <OrderDetails order={order} />
      <LinkedSale card={card} />
      <SectionLabel>{t('mobile.sales2.lines')}</SectionLabel>
      <GiftApprovalBanner
        state={order.gift_approval}
        approvedBy={order.gift_approved_by_name}
        canApprove={rights.approveGifts}
        busy={busy === 'gifts'}
        onApprove={() => act('gifts', () => approveGifts(order.id))}
      />
      <OrderLines order={order} />
      <OrderTotals order={order} />
      <GiftMarginPanel gifts={order.gifts} />
      <SectionLabel>{t('mobile.sales2.documents')}</SectionLabel>
      <OrderDocuments order={order} />
      <AttachmentsCard
        orderId={order.id}
        attachments={order.attachments ?? []}
        editable={isEditable(order, rights)}
        onChange={card.reload}
      />
      <SectionLabel>{t('mobile.sales2.history')}</SectionLabel>
      <OrderHistory order={order} />
    </>
  );
}

/** The sale that the order has become, and the way to take goods back from it. */
function LinkedSale({ card: { order, rights } }: { card: OrderCard }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { completed_sale_id: sale, customer_id: customer } = order;
  if (!sale) return null;
  return (
    <>
      <ListRow
        icon="receipt-text-outline"
        tint="teal"
        title={order.completed_sale_doc_no || t('mobile.sales2.sale')}
        subtitle={t('mobile.sales2.linked_sale')}
        onPress={() => router.navigate({ pathname: '/manage/sales/[id]', params: { id: sale } })}
      />
      {!isPortal(order) && rights.returnGoods && (
        <Button
          look="soft"
          icon="keyboard-return"
          label={t('mobile.sales2.return_goods')}
          leads
          onPress={() => router.navigate({ pathname: '/field/return', params: { customer, sale } })}
        />
      )}
    </>
  );
}

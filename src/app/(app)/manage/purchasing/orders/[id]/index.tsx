import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { sharePdf } from '@/core/files';
import { pathId } from '@/core/paths';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask, tell } from '@/ui/dialog';
import { FooterButton } from '@/ui/formScreen';
import { RecordPage } from '@/ui/recordPage';
import { MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { purErr } from '@/workspaces/purchasing/errors';
import { settleExtraCosts } from '@/workspaces/purchasing/extraCosts';
import { DebtCard, OrderHead, OrderLines, PaymentCard } from '@/workspaces/purchasing/order/facts';
import { noInvoiceReason, offersOf } from '@/workspaces/purchasing/order/offers';
import {
  cancelPurchaseOrder,
  completePurchaseOrder,
  confirmPurchaseOrder,
  fetchInvoiceLater,
  fetchPOLanded,
  fetchPurchaseOrder,
  settlePOPayment,
} from '@/workspaces/purchasing/orders';
import { settleReceipt } from '@/workspaces/purchasing/receipt';

const load = async (id: string) => {
  await Promise.all([settlePOPayment(id), settleReceipt(id), settleExtraCosts(id)]);
  const [order, landed, later] = await Promise.all([
    fetchPurchaseOrder(id),
    fetchPOLanded(id).catch(() => null),
    fetchInvoiceLater(),
  ]);
  return { order, landed, later };
};
const CALLS = { confirm: confirmPurchaseOrder, complete: completePurchaseOrder, cancel: cancelPurchaseOrder };
const failed = (e: unknown, action?: string) =>
  purErr(e, action, action ? 'mobile.ui.unknown_error' : 'mobile.purchasing.po_couldnt_load');

export default function PurchaseOrderDetailScreen() {
  const { id } = useParams<{ id: string }>();
  return <Order key={id} id={id} />;
}

function Order({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const record = useRecord(() => load(id), {
    errorText: failed,
    title: t('mobile.purchasing.po_action_failed'),
    terms: ({ order }) => {
      const { supplier_id, location_id, total, lines } = order;
      return [supplier_id, location_id, total, lines.map(({ product_id, qty }) => [product_id, qty])];
    },
  });
  const rights = {
    write: hasPerm(claims, 'po.write'),
    approve: hasPerm(claims, 'po.approve'),
    pay: hasPerm(claims, 'ap.write'),
    invoice: hasPerm(claims, 'accounting.post', 'ap.write'),
  };
  const act = async (name: 'confirm' | 'complete' | 'cancel') => {
    const questions = {
      confirm: {
        title: t('mobile.purchasing.po_confirm_q'),
        message: t('mobile.purchasing.po_confirm_q_msg'),
        yes: t('mobile.purchasing.po_confirm'),
      },
      complete: {
        title: t('mobile.pur2.po.complete_q'),
        message: t('mobile.pur2.po.complete_q_msg'),
        yes: t('mobile.pur2.po.complete'),
      },
      cancel: {
        title: t('mobile.purchasing.po_cancel_q'),
        message: t('mobile.purchasing.po_cancel_q_msg'),
        yes: t('mobile.purchasing.po_cancel'),
        danger: true,
      },
    };
    if (await ask({ ...questions[name], no: t('mobile.ui.cancel') })) await record.act(name, () => CALLS[name](id));
  };
  const go = (step: 'edit' | 'events' | 'extra-costs' | 'pay' | 'receive', payable?: string) =>
    router.navigate({ pathname: `/manage/purchasing/orders/[id]/${step}`, params: { id, payable } });
  return (
    <RecordPage
      record={record}
      foot={({ order, later }) => {
        const can = offersOf(order, rights, later);
        const next = can.confirm
          ? { label: t('mobile.purchasing.po_confirm'), onPress: () => act('confirm') }
          : can.receive
            ? { label: t('landed.save_receive'), onPress: () => go('receive'), leads: true }
            : can.pay
              ? { label: t('mobile.pur2.po.pay'), onPress: () => go('pay'), leads: true }
              : null;
        const cancel = { label: t('mobile.purchasing.po_cancel'), onPress: () => act('cancel'), danger: true };
        if (!next && !can.change) return null;
        return (
          <FooterButton
            {...(next ?? cancel)}
            busy={record.busy !== null}
            secondaryLabel={cancel.label}
            onSecondary={next && can.change ? cancel.onPress : undefined}
          />
        );
      }}
    >
      {({ order, landed, later }) => {
        const can = offersOf(order, rights, later);
        const reason = rights.invoice && !can.invoice ? noInvoiceReason(order, later) : null;
        const share = () =>
          sharePdf(`/purchase-orders/${pathId(id)}/pdf`, `purchase-order-${order.doc_no ?? id}.pdf`).catch((e) =>
            tell(t('mobile.pur2.po.pdf_failed'), failed(e, 'pdf')),
          );
        return (
          <>
            <OrderHead order={order} />
            {landed && landed.debts.length > 0 && <SectionLabel>{t('landed.who_we_owe')}</SectionLabel>}
            {landed?.debts.map((debt) => (
              <DebtCard
                key={debt.payable_id}
                debt={debt}
                onPay={can.pay ? () => go('pay', debt.payable_id) : undefined}
              />
            ))}
            <OrderLines order={order} />
            {landed && landed.payments.length > 0 && <SectionLabel>{t('mobile.pur2.po.payments')}</SectionLabel>}
            {landed?.payments.map((payment) => (
              <PaymentCard key={payment.id} payment={payment} />
            ))}
            <SectionLabel>{t('mobile.pur2.po.more')}</SectionLabel>
            <MenuGroup>
              <MenuRow first icon="file-pdf-box" tint="red" title={t('mobile.pur2.po.share_pdf')} onPress={share} />
              <MenuRow
                icon="history"
                tint="blue"
                title={t('mobile.pur2.po.history')}
                subtitle={t('mobile.pur2.po.history_sub')}
                subLines={2}
                onPress={() => go('events')}
              />
              {can.change && (
                <MenuRow
                  icon="pencil-outline"
                  tint="purple"
                  title={t('mobile.pur2.po.edit')}
                  onPress={() => go('edit')}
                />
              )}
              {can.pay && (can.confirm || can.receive) && (
                <MenuRow icon="cash-minus" tint="orange" title={t('mobile.pur2.po.pay')} onPress={() => go('pay')} />
              )}
              {can.giveBack && (
                <MenuRow
                  icon="keyboard-return"
                  tint="teal"
                  title={t('mobile.pur2.po.return')}
                  subtitle={t('mobile.pur2.po.return_sub')}
                  lines={2}
                  subLines={2}
                  onPress={() =>
                    router.navigate({
                      pathname: '/manage/purchasing/returns/new',
                      params: order.doc_no ? { po_no: order.doc_no } : {},
                    })
                  }
                />
              )}
              {can.costs && (
                <MenuRow
                  icon="truck-plus-outline"
                  tint="orange"
                  title={t('mobile.pur2.po.extra_costs')}
                  onPress={() => go('extra-costs')}
                />
              )}
              {can.invoice && (
                <MenuRow
                  icon="file-document-edit-outline"
                  tint="blue"
                  title={t('mobile.pur2.po.supplier_invoice')}
                  onPress={() =>
                    router.navigate({
                      pathname: '/manage/finance/supplier-invoices/[id]',
                      params: { id: 'new', po: id },
                    })
                  }
                />
              )}
              {reason && (
                <MenuRow
                  icon="file-document-edit-outline"
                  tint="grey"
                  title={t('mobile.pur2.po.supplier_invoice')}
                  subtitle={t(`mobile.pur2.po.${reason}`)}
                  subLines={2}
                  disabled
                />
              )}
              {can.complete && (
                <MenuRow
                  icon="check-decagram-outline"
                  tint="green"
                  title={t('mobile.pur2.po.complete')}
                  subtitle={t('mobile.pur2.po.complete_sub')}
                  subLines={2}
                  disabled={record.busy !== null}
                  onPress={() => act('complete')}
                />
              )}
            </MenuGroup>
          </>
        );
      }}
    </RecordPage>
  );
}

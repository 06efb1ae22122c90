import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { Note } from '@/ui/cards';
import { ask } from '@/ui/dialog';
import { Panel } from '@/ui/panel';
import { TextSheet } from '@/ui/textSheet';
import { useClose } from '@/ui/useClose';
import { amountsOf } from '../orderAmounts';
import {
  acceptOrder,
  advanceOrder,
  approveOrder,
  cancelOrder,
  completeOrder,
  deleteDraftOrder,
  rejectOrder,
  sendDraftOrder,
} from '../orders';
import { actionsOf, type OrderAction, type Tender } from './actions';
import { InternalCreditForm, PartnerCreditForm } from './creditForms';
import { PayDeskField, usePayDesk } from './payDesk';
import { awaitsDecision, isEditable, isOpen, isPortal } from './rules';
import type { OrderCard } from './useOrderCard';

/** The steps that the server takes without asking anything. */
const STEPS: Record<string, (id: string) => Promise<unknown>> = {
  confirm: sendDraftOrder,
  accept: acceptOrder,
  approve: approveOrder,
  prep: (id) => advanceOrder(id, 'preparing'),
  ready: (id) => advanceOrder(id, 'ready'),
};

type Props = { card: OrderCard; changing: boolean; onChange: () => void };

/** What can be done with the order now, the likeliest first. */
export function ActionPanel({ card, changing, onChange }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { order, rights, busy, act } = card;
  const desk = usePayDesk(card);
  const [credit, setCredit] = useState<string | null>(null);
  const [rejecting, setRejecting] = useState(false);
  const close = useClose('/manage/sales/orders');

  const { main: next, extras, gives } = actionsOf(order, rights);
  const main = changing ? undefined : next; // it would accept the order without the quantities that are being typed
  const rejects = rights.approve && (awaitsDecision(order) || order.status === 'awaiting_customer');
  const edits = isEditable(order, rights);
  const deletes = rights.deleteDraft && order.status === 'draft';
  const cancels = rights.decide && isOpen(order);
  if (!main && extras.length === 0 && !rejects && !edits && !deletes && !cancels) return null;

  const complete = async (tender: Tender, title: string) => {
    const message = t('mobile.sales2.complete_q', { total: amountsOf(order)(order.total) });
    if (!(await ask({ title, message, yes: t('mobile.sales2.complete_yes') }))) return;
    await act('complete', () => completeOrder(order.id, tender, desk.id));
  };
  const start = ({ key, label, tender }: OrderAction) => {
    if (tender) return complete(tender, t(label));
    if (key === 'change') return onChange();
    if (key in STEPS) return act(key, () => STEPS[key](order.id));
    setCredit(key);
  };
  const cancel = async () => {
    const question = { title: t('mobile.sales2.cancel_q'), no: t('mobile.sales2.keep') };
    if (!(await ask({ ...question, yes: t('mobile.sales2.cancel_yes'), danger: true }))) return;
    await act('cancel', () => cancelOrder(order.id));
  };
  /** A draft leaves no order behind to come back to. */
  const remove = async () => {
    const yes = t('mobile.sales2.delete_draft');
    if (await ask({ title: t('mobile.sales2.delete_draft_q'), yes, danger: true }))
      await act('delete', () => deleteDraftOrder(order.id), close);
  };
  const edit = () => {
    const params = { customer: order.customer_id, name: order.customer_name ?? '', edit: order.id };
    router.navigate({ pathname: '/field/order', params });
  };
  const button = (action: OrderAction, look: 'fill' | 'soft', tone: 'purple' | 'green' = 'purple') => {
    const { key, label, lead, settles, tender } = action;
    const text = lead ? `${t(lead)}: ${t(label)}` : t(label);
    return (
      <Button
        key={key}
        look={look}
        tone={tone}
        label={settles ? `✓ ${text}` : text}
        disabled={tender !== undefined && tender !== 'credit' && !desk.answered}
        busy={busy === key || (tender !== undefined && look === 'fill' && busy === 'complete')}
        onPress={() => start(action)}
      />
    );
  };
  const Form = credit === 'pcredit' ? PartnerCreditForm : InternalCreditForm;
  return (
    <Panel>
      {gives && <PayDeskField desk={desk} />}
      {gives && credit && <Form card={card} desk={desk} onClose={() => setCredit(null)} />}
      {main && button(main, 'fill', main.green ? 'green' : 'purple')}
      {extras.map((action) => button(action, 'soft'))}
      {rejects && (
        <Button look="line" tone="red" label={t('mobile.sales2.reject_btn')} onPress={() => setRejecting(true)} />
      )}
      {edits && <Button look="soft" icon="pencil-outline" label={t('common.edit')} onPress={edit} />}
      {isPortal(order) && awaitsDecision(order) && <Note>{t('mobile.sales2.notify_hint')}</Note>}
      {deletes && (
        <Button
          look="line"
          tone="red"
          icon="trash-can-outline"
          label={t('mobile.sales2.delete_draft')}
          busy={busy === 'delete'}
          onPress={remove}
        />
      )}
      {cancels && (
        <Button
          look="line"
          tone="red"
          label={t('mobile.sales2.cancel_order')}
          busy={busy === 'cancel'}
          onPress={cancel}
        />
      )}
      <TextSheet
        visible={rejecting && rejects}
        title={t('mobile.sales2.reject_btn')}
        placeholder={t('mobile.sales2.reject_ph')}
        confirm={t('mobile.sales2.reject_send')}
        danger
        busy={busy === 'reject'}
        onSubmit={(reason) =>
          act(
            'reject',
            () => rejectOrder(order.id, reason),
            () => setRejecting(false),
          )
        }
        onClose={() => setRejecting(false)}
        max={500}
      />
    </Panel>
  );
}

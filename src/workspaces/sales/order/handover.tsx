import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { Note } from '@/ui/cards';
import { joined } from '@/ui/format';
import { SelectField } from '@/ui/picker';
import { TextSheet } from '@/ui/textSheet';
import { fetchHandoverExpeditors, handoverOrder, resetHandover } from '../orders';
import { isField } from './rules';
import { type OrderCard, useBeside } from './useOrderCard';

/** Gives the goods to an agent, first of all to the one who took the order. */
export function HandoverForm({ card }: { card: OrderCard }) {
  const { t } = useTranslation();
  const { order, busy, act } = card;
  const { data } = useBeside(order, () => fetchHandoverExpeditors(order.customer_id));
  const [picked, setPicked] = useState<string | null>(null);
  const agents = data ?? [];
  const taker = isField(order) ? order.created_by : null;
  const agent = [picked, taker].find((id) => agents.some((one) => one.id === id));
  const give = async () => {
    if (agent) await act('handover', () => handoverOrder(order.id, agent));
  };
  return (
    <>
      <SelectField
        title={t('mobile.sales2.ho_expeditor')}
        captioned
        icon="account-outline"
        placeholder={t('mobile.sales2.ho_pick')}
        options={agents.map(({ id, name, assigned }) => ({
          id,
          label: joined(name, assigned && t('mobile.sales2.ho_assigned')),
        }))}
        selectedId={agent}
        onSelect={setPicked}
      />
      <Button
        icon="truck-outline"
        label={t('mobile.sales2.ho_give')}
        disabled={!agent}
        busy={busy === 'handover'}
        onPress={give}
      />
      <Note>{t('mobile.sales2.ho_stock_note')}</Note>
    </>
  );
}

/** Takes the goods back from the agent. */
export function HandoverReset({ card }: { card: OrderCard }) {
  const { t } = useTranslation();
  const { order, busy, act } = card;
  const [asking, setAsking] = useState(false);
  const received = order.status === 'expeditor_received';
  const title = t(received ? 'mobile.sales2.ho_reset_received' : 'mobile.sales2.ho_reset_handover');
  return (
    <>
      <Button look="soft" icon="undo-variant" label={title} busy={busy === 'reset'} onPress={() => setAsking(true)} />
      <TextSheet
        visible={asking}
        title={title}
        placeholder={t('mobile.sales2.ho_reset_reason')}
        confirm={t('mobile.sales2.ho_reset')}
        danger
        busy={busy === 'reset'}
        onSubmit={(reason) =>
          act(
            'reset',
            () => resetHandover(order.id, reason),
            () => setAsking(false),
          )
        }
        onClose={() => setAsking(false)}
        max={500}
      />
    </>
  );
}

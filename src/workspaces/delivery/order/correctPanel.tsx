import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { useRecord } from '@/ui/useRecord';
import { correctOrder, type OfficeOrder } from '../orders';
import { useDeliveryText } from '../text';

type Payment = 'cash' | 'card';
/** Both ways of payment stay as they were when the button was pressed, whatever the order shows by now. */
type Chosen = { delivered: string | null } & (
  | { action: 'payment'; from: Payment | null; to: Payment }
  | { action: 'reverse' }
);
type Acts = Pick<ReturnType<typeof useRecord<OfficeOrder>>, 'act' | 'busy' | 'refusal' | 'refuse'>;

/** What is being put right of a delivery. It is over once the order shows it, also after a lost answer. */
export function useCorrection(order: OfficeOrder, acts: Acts) {
  const [chosen, choose] = useState<Chosen | null>(null);
  const stands =
    chosen !== null &&
    order.correctable &&
    order.delivered_at === chosen.delivered &&
    (chosen.action === 'reverse' || order.paid_with === chosen.from);
  return { ...acts, open: stands ? chosen : null, choose };
}

type Props = { order: OfficeOrder; correction: ReturnType<typeof useCorrection> };

/** Puts right what was booked with a delivery: how it was paid, or that it took place at all. */
export function CorrectPanel({ order, correction }: Props) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const { open, choose, act, busy, refusal, refuse } = correction;
  const [reason, setReason] = useState('');
  const why = reason.trim();

  if (!open) {
    const { paid_with: from, delivered_at: delivered } = order;
    const to = from === 'cash' ? 'card' : 'cash';
    const start = (chosen: Chosen) => {
      refuse(null);
      choose(chosen);
    };
    return (
      <Panel title={dl('correct_title')}>
        {order.payment_type !== 'prepaid' && (
          <Button
            look="soft"
            label={dl('correct_payment', { to: dl(`pay_${to}`) })}
            onPress={() => start({ action: 'payment', from, to, delivered })}
          />
        )}
        <Button
          look="soft"
          tone="red"
          label={dl('correct_reverse')}
          onPress={() => start({ action: 'reverse', delivered })}
        />
      </Panel>
    );
  }
  const hint =
    open.action === 'payment'
      ? dl('correct_payment_hint', { from: dl(`pay_${open.from ?? 'credit'}`), to: dl(`pay_${open.to}`) })
      : dl('correct_reverse_hint');
  const save = async () => {
    const { action } = open;
    const question = { title: dl('correct_reverse'), message: hint, yes: dl('correct_save'), no: t('common.cancel') };
    if (action === 'reverse' && !(await ask({ ...question, danger: true }))) return;
    const change = action === 'payment' ? { action, payment: open.to, reason: why } : { action, reason: why };
    await act(
      'correct',
      () => correctOrder(order.id, change),
      () => {
        choose(null);
        setReason('');
      },
    );
  };
  return (
    <Panel title={dl('correct_title')}>
      <Text style={kit.text}>{hint}</Text>
      <Field
        accessibilityLabel={dl('correct_reason')}
        placeholder={dl('correct_reason')}
        value={reason}
        onChangeText={setReason}
        editable={busy === null}
        maxLength={500}
      />
      {refusal && <Notice tone="red" text={refusal} />}
      <Button label={dl('correct_save')} busy={busy === 'correct'} disabled={!why} onPress={save} />
      <Button
        look="line"
        label={t('common.close')}
        onPress={() => {
          choose(null);
          refuse(null);
        }}
      />
    </Panel>
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { correctOrder, type OfficeOrder } from '../orders';
import { deliveryError, useDeliveryText } from '../text';

type Props = { order: OfficeOrder; onDone: (order: OfficeOrder) => void };

/** Puts right what was booked with a delivery: how it was paid, or that it took place at all. */
export function CorrectPanel({ order, onDone }: Props) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const [action, setAction] = useState<'payment' | 'reverse' | null>(null);
  const [reason, setReason] = useState('');
  const { busy, error, setError, run } = useAction(deliveryError);
  const payment = order.paid_with === 'cash' ? 'card' : 'cash';
  const why = reason.trim();

  if (!action) {
    return (
      <Panel title={dl('correct_title')}>
        {order.payment_type !== 'prepaid' && (
          <Button
            look="soft"
            label={dl('correct_payment', { to: dl(`pay_${payment}`) })}
            onPress={() => setAction('payment')}
          />
        )}
        <Button look="soft" tone="red" label={dl('correct_reverse')} onPress={() => setAction('reverse')} />
      </Panel>
    );
  }
  const hint =
    action === 'payment'
      ? dl('correct_payment_hint', { from: dl(`pay_${order.paid_with}`), to: dl(`pay_${payment}`) })
      : dl('correct_reverse_hint');
  const save = async () => {
    const question = { title: dl('correct_reverse'), message: hint, yes: dl('correct_save'), no: t('common.cancel') };
    if (action === 'reverse' && !(await ask({ ...question, danger: true }))) return;
    await run('save', async () => {
      const change = action === 'payment' ? ({ action, payment, reason: why } as const) : { action, reason: why };
      const answer = await correctOrder(order.id, change);
      if (answer) onDone(answer);
      setAction(null);
      setReason('');
    });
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
      {error && <Notice tone="red" text={error} />}
      <Button label={dl('correct_save')} busy={busy !== null} disabled={!why} onPress={save} />
      <Button
        look="line"
        label={t('common.close')}
        onPress={() => {
          setAction(null);
          setError(null);
        }}
      />
    </Panel>
  );
}

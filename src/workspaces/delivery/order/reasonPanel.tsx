import { useState } from 'react';
import { Button } from '@/ui/button';
import { ChoiceChips, Field } from '@/ui/form';
import { Panel } from '@/ui/panel';
import { Sending } from '@/ui/working';
import { CANCEL_REASONS, RETURN_REASONS } from '../status';
import { useDeliveryText } from '../text';

type Props = {
  status: 'returned' | 'cancelled';
  busy: boolean;
  onConfirm: (reason: string) => Promise<unknown>;
  onClose: () => void;
};

/** Why an order comes back or is given up. The server keeps the reason as a text. */
export function ReasonPanel({ status, busy, onConfirm, onClose }: Props) {
  const { dl } = useDeliveryText();
  const [code, setCode] = useState<string | null>(null);
  const [text, setText] = useState('');
  const returns = status === 'returned';
  const reason = code === 'other' ? text.trim() : code ? dl(`reason_${code}`) : '';
  return (
    <Panel title={dl(returns ? 'return_reason' : 'cancel_reason')}>
      <Sending value={busy}>
        <ChoiceChips<string>
          options={returns ? RETURN_REASONS : CANCEL_REASONS}
          selected={code}
          onSelect={(chosen) => {
            setCode(chosen);
            setText('');
          }}
          labelOf={(one) => dl(`reason_${one}`)}
        />
        {code === 'other' && (
          <Field
            accessibilityLabel={dl('reason_other_ph')}
            placeholder={dl('reason_other_ph')}
            value={text}
            onChangeText={setText}
            maxLength={500}
          />
        )}
      </Sending>
      <Button label={dl('confirm')} busy={busy} disabled={!reason} onPress={() => onConfirm(reason)} />
      <Button look="line" label={dl('cancel')} onPress={onClose} />
    </Panel>
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { fmtTime, joined, money } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useRowAction } from '@/ui/useRecord';
import { type CashTransfer, decideCash, xferErr } from '../kassa';

type Props = { transfer: CashTransfer; reload: () => unknown };

/** Money that waits for the agent to count it. */
export function IncomingCard({ transfer, reload }: Props) {
  const { from, amount, doc_no, created_at, note } = transfer;
  const { t } = useTranslation();
  const [asking, setAsking] = useState(false);
  const [reason, setReason] = useState('');
  const { busy, refusal, refuse, act } = useRowAction(reload, { title: from.name, errorText: xferErr, row: transfer });

  const reject = () => {
    if (!asking) return setAsking(true);
    if (reason.trim().length < 3) return refuse(t('mobile.xfer.reason_needed'));
    return act('reject', () => decideCash({ transfer, action: 'reject', reason: reason.trim() }));
  };
  const close = () => {
    setAsking(false);
    refuse(null);
  };
  return (
    <Panel fill="blue">
      <Text style={kit.strong}>{t('mobile.xfer.in_money', { from: from.name, amount: money(amount) })}</Text>
      <Text style={kit.muted}>{joined(doc_no, fmtTime(created_at), note)}</Text>
      {asking && (
        <Field
          accessibilityLabel={t('mobile.xfer.reason_ph')}
          placeholder={t('mobile.xfer.reason_ph')}
          value={reason}
          onChangeText={setReason}
          editable={!busy}
          autoFocus
        />
      )}
      {refusal && <ErrorLine text={refusal} />}
      <View style={kit.row}>
        <Button
          label={t('mobile.xfer.reject')}
          look="line"
          tone="red"
          busy={busy === 'reject'}
          disabled={busy !== null}
          onPress={reject}
          style={kit.fill}
        />
        {asking ? (
          <Button label={t('mobile.xfer.back')} look="soft" disabled={busy !== null} onPress={close} style={kit.fill} />
        ) : (
          <Button
            label={t('mobile.xfer.accept')}
            busy={busy === 'accept'}
            spin="label"
            onPress={() => act('accept', () => decideCash({ transfer, action: 'accept' }))}
            style={kit.fill}
          />
        )}
      </View>
    </Panel>
  );
}

/** Money that the agent has sent and nobody has taken yet. */
export function OutgoingCard({ transfer, reload }: Props) {
  const { to, amount, created_at } = transfer;
  const { t } = useTranslation();
  const { busy, act } = useRowAction(reload, { title: to.name, errorText: xferErr, row: transfer });
  const cancel = async () => {
    const sure = await ask({
      title: t('mobile.xfer.cancel_q'),
      message: t('mobile.xfer.cancel_q_sub', { amount: money(amount), to: to.name }),
      no: t('mobile.xfer.back'),
      yes: t('mobile.xfer.cancel_send'),
      danger: true,
    });
    if (sure) await act('cancel', () => decideCash({ transfer, action: 'cancel' }));
  };
  return (
    <Panel fill="orange">
      <Text style={kit.strong}>{t('mobile.xfer.waiting')}</Text>
      <Text style={kit.text}>{joined(`${money(amount)} → ${to.name}`, fmtTime(created_at))}</Text>
      <Button
        label={t('mobile.xfer.cancel_send')}
        look="line"
        tone="red"
        size="s"
        busy={busy !== null}
        onPress={cancel}
      />
    </Panel>
  );
}

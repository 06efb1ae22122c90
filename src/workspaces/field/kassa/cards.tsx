import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { UnsureError } from '@/core/sendOnce';
import { Button } from '@/ui/button';
import { ask, tell } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { fmtTime, joined, money } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { type CashTransfer, type Decision, decideCash, xferErr } from '../kassa';

type Props = { transfer: CashTransfer; onDecided: () => Promise<void> };

/** What is shown is read again after a decision, and also when nobody knows whether it has arrived. */
async function decide({ transfer, onDecided }: Props, action: Decision, reason?: string) {
  try {
    await decideCash({ transfer, action, reason });
  } catch (e) {
    const isDecided = e instanceof ApiError && e.status === 409; // the other side was quicker: this card goes
    if (isDecided) tell(xferErr(e));
    if (isDecided || e instanceof UnsureError) await onDecided();
    if (isDecided) return;
    throw e;
  }
  await onDecided();
}

/** Money that waits for the agent to count it. */
export function IncomingCard(props: Props) {
  const { from, amount, doc_no, created_at, note } = props.transfer;
  const { t } = useTranslation();
  const [asking, setAsking] = useState(false);
  const [reason, setReason] = useState('');
  const { busy, error, setError, run } = useAction(xferErr);

  const reject = () => {
    if (!asking) return setAsking(true);
    if (reason.trim().length < 3) return setError(t('mobile.xfer.reason_needed'));
    return run('reject', () => decide(props, 'reject', reason.trim()));
  };
  const close = () => {
    setAsking(false);
    setError(null);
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
      {error && <ErrorLine text={error} />}
      <View style={kit.row}>
        <Button
          label={t('mobile.xfer.reject')}
          look="line"
          tone="red"
          busy={busy === 'reject'}
          onPress={reject}
          style={kit.fill}
        />
        {asking ? (
          <Button label={t('mobile.xfer.back')} look="soft" onPress={close} style={kit.fill} />
        ) : (
          <Button
            label={t('mobile.xfer.accept')}
            busy={busy === 'accept'}
            spin="label"
            onPress={() => run('accept', () => decide(props, 'accept'))}
            style={kit.fill}
          />
        )}
      </View>
    </Panel>
  );
}

/** Money that the agent has sent and nobody has taken yet. */
export function OutgoingCard(props: Props) {
  const { to, amount, created_at } = props.transfer;
  const { t } = useTranslation();
  const { busy, run } = useAction();
  const cancel = async () => {
    const sure = await ask({
      title: t('mobile.xfer.cancel_q'),
      message: t('mobile.xfer.cancel_q_sub', { amount: money(amount), to: to.name }),
      no: t('mobile.xfer.back'),
      yes: t('mobile.xfer.cancel_send'),
      danger: true,
    });
    if (!sure) return;
    await run('cancel', () => decide(props, 'cancel').catch((e) => tell(xferErr(e))));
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

import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { ResultPage } from '@/ui/resultPage';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useClose } from '@/ui/useClose';
import { useRecord } from '@/ui/useRecord';
import { decideCash, xferErr } from '../kassa';

type Place = { id: string; name: string };
export type SentCashProps = { id: string; amount: number; from: Place; to: Place; left: number; created_at: string };

/** Money that is on its way, and the last chance to keep it. */
export function SentCash({ id, amount, from, to, left, created_at }: SentCashProps) {
  const { t } = useTranslation();
  const close = useClose('/field/kassa');
  const { busy, act } = useRecord(null, { title: to.name, errorText: xferErr });
  const transfer = { id, from, to, amount, created_at };
  const cancel = () => act('cancel', () => decideCash({ transfer, action: 'cancel' }), close);
  return (
    <ResultPage
      icon="clock-outline"
      tone="orange"
      title={t('mobile.xfer.sent_title', { amount: money(amount) })}
      lines={[t('mobile.xfer.sent_sub', { to: to.name })]}
      closeLabel={t('mobile.xfer.back_to_kassa')}
      onClose={close}
    >
      <Panel gap={4}>
        <Pair label={t('mobile.xfer.from')} value={from.name} />
        <Pair label={t('mobile.xfer.to')} value={to.name} line="above" />
        <Pair
          label={t('mobile.xfer.status')}
          value={t('mobile.xfer.waiting')}
          color={TINT.orange.fg}
          bold="value"
          line="above"
        />
        <Pair label={t('mobile.xfer.left')} value={money(left)} line="above" />
      </Panel>
      <Text style={kit.muted}>{t('mobile.xfer.cancel_hint')}</Text>
      <Button
        label={t('mobile.xfer.cancel_send')}
        look="line"
        tone="red"
        size="l"
        busy={busy !== null}
        onPress={cancel}
      />
    </ResultPage>
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { UnsureError } from '@/core/sendOnce';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { money, qty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { dec, dotted, numberOf, roundMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { type CloseDayResult, type CourierCashState, canClose, closeCourierDay } from './cash';
import { DeskField } from './deskField';
import { useDeliveryText } from './text';

export const useClosedText = () => {
  const { dl } = useDeliveryText();
  return ({ expected, received, cash_on_hand, restocked_orders: n }: CloseDayResult) =>
    dl(n === null ? 'closed_found' : 'closed_msg', {
      expected: money(expected),
      received: money(received),
      left: money(cash_on_hand),
      n,
    });
};

/** What was sent before is booked, so that the sum typed now is out of date. */
export const isEarlier = (e: unknown) => e instanceof UnsureError && e.reason === 'earlier';

type ReceivedProps = { value: string; onChange: (text: string) => void; placeholder?: string };

/** How much the courier has brought. A minus stays, to be marked. */
export function ReceivedField(field: ReceivedProps) {
  const { dl } = useDeliveryText();
  const isBad = (text: string) => text.trim() !== '' && !canClose(text);
  return <MoneyField label={dl('cash_received')} minus isBad={isBad} {...field} />;
}

type Props = {
  id: string;
  state: CourierCashState;
  record: Pick<ReturnType<typeof useRecord<CourierCashState>>, 'act' | 'busy' | 'sending'>;
};

/** Takes over what the courier has brought. */
export function CloseForm({ id, state, record }: Props) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const closedText = useClosedText();
  const [typed, setTyped] = useState<string | null>(null); // untouched: what he holds now
  const [desk, setDesk] = useState<string | null>(null);
  const [note, setNote] = useState('');
  const [closed, setClosed] = useState<string | null>(null);

  const held = numberOf(state.cash_on_hand);
  const amount = typed ?? (held < 0 ? '' : dec(state.cash_on_hand)); // he may have brought more than the books know
  const rest = roundMoney(held - numberOf(amount));
  const close = async () => {
    const sure = await ask({
      title: dl('close_day_confirm'),
      message: `${state.name ?? ''} · ${money(numberOf(amount))}`,
      yes: dl('confirm'),
      no: t('common.cancel'),
    });
    if (!sure) return;
    setClosed(null);
    const send = () =>
      closeCourierDay(id, dotted(amount), note.trim() || undefined, desk).catch((e) => {
        if (isEarlier(e)) setTyped(null); // he holds less by now
        throw e;
      });
    await record.act('close', send, (result) => {
      setClosed(closedText(result));
      setNote('');
      setTyped(null);
    });
  };
  const goods = state.goods.map((one) => `${one.name} × ${qty(Number(one.qty))}`).join(', ');
  return (
    <Panel title={dl('close_day_title')}>
      <Sending value={record.sending}>
        <ReceivedField value={amount} onChange={setTyped} />
        <DeskField desks={state.desks} value={desk} onChange={setDesk} />
        <Field label={dl('note')} value={note} onChangeText={setNote} />
      </Sending>
      <Text style={kit.muted}>
        {`${dl('goods_on_him')}: ${goods || '—'}`}
        {state.returns_not_restocked > 0 && (
          <Text style={{ color: colors.warning }}>
            {` · ${dl('returns_pending', { n: state.returns_not_restocked })}`}
          </Text>
        )}
      </Text>
      {canClose(amount) && rest !== 0 && <Notice tone="orange" text={dl('close_diff', { amount: money(rest) })} />}
      <Text style={kit.muted}>{dl('close_desk_hint')}</Text>
      {closed && <Notice tone="green" text={closed} />}
      <Button
        label={dl('close_day_confirm')}
        size="l"
        busy={record.busy !== null}
        disabled={!canClose(amount)}
        onPress={close}
      />
    </Panel>
  );
}

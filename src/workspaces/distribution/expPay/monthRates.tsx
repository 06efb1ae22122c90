import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { joined } from '@/ui/format';
import { DecimalField } from '@/ui/numberField';
import { dec, isBadNumber } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useUnadded } from '@/ui/unadded';
import { type ExpPayCard, setMonthRate } from '../expPay';
import type { Decide } from './action';
import { RateChip } from './rateChip';
import { nameOf, pct, useExpPerms, useExpText } from './text';

type Props = { card: ExpPayCard; busy: boolean; decide: Decide };

/** The rate of the month: one of the set offered, or one that an approver enters. */
export function MonthRates({ card, busy, decide }: Props) {
  const { t, x } = useExpText();
  const { canManage, canApprove } = useExpPerms();
  const [typing, setTyping] = useState(false);
  const [rate, setRate] = useState('');
  const [reason, setReason] = useState('');
  const { month_rate, month_rate_manual: manual, default_rate } = card;
  const open = card.status === 'open';
  const is = (one: ExpPayCard['month_rate'], other: ExpPayCard['month_rate']) =>
    one !== null && other !== null && Number(one) === Number(other);
  const isTyped = rate !== dec(month_rate) || reason.trim() !== '';
  useUnadded(joined(nameOf(card), x('manual_rate')), typing && open && isTyped, card.user_id);

  const save = () => {
    const body = { rate, manual: true, reason: reason.trim() } as const;
    const close = () => {
      setTyping(false);
      setReason('');
    };
    return decide('manual', x('rate_saved'), (plan) => setMonthRate({ ...plan, body }), close);
  };
  return (
    <>
      <Text style={kit.muted}>{x(card.met ? 'met_set' : 'not_met_set')}</Text>
      <View style={kit.wrap}>
        {card.offered_rates.map((one, i) => {
          const on = !manual && is(one, month_rate);
          return (
            <RateChip
              key={`${one} ${i}`}
              label={pct(one)}
              on={on}
              bold={is(one, default_rate)}
              disabled={!open || !canManage || busy || on || !card.plan_id}
              onPress={() => decide('rate', x('rate_saved'), (plan) => setMonthRate({ ...plan, body: { rate: one } }))}
            />
          );
        })}
        {manual && <RateChip on label={`${pct(month_rate)} · ${x('manual_badge')}`} />}
        {open && canApprove && !typing && (
          <RateChip
            dashed
            label={x('manual_rate')}
            disabled={busy}
            onPress={() => {
              setRate(dec(month_rate));
              setTyping(true);
            }}
          />
        )}
      </View>
      {typing && open && (
        <>
          <View style={kit.row}>
            <View style={s.rate}>
              <DecimalField
                placeholder="%"
                accessibilityLabel={x('manual_rate')}
                comma="first"
                value={rate}
                onChange={setRate}
                editable={!busy}
              />
            </View>
            <View style={kit.fill}>
              <Field
                placeholder={x('reason')}
                accessibilityLabel={x('reason')}
                value={reason}
                onChangeText={setReason}
                maxLength={500}
                editable={!busy}
              />
            </View>
          </View>
          <View style={kit.row}>
            <Button
              leads
              style={kit.fill}
              look="soft"
              label={t('common.close')}
              disabled={busy}
              onPress={() => setTyping(false)}
            />
            <Button
              leads
              style={kit.fill}
              label={t('common.save')}
              busy={busy}
              disabled={!rate || isBadNumber(rate) || !reason.trim()}
              onPress={save}
            />
          </View>
        </>
      )}
      {manual && <Text style={kit.muted}>{x('manual_hint')}</Text>}
    </>
  );
}

const s = StyleSheet.create({ rate: { width: 80 } });

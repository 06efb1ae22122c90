import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { MoneyField } from '@/ui/numberField';
import { dec, isBadAmount } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { useFill } from '@/ui/useFill';
import { type ExpPayCard, parseMonth, saveExpPlan } from '../expPay';
import { usePayRow } from './action';
import { salaryOf } from './card';
import { RateChip } from './rateChip';
import { parseSet, pickDefault, showSet } from './rates';
import { expeditorHref, nameOf, useExpPerms, useExpText } from './text';

const toForm = (card: ExpPayCard) => ({
  target: dec(card.target),
  met: showSet(card.met_rates),
  metDefault: dec(card.met_default) || null,
  notMet: showSet(card.not_met_rates),
  notMetDefault: dec(card.not_met_default) || null,
});
type Form = ReturnType<typeof toForm>;

type Props = {
  card: ExpPayCard;
  /** YYYY-MM */
  month: string;
  /** Counts the copies of last month's plans: what was typed before one is dropped. */
  round: number;
  locked: boolean;
  onSaved: () => unknown;
};

/** An expeditor's plan for the month. What was typed stays until it is saved, whatever the server sends meanwhile. */
export function PlanRow({ card, month, round, locked, onSaved }: Props) {
  const { t, x } = useExpText();
  const router = useRouter();
  const { canManage } = useExpPerms();
  const { busy, run, notice } = usePayRow(card, month, onSaved);
  const [edited, setEdited] = useState<{ round: number; saved?: ExpPayCard } | null>(null);
  const refills = edited?.round !== round || (edited.saved !== undefined && edited.saved !== card);
  const { form: typed, set } = useFill(card, toForm, toForm(card), refills);
  const [reason, setReason] = useState('');
  const approved = card.status === 'approved';
  const editable = canManage && !approved;
  const form = editable ? typed : toForm(card);
  const disabled = !editable || locked || busy !== null;
  const change = (what: Partial<Form>) => {
    set(what);
    setEdited({ round });
  };

  const met = parseSet(form.met);
  const notMet = parseSet(form.notMet);
  const metDefault = pickDefault(met, form.metDefault);
  const notMetDefault = pickDefault(notMet, form.notMetDefault);
  const save = () => {
    if (metDefault === null || notMetDefault === null) return;
    const plan = {
      ...parseMonth(month),
      user_id: card.user_id,
      target: form.target || '0',
      met_rates: met,
      met_default: metDefault,
      not_met_rates: notMet,
      not_met_default: notMetDefault,
      reason: reason.trim() || null,
    };
    return run(
      'save',
      x('plan_saved'),
      () => saveExpPlan(plan),
      () => {
        setEdited({ round, saved: card }); // it shows what was saved until the card has come anew
        setReason('');
      },
    );
  };

  return (
    <Panel gap={10}>
      <View>
        <Tap onPress={() => router.navigate(expeditorHref(card.user_id, month))}>
          <Text style={[kit.heading, { color: colors.primary }]}>{nameOf(card)}</Text>
        </Tap>
        <Text style={kit.muted}>
          {`${x('fixed_salary')}: ${salaryOf(card)}`}
          {!card.has_employee && <Text style={{ color: colors.warning }}>{` · ${x('no_employee')}`}</Text>}
          {approved && <Text style={{ color: TINT.green.fg }}>{` · ${x('status_approved')}`}</Text>}
        </Text>
      </View>
      <MoneyField
        label={`${x('target')} (AZN)`}
        comma="first"
        value={form.target}
        onChange={(target) => change({ target })}
        editable={!disabled}
      />
      <RateSet
        label={x('met_set')}
        text={form.met}
        rates={met}
        chosen={metDefault}
        disabled={disabled}
        onText={(text) => change({ met: text })}
        onChoose={(rate) => change({ metDefault: rate })}
      />
      <RateSet
        label={x('not_met_set')}
        text={form.notMet}
        rates={notMet}
        chosen={notMetDefault}
        disabled={disabled}
        onText={(text) => change({ notMet: text })}
        onChoose={(rate) => change({ notMetDefault: rate })}
      />
      {editable && (
        <>
          <Field
            label={x('reason_optional')}
            value={reason}
            onChangeText={setReason}
            maxLength={500}
            editable={!disabled}
          />
          <Button
            label={card.plan_id ? t('common.save') : x('create_plan')}
            busy={busy === 'save'}
            disabled={locked || met.length === 0 || notMet.length === 0 || isBadAmount(form.target)}
            onPress={save}
          />
        </>
      )}
      {notice}
    </Panel>
  );
}

type RateSetProps = {
  label: string;
  text: string;
  rates: string[];
  chosen: string | null;
  disabled: boolean;
  onText: (text: string) => void;
  onChoose: (rate: string) => void;
};

/** A short list of rates as typed, and which of them is the default. */
const RateSet = ({ label, text, rates, chosen, disabled, onText, onChoose }: RateSetProps) => (
  <View style={{ gap: 8 }}>
    <Field
      label={label}
      placeholder="10, 12, 15"
      keyboardType="numeric" // with comma and blank
      autoCorrect={false}
      value={text}
      onChangeText={onText}
      editable={!disabled}
    />
    {rates.length > 0 && (
      <View style={kit.wrap} accessibilityRole="radiogroup">
        {rates.map((rate, i) => (
          <RateChip
            key={`${rate} ${i}`}
            label={`${rate} %`}
            on={Number(rate) === Number(chosen)}
            disabled={disabled}
            onPress={() => onChoose(rate)}
          />
        ))}
      </View>
    )}
  </View>
);

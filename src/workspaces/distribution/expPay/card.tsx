import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ask, tell } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { Field } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT, toneOf } from '@/ui/theme';
import { Track } from '@/ui/track';
import { useAllAdded } from '@/ui/unadded';
import { approveExpPlan, type ExpPayCard, reopenExpPlan } from '../expPay';
import { usePayRow } from './action';
import { MonthRates } from './monthRates';
import { expeditorHref, m2, nameOf, pct, planHref, STATUS_TONE, useExpPerms, useExpText } from './text';

type Props = {
  card: ExpPayCard;
  /** YYYY-MM */
  month: string;
  monthOver: boolean;
  /** On the expeditor's own page, where the month can be reopened. */
  big?: boolean;
  /** The whole month is being decided about. */
  locked?: boolean;
  onChanged: () => unknown;
};

/** What an expeditor earns in a month, and the decisions about it. */
export function ExpCard({ card, month, monthOver, big, locked = false, onChanged }: Props) {
  const { t, x } = useExpText();
  const router = useRouter();
  const { canApprove } = useExpPerms();
  const { busy, decide, notice } = usePayRow(card, month, onChanged);
  const allAdded = useAllAdded((why) => tell(x('approve'), why), card.user_id); // the notice may lie below the screen
  const off = locked || busy !== null;
  const [reopening, setReopening] = useState(false);
  const [reason, setReason] = useState('');
  const { status, user_id, met } = card;

  const approve = async () => {
    if (!allAdded()) return;
    const message = joined(card.name ?? card.phone, `${x('total')} ${m2(card.total)}`);
    if (await ask({ title: x('approve'), message, yes: x('approve') }))
      await decide('approve', x('approved_ok'), approveExpPlan);
  };
  const reopen = () =>
    decide(
      'reopen',
      x('reopened'),
      (plan) => reopenExpPlan({ ...plan, reason: reason.trim() }),
      () => setReopening(false),
    );

  const head = (
    <View style={kit.row}>
      <Tap style={kit.fill} onPress={big ? undefined : () => router.navigate(expeditorHref(user_id, month))}>
        <Text style={[kit.heading, !big && { color: colors.primary }]}>{nameOf(card)}</Text>
        <Text style={kit.muted}>
          {joined(
            x('docs', { count: card.line_count }),
            card.changed_lines > 0 && x('changed', { count: card.changed_lines }),
          )}
        </Text>
      </Tap>
      <Pill label={x(`status_${status}`)} tone={toneOf(STATUS_TONE, status)} />
    </View>
  );
  if (status === 'no_plan') {
    return (
      <Panel>
        {head}
        <Tap onPress={() => router.navigate(planHref(month))}>
          <Text style={[kit.text, { color: colors.warning }]}>
            {x('no_plan')} <Text style={kit.link}>{x('plan_title')}</Text>
          </Text>
        </Tap>
        {notice}
      </Panel>
    );
  }
  return (
    <Panel gap={10}>
      {head}
      <View style={kit.row}>
        <Text style={[kit.muted, kit.fill]}>{`${x('target')} ${m2(card.target)}`}</Text>
        <Text style={kit.strong}>{`${x('sales')} ${m2(card.net_sales)}`}</Text>
      </View>
      <Track share={numberOf(card.progress_pct) / 100} color={TINT[met ? 'green' : 'orange'].fg} />
      <Text style={[kit.muted, { color: met ? TINT.green.fg : colors.warning }]}>
        {joined(pct(card.progress_pct), x(met ? 'met' : 'not_met'))}
      </Text>
      <MonthRates card={card} busy={off} decide={decide} />
      <Figures across={3}>
        <Figure fill="grey" color={colors.text} size={15} label={x('fixed_salary')} value={salaryOf(card)} />
        <Figure fill="grey" color={colors.text} size={15} label={x('bonus')} value={m2(card.bonus)} />
        <Figure fill="purple" size={15} label={x('total')} value={m2(card.total)} />
      </Figures>
      {!card.has_employee && <Text style={[kit.text, { color: colors.warning }]}>{x('no_employee')}</Text>}
      {status === 'approved' && (
        <Text style={kit.muted}>
          {x('approved_by', {
            name: card.approved_by_name ?? '-',
            at: card.approved_at ? fmtDateTime(card.approved_at) : '',
          })}
        </Text>
      )}
      {status === 'open' && canApprove && monthOver && (
        <Button
          leads
          label={x('approve')}
          icon="check"
          busy={busy === 'approve'}
          disabled={off || !card.has_employee}
          onPress={approve}
        />
      )}
      {status === 'approved' && canApprove && big && !reopening && (
        <Button leads look="soft" label={x('reopen')} icon="lock-open-outline" onPress={() => setReopening(true)} />
      )}
      {status === 'approved' && canApprove && big && reopening && (
        <>
          <Field
            placeholder={x('reason')}
            accessibilityLabel={x('reason')}
            value={reason}
            onChangeText={setReason}
            maxLength={500}
            editable={!off}
          />
          <View style={kit.row}>
            <Button
              leads
              style={kit.fill}
              look="soft"
              label={t('common.close')}
              disabled={off}
              onPress={() => setReopening(false)}
            />
            <Button
              leads
              style={kit.fill}
              tone="red"
              label={x('reopen')}
              busy={busy === 'reopen'}
              disabled={off || !reason.trim()}
              onPress={reopen}
            />
          </View>
        </>
      )}
      {notice}
    </Panel>
  );
}

export const salaryOf = ({ fixed_salary }: ExpPayCard) => (fixed_salary === null ? '-' : m2(fixed_salary));

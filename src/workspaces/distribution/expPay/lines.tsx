import { useRouter } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { i18n } from '@/i18n/i18n';
import { fmtDate, fmtDateTime, joined, unbroken } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import type { ExpPayCard, ExpPayChange, ExpPayLine } from '../expPay';
import { m2, nameOf, pct, useExpPerms, useExpText } from './text';

export type UserLine = ExpPayLine & { user_id: string };

/** The documents of all cards, each with whose it is. */
export const withUser = (cards: readonly ExpPayCard[]): UserLine[] =>
  cards.flatMap(({ user_id, lines = [] }) => lines.map((line) => ({ ...line, user_id })));

type LineProps = {
  line: UserLine;
  /** The month of the expeditor whose document it is. */
  card: ExpPayCard | undefined;
  /** YYYY-MM */
  month: string;
  paidOnly: boolean;
  showExpeditor: boolean;
};

/** A document of the month, and what it earns. */
export function LineRow({ line, card, month, paidOnly, showExpeditor }: LineProps) {
  const { x } = useExpText();
  const router = useRouter();
  const { canManage } = useExpPerms();
  const { doc_type: type, order_no, changed, earned_in, capped_from, covered } = line;
  const planned = card?.status !== 'no_plan';
  const rateInk = changed ? CHANGED : line.rate_source === 'month' ? MONTHLY : colors.text;
  const change = () =>
    router.navigate({
      pathname: '/manage/distribution/exp-pay/line',
      params: { plan: card?.plan_id ?? '', user: line.user_id, type, doc: line.doc_id, month },
    });
  return (
    <Panel pad={12} gap={4} style={changed && s.changed}>
      <View style={kit.row}>
        <Text style={[kit.title, kit.fill]} numberOfLines={1}>
          {`${x(`kind_${type}`)} ${line.doc_no ?? order_no ?? '-'}`}
          {type !== 'sale' && order_no && <Text style={kit.muted}>{` · ${order_no}`}</Text>}
        </Text>
        <Text style={kit.muted}>{fmtDate(line.day)}</Text>
      </View>
      <Text style={kit.muted} numberOfLines={2}>
        {joined(showExpeditor && card && nameOf(card), line.customer_name, line.district) || '-'}
      </Text>
      <View style={kit.row}>
        <Text style={[kit.text, kit.fill, numberOf(line.net) < 0 && { color: colors.danger }]}>
          {unbroken(`${x('col_net')}: ${m2(line.net)}`)}
        </Text>
        <Text style={[kit.text, changed && fonts.bodyBold, { color: rateInk }]}>
          {!planned ? '-' : line.rate === null ? x('fixed') : pct(line.rate)}
        </Text>
        <Text style={kit.amount}>{m2(line.bonus)}</Text>
      </View>
      <View style={s.foot}>
        <View style={[kit.fill, s.notes]}>
          {paidOnly && (
            <Text style={kit.muted}>
              {unbroken(`${x('col_base')}: ${m2(line.base)}`)}
              {capped_from != null && (
                <Text style={s.warn}>
                  {` · ${x('earned_before', { amount: m2(capped_from), months: earned_in ?? '-' })}`}
                </Text>
              )}
            </Text>
          )}
          {line.rate_source === 'sale' && <Text style={kit.muted}>{x('from_sale')}</Text>}
          {numberOf(covered) !== 0 && (
            <Text style={[kit.muted, s.warn]}>{x('covered_note', { amount: m2(covered) })}</Text>
          )}
          {type === 'payment_back' && earned_in && (
            <Text style={kit.muted}>{x('back_from', { month: earned_in })}</Text>
          )}
          {changed && line.reason && <Text style={kit.muted}>{`${x('reason')}: ${line.reason}`}</Text>}
        </View>
        {canManage && card?.status === 'open' && card.plan_id && (
          <Tap onPress={change}>
            <Text style={kit.link}>{x('change')}</Text>
          </Tap>
        )}
      </View>
    </Panel>
  );
}

/** Who has changed what in a month, and why. */
export function ChangeRow({ change, showExpeditor }: { change: ExpPayChange; showExpeditor: boolean }) {
  const { x } = useExpText();
  const { field, doc_no, reason } = change;
  const title = `mobile.exppay2.field_${field}`;
  return (
    <Panel pad={12} gap={4}>
      <View style={kit.row}>
        <View style={[kit.fill, s.title]}>
          <Text style={kit.title}>{i18n.exists(title) ? i18n.t(title as never) : field}</Text>
          {doc_no && <Text style={kit.muted}>{` · ${doc_no}`}</Text>}
        </View>
        <Text style={kit.muted}>{fmtDateTime(change.at)}</Text>
      </View>
      <Text style={kit.muted}>{joined(change.by_name ?? '-', showExpeditor && change.expeditor_name)}</Text>
      <Text style={kit.text}>
        <Text style={{ color: colors.textMuted }}>{change.old_value ?? '-'}</Text>
        {` → ${change.new_value ?? '-'}`}
      </Text>
      {reason && <Text style={kit.muted}>{`${x('reason')}: ${reason}`}</Text>}
    </Panel>
  );
}

const CHANGED = '#C2410C';
const MONTHLY = '#6D28D9';

const s = StyleSheet.create({
  changed: { backgroundColor: '#FFF7ED', borderColor: '#FED7AA' },
  warn: { color: colors.warning },
  foot: { flexDirection: 'row', alignItems: 'flex-end', gap: 12 },
  notes: { gap: 4 },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline' },
});

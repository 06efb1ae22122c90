import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { MineAgain } from '@/ui/mineAgain';
import { Notice } from '@/ui/notice';
import { DecimalField } from '@/ui/numberField';
import { dec, isBadAmount, isBadNumber } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { RadioMark } from '@/ui/tickBox';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import {
  type ExpPayLine,
  type ExpPayMonth,
  fetchExpPayHistory,
  fetchExpPayMonth,
  monthOr,
  parseMonth,
  setExpLine,
} from '@/workspaces/distribution/expPay';
import { ChangeRow } from '@/workspaces/distribution/expPay/lines';
import { type LineMode, previewBonus } from '@/workspaces/distribution/expPay/rates';
import { expeditorHref, expPayError, m2, nameOf, pct, useExpText } from '@/workspaces/distribution/expPay/text';

const MODES: LineMode[] = ['month', 'rate', 'amount'];
type Form = { mode: LineMode; rate: string; amount: string; reason: string };

const START: Form = { mode: 'month', rate: '', amount: '', reason: '' };
function toForm(line: ExpPayLine | undefined): Form {
  if (!line?.changed) return START;
  const { rate, bonus, reason } = line;
  const own = { ...START, reason: reason ?? '' };
  return rate === null ? { ...own, mode: 'amount', amount: dec(bonus) } : { ...own, mode: 'rate', rate: dec(rate) };
}

type Params = { plan?: string; user?: string; type?: string; doc?: string; month?: string };

export default function ExpPayLineScreen() {
  const params = useParams<Params>();
  return <LineForm key={JSON.stringify(params)} {...params} />;
}

function LineForm({ plan = '', user = '', type = 'sale', doc = '', month }: Params) {
  const { t, x } = useExpText();
  const filter = { ...parseMonth(month), user_id: user };
  const cardOf = ({ cards }: ExpPayMonth) => cards.find((one) => one.user_id === user);
  const lineOf = (answer: ExpPayMonth) =>
    cardOf(answer)?.lines?.find((one) => one.doc_type === type && one.doc_id === doc);
  const record = useForm(
    () => fetchExpPayMonth(filter),
    (answer) => toForm(lineOf(answer)),
    START,
    {
      errorText: expPayError,
    },
  );
  const { data, form, set } = record;
  const history = useFresh(() => fetchExpPayHistory(filter), { focus: false });
  const changes = (history.data ?? []).filter((change) => change.doc_id === doc);
  const card = data && cardOf(data);
  const line = data && lineOf(data);
  const close = useClose(expeditorHref(user, monthOr(month)));
  useHeader({ title: line ? `${x(`kind_${line.doc_type}`)} ${line.doc_no ?? ''}`.trim() : x('title') });

  if (!data) return <PageState error={record.error} onRetry={() => record.reload()} />;
  if (!card || !line) return <PageState error={x('errors.line_not_found')} />;

  const { mode, rate, amount } = form;
  const reason = form.reason.trim() || null;
  const typed = { month: '0', rate, amount }[mode];
  const isBad = mode === 'amount' ? isBadAmount : isBadNumber;
  const ready = typed !== '' && !isBad(typed) && (mode === 'month' || reason !== null);
  const save = () => {
    const own = { rate: mode === 'rate' ? rate : null, amount: mode === 'amount' ? amount : null };
    const body = { doc_type: type, doc_id: doc, clear: mode === 'month', ...own, reason };
    return record.act('save', () => setExpLine({ ...filter, plan_id: plan, body }), close);
  };
  const labels = {
    month: x('use_month_rate', { rate: pct(card.month_rate) }),
    rate: x('own_rate'),
    amount: x('fixed_amount'),
  };
  return (
    <PageScroll>
      <Text style={kit.muted}>
        {joined(
          nameOf(card),
          line.customer_name ?? '-',
          fmtDate(line.day),
          `${x('col_net')} ${m2(line.net)}`,
          data.paid_only && `${x('col_base')} ${m2(line.base)}`,
        )}
      </Text>
      <Panel gap={10}>
        <Sending value={record.sending}>
          {MODES.map((one) => {
            const on = one === mode;
            return (
              <View key={one} style={[s.option, on && s.chosen]}>
                <Tap role="radio" on={on} onPress={() => set({ mode: one })} style={[kit.row, s.label]}>
                  <RadioMark on={on} />
                  <Text style={[kit.text, kit.fill]}>{labels[one]}</Text>
                </Tap>
                {on && one !== 'month' && (
                  <View style={s.typed}>
                    <DecimalField
                      accessibilityLabel={labels[one]}
                      comma="first"
                      isBad={isBad}
                      minus={one === 'amount'}
                      value={form[one]}
                      onChange={(text) => set({ [one]: text })}
                    />
                  </View>
                )}
              </View>
            );
          })}
          <Field
            label={x(mode === 'month' ? 'reason_optional' : 'reason')}
            value={form.reason}
            onChangeText={(text) => set({ reason: text })}
            maxLength={500}
          />
        </Sending>
        <Text style={kit.text}>
          {`${x('bonus')}: `}
          <Text style={kit.strong}>{m2(previewBonus(mode, line.base, card.month_rate, typed))}</Text>
        </Text>
        {record.refusal && <Notice tone="red" text={record.refusal} />}
        <MineAgain record={record} />
        <View style={kit.row}>
          <Button style={kit.fill} look="soft" label={t('common.close')} onPress={close} />
          <Button
            style={kit.fill}
            label={t('common.save')}
            busy={record.busy !== null}
            disabled={!ready}
            onPress={save}
          />
        </View>
      </Panel>
      <SectionLabel>{x('tab_history')}</SectionLabel>
      {changes.length === 0 && <Text style={kit.muted}>{x('no_history')}</Text>}
      {changes.map((change) => (
        <ChangeRow key={change.id} change={change} showExpeditor={false} />
      ))}
    </PageScroll>
  );
}

const s = StyleSheet.create({
  option: { borderWidth: 1, borderColor: colors.border, borderRadius: 12, backgroundColor: colors.surface },
  chosen: { borderColor: colors.primary, backgroundColor: TINT.purple.bg },
  label: { minHeight: 46, paddingHorizontal: 12 },
  typed: { width: 120, marginLeft: 46, marginBottom: 10 },
});

import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { shareExcel } from '@/core/files';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { Across } from '@/ui/form';
import { MonthStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useAllAdded } from '@/ui/unadded';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { Sending, useWorking } from '@/ui/working';
import { fetchRegionNames } from '@/workspaces/customers/customers';
import {
  approveAllExp,
  type ExpPayCard,
  expPayExportPath,
  fetchExpPayHistory,
  fetchExpPayMonth,
  monthOr,
  parseMonth,
} from '@/workspaces/distribution/expPay';
import { type Outcome, OutcomeNotice } from '@/workspaces/distribution/expPay/action';
import { ExpCard } from '@/workspaces/distribution/expPay/card';
import { MonthList } from '@/workspaces/distribution/expPay/monthList';
import {
  approvalText,
  expPayError,
  m2,
  nameOf,
  planHref,
  useExpPerms,
  useExpText,
} from '@/workspaces/distribution/expPay/text';

const ONCE = { focus: false };
const isOpen = (card: ExpPayCard) => card.status === 'open';

export default function ExpPayMonthScreen() {
  const { x } = useExpText();
  const router = useRouter();
  const { canApprove } = useExpPerms();
  const params = useParams<{ month?: string }>();
  const [month, setMonth] = useState(() => monthOr(params.month));
  const [userId, setUserId] = useState<string | null>(null);
  const [district, setDistrict] = useState<string | null>(null);
  const regions = useFresh(fetchRegionNames, ONCE).data ?? [];

  const filter = { ...parseMonth(month), user_id: userId, district };
  const chosen = useFresh(() => fetchExpPayMonth(filter), {
    question: month,
    watch: `${userId} ${district}`,
    errorText: expPayError,
  });
  const history = useFresh(() => fetchExpPayHistory(filter).catch(() => []), { question: month, watch: `${userId}` });
  // Everybody, without documents: quickly there, for the picker, for "approve all" and for the cards of the whole month.
  const whole = useRecord(() => fetchExpPayMonth({ ...parseMonth(month), lines: false }), {
    question: month,
    errorText: expPayError,
    terms: ({ cards }) => cards.map(({ user_id, status, total }) => [user_id, status, total]),
  });
  const all = whole.error === null ? whole.data : null;
  const [people, setPeople] = useState<ExpPayCard[]>([]); // another month leaves the picker full
  if (whole.data && whole.data.cards !== people) setPeople(whole.data.cards);
  const answer = (userId || district ? null : all) ?? chosen.data;
  const reloadOthers = () => Promise.all([chosen.reload(), history.reload()]);
  const reload = () => Promise.all([whole.reload(), reloadOthers()]);
  const [approved, setApproved] = useState<{ month: string; of: Outcome } | null>(null);
  const file = useAction(expPayError);
  const working = useWorking() && file.busy === null; // also a card

  const excel = () => file.run('xlsx', () => shareExcel(expPayExportPath(filter), `ekspeditor-maasi-${month}`));
  const allAdded = useAllAdded(whole.refuse);
  const approveAll = async (cards: ExpPayCard[]) => {
    if (!allAdded()) return;
    const message = x('approve_all_q', { n: cards.filter(isOpen).length });
    if (!(await ask({ title: x('approve_all'), message, yes: x('approve_all'), no: x('cancel') }))) return;
    setApproved(null);
    await whole.act(
      'all',
      ({ cards: now }) => approveAllExp(parseMonth(month), now),
      (approval) => setApproved({ month, of: { text: approvalText(x, approval), part: approval.failed.length > 0 } }),
    );
    await reloadOthers();
  };
  const problem = whole.refusal ?? file.error ?? (chosen.data && chosen.error);

  const head = (
    <>
      <Text style={kit.muted}>{x('subtitle')}</Text>
      <Sending value={working}>
        <MonthStepper period={month} onChange={setMonth} />
        <Across>
          <SelectField
            captioned
            title={x('col_expeditor')}
            placeholder={x('all')}
            options={[{ label: x('all') }, ...people.map((card) => ({ id: card.user_id, label: nameOf(card) }))]}
            selectedId={userId}
            onSelect={setUserId}
          />
          <SelectField
            captioned
            title={x('col_region')}
            placeholder={x('all')}
            options={[{ label: x('all') }, ...regions.map((name) => ({ id: name, label: name }))]}
            selectedId={district}
            onSelect={setDistrict}
          />
        </Across>
      </Sending>
      <View style={kit.wrap}>
        <Button
          leads
          look="soft"
          icon="calendar-edit"
          label={x('plan_title')}
          onPress={() => router.navigate(planHref(month))}
        />
        <Button look="soft" icon="microsoft-excel" label="Excel" busy={file.busy !== null} onPress={excel} />
        {canApprove && all?.month_over && answer?.cards.some(isOpen) && !userId && (
          <Button
            icon="check-all"
            label={x('approve_all')}
            busy={whole.busy !== null}
            onPress={() => approveAll(all.cards)}
          />
        )}
      </View>
      {approved?.month === month && <OutcomeNotice of={approved.of} />}
      {problem && <Notice tone="red" text={problem} />}
      {answer && (
        <>
          <Figures across={2}>
            <Figure label={x('sales')} value={m2(answer.net_sales)} />
            <Figure label={x('bonus')} value={m2(answer.bonus)} />
            <Figure label={x('fixed_salary')} value={m2(answer.fixed_salary)} />
            <Figure label={x('total')} value={m2(answer.total)} />
          </Figures>
          {answer.paid_only && <Text style={kit.muted}>{x('paid_only_on')}</Text>}
          {answer.cards.length === 0 && <Text style={[kit.muted, { textAlign: 'center' }]}>{x('no_expeditors')}</Text>}
          {answer.cards.map((card) => (
            <ExpCard
              key={`${month} ${card.user_id}`}
              card={card}
              month={month}
              monthOver={answer.month_over}
              locked={whole.busy !== null}
              onChanged={reload}
            />
          ))}
        </>
      )}
    </>
  );
  return (
    <MonthList
      month={month}
      head={head}
      tabs={answer !== null}
      answer={chosen.data}
      history={history.data}
      error={chosen.error}
      showExpeditor={!userId}
      sums
      refreshing={chosen.refreshing}
      onRefresh={() => {
        chosen.reload(true);
        whole.reload();
        history.reload();
      }}
    />
  );
}

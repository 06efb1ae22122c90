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
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { useWorking } from '@/ui/working';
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
import { usePayAction } from '@/workspaces/distribution/expPay/action';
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
  const whole = useFresh(async () => ({ month, ...(await fetchExpPayMonth({ ...parseMonth(month), lines: false })) }), {
    watch: month,
  });
  const all = whole.error === null && whole.data?.month === month ? whole.data : null;
  const answer = (userId || district ? null : all) ?? chosen.data;
  const reload = () => Promise.all([whole.reload(), chosen.reload(), history.reload()]);
  const { busy, act, notice } = usePayAction(reload);
  const working = useWorking(); // also a card
  useStay(working && busy !== 'xlsx');

  const excel = () =>
    act('xlsx', async () => {
      await shareExcel(expPayExportPath(filter), `ekspeditor-maasi-${month}`);
      return null;
    });
  const approveAll = async (cards: ExpPayCard[]) => {
    const message = x('approve_all_q', { n: cards.filter(isOpen).length });
    if (!(await ask({ title: x('approve_all'), message, yes: x('approve_all'), no: x('cancel') }))) return;
    await act('all', async () => {
      const approval = await approveAllExp(parseMonth(month), cards);
      await reload();
      return { text: approvalText(x, approval), part: approval.failed.length > 0 };
    });
  };

  const head = (
    <>
      <Text style={kit.muted}>{x('subtitle')}</Text>
      <MonthStepper period={month} onChange={setMonth} />
      <Across>
        <SelectField
          captioned
          title={x('col_expeditor')}
          placeholder={x('all')}
          options={[
            { label: x('all') },
            ...(whole.data?.cards ?? []).map((card) => ({ id: card.user_id, label: nameOf(card) })),
          ]}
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
      <View style={kit.wrap}>
        <Button
          leads
          look="soft"
          icon="calendar-edit"
          label={x('plan_title')}
          onPress={() => router.navigate(planHref(month))}
        />
        <Button look="soft" icon="microsoft-excel" label="Excel" busy={busy === 'xlsx'} onPress={excel} />
        {canApprove && all?.month_over && answer?.cards.some(isOpen) && !userId && (
          <Button
            icon="check-all"
            label={x('approve_all')}
            busy={busy === 'all'}
            onPress={() => approveAll(all.cards)}
          />
        )}
      </View>
      {notice}
      {chosen.data && chosen.error && <Notice tone="red" text={chosen.error} />}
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

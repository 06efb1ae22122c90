import { useState } from 'react';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { MonthStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { useWorking } from '@/ui/working';
import { copyLastMonth, fetchExpPayMonth, monthOr, parseMonth } from '@/workspaces/distribution/expPay';
import { usePayAction } from '@/workspaces/distribution/expPay/action';
import { PlanRow } from '@/workspaces/distribution/expPay/planRow';
import { expPayError, useExpPerms, useExpText } from '@/workspaces/distribution/expPay/text';

export default function ExpPayPlanScreen() {
  const { x } = useExpText();
  const { canManage } = useExpPerms();
  const params = useParams<{ month?: string }>();
  const [month, setMonth] = useState(() => monthOr(params.month));
  const [round, setRound] = useState(0);
  const { data, error, refreshing, reload } = useFresh(() => fetchExpPayMonth({ ...parseMonth(month), lines: false }), {
    question: month,
    errorText: expPayError,
  });
  const { busy, act, notice } = usePayAction(reload);
  useStay(useWorking());
  useHeader({ title: x('plan_title') });

  const copy = () =>
    act('copy', async () => {
      const n = await copyLastMonth(parseMonth(month), data?.cards ?? []);
      await reload();
      setRound(round + 1);
      return { text: x('copied', { n }) };
    });
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
      <Text style={kit.muted}>{x('plan_hint')}</Text>
      <MonthStepper period={month} onChange={setMonth} />
      {canManage && (
        <Button look="soft" icon="content-copy" label={x('copy_last')} busy={busy === 'copy'} onPress={copy} />
      )}
      {notice}
      {data && error && <Notice tone="red" text={error} />}
      {!data && <PageState inline error={error} onRetry={() => reload()} />}
      {data?.cards.length === 0 && <Text style={kit.muted}>{x('no_expeditors')}</Text>}
      {data?.cards.map((card) => (
        <PlanRow
          key={`${month} ${card.user_id}`}
          card={card}
          month={month}
          round={round}
          locked={busy !== null}
          onSaved={() => reload()}
        />
      ))}
    </PageScroll>
  );
}

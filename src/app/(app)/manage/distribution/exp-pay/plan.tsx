import { useState } from 'react';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { MonthStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { Sending, useWorking } from '@/ui/working';
import { copyLastMonth, fetchExpPayMonth, monthOr, parseMonth } from '@/workspaces/distribution/expPay';
import { PlanRow } from '@/workspaces/distribution/expPay/planRow';
import { expPayError, useExpPerms, useExpText } from '@/workspaces/distribution/expPay/text';

export default function ExpPayPlanScreen() {
  const { x } = useExpText();
  const { canManage } = useExpPerms();
  const params = useParams<{ month?: string }>();
  const [month, setMonth] = useState(() => monthOr(params.month));
  const [round, setRound] = useState(0);
  const [copied, setCopied] = useState({ month, n: null as number | null });
  const record = useRecord(() => fetchExpPayMonth({ ...parseMonth(month), lines: false }), {
    question: month,
    errorText: expPayError,
  });
  const { data, error, refreshing, reload, busy } = record;
  const working = useWorking(); // also a row
  useHeader({ title: x('plan_title') });

  const copy = () => {
    setCopied({ month, n: null });
    return record.act(
      'copy',
      () => copyLastMonth(parseMonth(month), data?.cards ?? []),
      (n) => {
        setRound(round + 1);
        setCopied({ month, n });
      },
    );
  };
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
      <Text style={kit.muted}>{x('plan_hint')}</Text>
      <Sending value={working}>
        <MonthStepper period={month} onChange={setMonth} />
      </Sending>
      {canManage && (
        <Button look="soft" icon="content-copy" label={x('copy_last')} busy={busy === 'copy'} onPress={copy} />
      )}
      {copied.month === month && copied.n !== null && <Notice tone="green" text={x('copied', { n: copied.n })} />}
      {record.refusal && <Notice tone="red" text={record.refusal} />}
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

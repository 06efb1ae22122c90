import { useState } from 'react';
import { MonthStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { Sending, useWorking } from '@/ui/working';
import { fetchExpPayHistory, fetchExpPayMonth, monthOr, parseMonth } from '@/workspaces/distribution/expPay';
import { ExpCard } from '@/workspaces/distribution/expPay/card';
import { MonthList } from '@/workspaces/distribution/expPay/monthList';
import { expPayError, useExpText } from '@/workspaces/distribution/expPay/text';

export default function ExpPayExpeditorScreen() {
  const { x } = useExpText();
  const { userId, ...params } = useParams<{ userId: string; month?: string }>();
  const [month, setMonth] = useState(() => monthOr(params.month));
  const filter = { ...parseMonth(month), user_id: userId };
  const load = async () => {
    const [answer, history] = await Promise.all([fetchExpPayMonth(filter), fetchExpPayHistory(filter).catch(() => [])]);
    return { answer, history };
  };
  const { data, error, refreshing, reload } = useFresh(load, {
    question: `${userId} ${month}`,
    errorText: expPayError,
  });
  const card = data?.answer.cards.find((one) => one.user_id === userId);
  const working = useWorking();
  useHeader({ title: card?.name ?? card?.phone ?? x('title') });
  return (
    <MonthList
      month={month}
      head={
        <>
          <Sending value={working}>
            <MonthStepper period={month} onChange={setMonth} />
          </Sending>
          {data && error && <Notice tone="red" text={error} />}
          {data && card && (
            <ExpCard
              key={month}
              big
              card={card}
              month={month}
              monthOver={data.answer.month_over}
              onChanged={() => reload()}
            />
          )}
        </>
      }
      tabs={!!card}
      answer={data && { ...data.answer, cards: card ? [card] : [] }}
      history={data?.history ?? null}
      error={error}
      showExpeditor={false}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

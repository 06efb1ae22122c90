import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { DayField } from '@/ui/dayField';
import { addDays } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { serverQty } from '@/ui/format';
import { MonthStepper } from '@/ui/monthPicker';
import { DecimalField } from '@/ui/numberField';
import { isBadNumber } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useAnswer } from '@/ui/useAnswer';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { hrErr } from '../errors';
import { fourDecimals, HIDDEN, mask } from '../kit';
import { fetchPayQuote, PAY_KINDS, type PayKind } from '../payQuotes';
import { deleteUnusedVacation, fetchUnusedVacation, type UnusedVacation } from '../records';
import { QuoteCard } from './quoteCard';
import { recordPath, useStaffRights } from './rights';

type Props = { employee: string };

/** What leave is paid: reckoned for any absence, and what was paid out for days not taken. */
export function PayTab({ employee }: Props) {
  const { seesPay } = useStaffRights();
  return seesPay ? <Pay employee={employee} /> : <Text style={kit.heading}>{HIDDEN}</Text>;
}

function Pay({ employee }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { pays } = useStaffRights();
  const { data, error, reload } = useFresh(() => fetchUnusedVacation(employee), {
    question: employee,
    errorText: hrErr,
  });
  return (
    <>
      <QuotePanel employee={employee} />
      <SectionLabel>{t('mobile.hr2.w.unused_vacation')}</SectionLabel>
      {pays && (
        <Button
          leads
          look="soft"
          icon="plus"
          label={t('mobile.hr2.x.add')}
          onPress={() => router.navigate(recordPath(employee, 'unused-vacation'))}
        />
      )}
      {data && error ? <ErrorLine text={error} /> : null}
      {!data && <PageState inline error={error} onRetry={() => reload()} />}
      {data?.length === 0 && <Text style={kit.muted}>{t('mobile.hr2.x.empty')}</Text>}
      {data?.map((row) => (
        <PaidOut key={row.id} employee={employee} row={row} may={pays} reload={reload} />
      ))}
      <Text style={kit.muted}>{t('mobile.hr2.w.leave_pay_hint')}</Text>
    </>
  );
}

function PaidOut({ employee, row, may, reload }: Props & { row: UnusedVacation; may: boolean; reload: () => unknown }) {
  const { t } = useTranslation();
  const { busy, act } = useRowAction(reload, { title: t('mobile.hr2.action_failed'), errorText: hrErr, row });
  const month = `${row.period_year}-${String(row.period_month).padStart(2, '0')}`;
  const years = Object.entries(row.balance_allocation ?? {}).map(([year, days]) => `${year}: ${days}`);
  const remove = async () => {
    const yes = t('mobile.hr2.x.delete');
    if (await ask({ title: yes, message: t('mobile.hr2.w.confirm_delete'), yes, danger: true }))
      await act('delete', () => deleteUnusedVacation(employee, month));
  };
  return (
    <Panel title={month} right={<Text style={kit.amount}>{mask(row.gross_amount)}</Text>}>
      <Pair label={t('mobile.hr2.w.days')} value={serverQty(row.days)} />
      <Pair label={t('mobile.hr2.w.daily_rate')} value={fourDecimals(row.average_daily)} />
      <Text style={kit.muted}>
        {t(row.paid_by_payroll ? 'mobile.hr2.w.paid_by_payroll' : 'mobile.hr2.w.gross_only')}
      </Text>
      {years.length > 0 && <Text style={kit.muted}>{`${t('mobile.hr2.w.from_years')}: ${years.join(', ')}`}</Text>}
      {may && (
        <Button
          size="s"
          look="soft"
          tone="red"
          label={t('mobile.hr2.x.delete')}
          busy={busy !== null}
          onPress={remove}
        />
      )}
    </Panel>
  );
}

function QuotePanel({ employee }: Props) {
  const { t } = useTranslation();
  const now = useToday();
  const [kind, setKind] = useState<PayKind>('VACATION');
  const [days, setDays] = useState('14');
  const [month, setMonth] = useState(now.slice(0, 7));
  const [leave_start, setStart] = useState('');
  const question = { kind, days, month, ...(kind === 'SICK' && { leave_start }) };
  const text = JSON.stringify(question);
  // Another question takes the answer away; pressed again, the same one is asked anew.
  const [asked, setAsked] = useState({ text: '', times: 0 });
  const quote = useAnswer(
    () => fetchPayQuote(employee, question),
    asked.text === text ? `${asked.times} ${text}` : null,
    {
      wait: 0,
      errorText: hrErr,
    },
  );
  return (
    <Panel title={t('mobile.hr2.w.pay_quote')}>
      <ChipSet
        options={PAY_KINDS}
        value={kind}
        onChange={setKind}
        labelOf={(one) => t(`mobile.hr2.w.pay_kinds.${one}`)}
      />
      <DecimalField label={t('mobile.hr2.w.days')} value={days} onChange={setDays} comma="first" />
      <MonthStepper period={month} onChange={setMonth} />
      {kind === 'SICK' && (
        <DayField
          label={t('mobile.hr2.w.leave_start')}
          value={leave_start}
          onChange={setStart}
          after={addDays(now, -800)}
          until={addDays(now, 400)}
          opens={now}
          clear={!!leave_start}
        />
      )}
      {quote.error ? <ErrorLine text={quote.error} /> : null}
      <Button
        label={t('mobile.hr2.w.calculate')}
        icon="calculator-variant-outline"
        busy={quote.busy}
        disabled={!days || isBadNumber(days)}
        onPress={() => setAsked({ text, times: asked.times + 1 })}
      />
      {quote.data && <QuoteCard quote={quote.data} />}
    </Panel>
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { monthFrom } from '@/core/paths';
import { hasPerm, useAuthStore } from '@/core/session';
import { today } from '@/ui/days';
import { MonthStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { PageBelow } from '@/workspaces/hr/kit';
import { SaveDaysBar, SubmitSheet } from '@/workspaces/hr/timesheet/actions';
import { DayList } from '@/workspaces/hr/timesheet/dayList';
import { TimesheetHead } from '@/workspaces/hr/timesheet/head';
import { ReasonSheet, type ReasonStep } from '@/workspaces/hr/timesheet/reasonSheet';
import { type SheetStep, StepButtons, stepsOf } from '@/workspaces/hr/timesheet/steps';
import { useTimesheet } from '@/workspaces/hr/timesheet/useTimesheet';
import { decideTimesheet, fillDays } from '@/workspaces/hr/timesheets';

export default function EmployeeTimesheet() {
  const { employee = '', ...when } = useParams();
  const month = monthFrom(when);
  return <Review key={`${employee} ${month}`} employee={employee} asked={month} />;
}

/** An employee's month: what the office fills in for him, and what it decides. `asked`: the month that the address names. */
function Review({ employee, asked }: { employee: string; asked: string | null }) {
  const { t } = useTranslation();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'hr.write'));
  const decides = useAuthStore(({ claims }) => hasPerm(claims, 'timesheet.approve', 'hr.write'));
  const [month, setMonth] = useState(() => asked ?? today().slice(0, 7));
  const [sheet, setSheet] = useState<'submit' | 'reason' | null>(null);
  const [reason, setReason] = useState<ReasonStep>('return');
  const [filled, setFilled] = useState<number | null>(null);
  const of = { employee, month };
  const work = useTimesheet(of);
  const { record, store, save } = work;
  useHeader({ title: record.data?.employee_name ?? t('mobile.hr2.w.nav.timesheets') });

  const open = (to: string) => {
    setFilled(null);
    setMonth(to);
  };
  const run = async (step: SheetStep) => {
    setFilled(null);
    if (step === 'fill')
      await record.act(
        step,
        () => fillDays(employee, month),
        (answer) => setFilled(answer?.filled ?? null),
      );
    else if (step === 'submit') {
      if (await save()) setSheet('submit');
    } else if (step === 'approve')
      await record.act(step, async ({ timesheet_id }) => {
        await store();
        await decideTimesheet(timesheet_id ?? '', employee, month, { action: step });
      });
    else if (step !== 'recall') {
      setReason(step);
      setSheet('reason');
    }
  };
  const close = () => setSheet(null);
  return (
    <>
      <PageBelow
        head={<MonthStepper period={month} onChange={open} />}
        record={record}
        foot={work.edits.changed.length > 0 && <SaveDaysBar month={work} />}
      >
        {(now) => (
          <>
            <TimesheetHead sheet={now} />
            <StepButtons steps={stepsOf(now, { edits, decides })} busy={record.busy} onPress={run} />
            {filled !== null && <Notice tone="green" text={t('mobile.hr2.w.ts.filled_n', { n: filled })} />}
            <DayList sheet={now} edits={work.edits} />
          </>
        )}
      </PageBelow>
      <SubmitSheet key={`submit ${month}`} month={work} of={of} visible={sheet === 'submit'} onClose={close} />
      <ReasonSheet
        key={`reason ${month}`}
        record={record}
        of={of}
        step={reason}
        visible={sheet === 'reason'}
        onClose={close}
      />
    </>
  );
}

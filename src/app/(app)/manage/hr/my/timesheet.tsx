/*
 * Lets the user step through months, fill in days, and submit or recall a month. For the chosen
 * month, useTimesheet supplies the loaded record, the unsaved edits and the save function, and the
 * save bar and submit sheet work on that same object. Submitting saves first, while a change
 * request for a day leads to the correction screen.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { yearMonth } from '@/core/paths';
import { today } from '@/ui/days';
import { MonthStepper } from '@/ui/monthPicker';
import { PageBelow } from '@/workspaces/hr/kit';
import { SaveDaysBar, SubmitSheet } from '@/workspaces/hr/timesheet/actions';
import { DayList } from '@/workspaces/hr/timesheet/dayList';
import { TimesheetHead } from '@/workspaces/hr/timesheet/head';
import { StepButtons, stepsOf } from '@/workspaces/hr/timesheet/steps';
import { useTimesheet } from '@/workspaces/hr/timesheet/useTimesheet';
import { recallTimesheet } from '@/workspaces/hr/timesheets';

/**
 * Goes to stepsOf together with the loaded sheet to choose the buttons: here the user owns and
 * edits the sheet but doesn't decide on it.
 */
const RIGHTS = { own: true, edits: true, decides: false };

/** A month of one's own: filled in day by day, then sent for approval. */
export default function MyTimesheet() {
  const router = useRouter();
  const [month, setMonth] = useState(() => today().slice(0, 7)); // it stays at midnight, when somebody may be typing
  const [submits, setSubmits] = useState(false);
  const of = { employee: null, month };
  const sheet = useTimesheet(of);
  const { record, edits, save } = sheet;
  // Edits must be stored before the month is sent, or the approval would miss them. The sheet
  // therefore opens only if save resolves to a truthy value.
  const submit = async () => {
    if (await save()) setSubmits(true);
  };
  // The month travels as separate y and m params, the shape from which the correction screen
  // builds it again.
  const askChange = (date: string) => {
    const { year, month: m } = yearMonth(month);
    router.navigate({ pathname: '/manage/hr/my/correction', params: { y: year, m, date } });
  };
  // Steps other than "recall" go to submit, so a new kind of step needs its own case in onPress.
  // SubmitSheet is keyed by month to start afresh when another month is chosen.
  return (
    <>
      <PageBelow
        head={<MonthStepper period={month} onChange={setMonth} />}
        record={record}
        foot={edits.changed.length > 0 && <SaveDaysBar month={sheet} />}
      >
        {(now) => (
          <>
            <TimesheetHead sheet={now} />
            <StepButtons
              steps={stepsOf(now, RIGHTS)}
              busy={record.busy}
              onPress={(step) => (step === 'recall' ? record.act(step, () => recallTimesheet(month)) : submit())}
            />
            <DayList sheet={now} edits={edits} onRequestChange={({ date }) => askChange(date)} />
          </>
        )}
      </PageBelow>
      <SubmitSheet key={month} month={sheet} of={of} visible={submits} onClose={() => setSubmits(false)} />
    </>
  );
}

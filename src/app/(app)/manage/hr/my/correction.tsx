/*
 * Loads a month's timesheet, copies one day of it into an editable form and sends the result with
 * a reason as a correction request. Month and date come from the route's params. Once the request
 * has gone through, the sent flag replaces the form with a result page, whose button closes the
 * screen.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { monthFrom } from '@/core/paths';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField, DigitField } from '@/ui/numberField';
import { isBadNumber } from '@/ui/numbers';
import { ResultPage } from '@/ui/resultPage';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { requestCorrection } from '@/workspaces/hr/corrections';
import { timesheetErr } from '@/workspaces/hr/errors';
import { correctionOf, wantedDay } from '@/workspaces/hr/timesheet/day';
import { fetchTimesheet, WORK_TYPES } from '@/workspaces/hr/timesheets';

/** Asks the office to change a day that is approved already. */
export default function CorrectionScreen() {
  // The timesheet screen sends y, m and date. The date is taken out here and the rest goes to
  // monthFrom, which puts the month together again. Missing values become empty strings, so the
  // form below has no undefined case to handle.
  const { date = '', ...when } = useParams();
  const month = monthFrom(when) ?? '';
  // The form values and the sent flag belong to one day, so both month and date are in the key. A
  // change of either remounts the form and drops what was typed for the other day.
  return <Correction key={`${month} ${date}`} month={month} date={date} />;
}

function Correction({ month, date }: { month: string; date: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/hr/my/timesheet');
  const [sent, setSent] = useState(false);
  // A null employee asks for the user's own sheet. If the month has no such date, find gives
  // undefined, and wantedDay gets the same input as it does for the blank start form.
  const record = useForm(
    () => fetchTimesheet({ employee: null, month }),
    ({ days }) => wantedDay(days.find((day) => day.date === date)),
    wantedDay(),
    { errorText: timesheetErr },
  );
  const { form, set } = record;
  const day = fmtDate(date);
  // When the record is missing, joined gets false in place of the day, so the title doesn't name a
  // day that couldn't be loaded.
  useHeader({ title: joined(t('mobile.hr2.w.ts.request_change'), !record.missing && day) });
  if (sent) {
    const title = t('mobile.hr2.w.ts.correction_sent');
    return (
      <ResultPage
        icon="check-circle-outline"
        tone="green"
        title={title}
        closeLabel={t('mobile.ui.ok')}
        onClose={close}
      />
    );
  }
  // The hours are checked before correctionOf builds the request, and an unreadable number is
  // refused with a message. The result page is opened from the last callback of act, not straight
  // after the call, because the request may still fail.
  const send = () =>
    isBadNumber(form.hours)
      ? record.refuse(t('mobile.crm2.bad_number'))
      : record.act(
          'send',
          () => requestCorrection(month, correctionOf(date, form)),
          () => setSent(true),
        );
  // A reason of spaces alone counts as none: trim turns it into an empty string, which disables
  // the submit button.
  return (
    <FormScreen record={record} saveLabel={t('mobile.hr2.w.submit')} disabled={!form.reason.trim()} onSave={send}>
      <FormSection icon="calendar-edit" title={day}>
        <ChoiceChips
          label={t('mobile.hr2.w.ts.work_type')}
          options={[...WORK_TYPES]}
          selected={form.work_type}
          onSelect={(work_type) => set({ work_type })}
          labelOf={(type) => t(`mobile.hr2.w.work_types.${type}`)}
        />
        <DecimalField
          comma="first"
          label={t('mobile.hr2.w.ts.hours')}
          value={form.hours}
          onChange={(hours) => set({ hours })}
        />
        <DigitField label={t('mobile.hr2.w.ts.ot_minutes')} value={form.ot} onChange={(ot) => set({ ot })} />
        <Field
          required
          multiline
          label={t('mobile.hr2.w.reason')}
          value={form.reason}
          onChangeText={(reason) => set({ reason })}
        />
      </FormSection>
    </FormScreen>
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { changedFields, sameFields } from '@/core/sameFields';
import { lookNow, ToldError } from '@/core/sendOnce';
import { fmtDate } from '@/ui/format';
import { useAskBack } from '@/ui/useAskBack';
import { useRecord } from '@/ui/useRecord';
import { timesheetErr } from '../errors';
import {
  type DayInput,
  fetchTimesheet,
  type SheetOf,
  saveDays,
  type Timesheet,
  type TimesheetDay,
} from '../timesheets';
import { type DayRow, fromDay, toInput, withType } from './day';

/** What was changed in a day, over the day as it is. */
const over = (day: TimesheetDay, change?: Partial<DayRow>): DayRow => {
  const row = { ...fromDay(day), ...change };
  return change ? withType(row, row.work_type) : row;
};

/** Days that are changed and not saved, by employee and date: they stay while the screen is open, whatever month it shows. */
export function useDayEdits({ employee }: SheetOf, sheet: Timesheet | null) {
  const [edits, setEdits] = useState<Record<string, Partial<DayRow>>>({});
  const keyOf = (date: string) => `${employee ?? ''}|${date}`;
  const editOf = ({ date, editable }: TimesheetDay) => (editable ? edits[keyOf(date)] : undefined);
  const rowOf = (day: TimesheetDay) => over(day, editOf(day));
  const days = (sheet?.days ?? []).filter(editOf);
  const changed = days.map(({ date }) => date);
  /** What has been changed since stays. */
  const drop = () =>
    setEdits((all) =>
      Object.fromEntries(
        Object.entries(all).filter(([key, edit]) => edit !== edits[key] || !changed.map(keyOf).includes(key)),
      ),
    );
  return {
    /** The dates of the shown month. */
    changed,
    /** The dates of all months that would be lost with the screen. */
    unsaved: Object.keys(edits)
      .map((key) => key.slice(-10))
      .sort(),
    rowOf,
    edit: (day: TimesheetDay, row: DayRow) =>
      setEdits((all) => ({ ...all, [keyOf(day.date)]: changedFields(fromDay(day), row) })),
    drop,
    inputs: () => days.map((day): DayInput => toInput(day.date, rowOf(day))),
    /** Whether a colleague has written something else into one of these days. */
    isOther: (there: Timesheet) =>
      days.some((day) => {
        const now = there.days.find(({ date }) => date === day.date);
        return !!now && !sameFields(fromDay(now), fromDay(day)) && !sameFields(fromDay(now), rowOf(day));
      }),
  };
}
export type DayEdits = ReturnType<typeof useDayEdits>;

const DECIDED = ['submit', 'approve', 'reject', 'return'];

/**
 * A month's timesheet with its unsaved days. `record.act` with the actions "submit", "approve", "reject" and "return" agrees
 * to its hours. What decides about the hours saves them first:
 *
 *   month.record.act('approve', async () => {
 *     await month.store();
 *     await decideTimesheet(…);
 *   });
 */
export function useTimesheet(of: SheetOf) {
  const { t } = useTranslation();
  const question = `${of.employee} ${of.month}`;
  const record = useRecord(() => fetchTimesheet(of), {
    question,
    title: t('mobile.hr2.action_failed'),
    errorText: timesheetErr,
    terms: ({ status, days }, action) =>
      DECIDED.includes(action) ? [status, days.map(({ date, entry }) => [date, entry])] : undefined,
  });
  const edits = useDayEdits(of, record.data);
  useAskBack(() => edits.unsaved.length > 0, {
    title: t('mobile.hr2.w.ts.unsaved', { n: edits.unsaved.length }),
    message: edits.unsaved.map(fmtDate).join(', '), // they may be in another month than the one that is shown
  });
  const store = async () => {
    const days = edits.inputs();
    if (days.length === 0) return;
    const there = await lookNow((signal) => fetchTimesheet(of, signal)).catch(() => null);
    if (there && edits.isOther(there)) {
      record.setData(there, question);
      throw new ToldError(t('mobile.common.changed'));
    }
    record.setData(await saveDays(of, days), question); // or the days would show as they were until the next load
    edits.drop();
  };
  /** Whether nothing is unsaved afterwards. */
  const save = async () => {
    let saved = edits.changed.length === 0;
    if (!saved)
      await record.act('save', store, () => {
        saved = true;
      });
    return saved;
  };
  return { record, edits, store, save };
}

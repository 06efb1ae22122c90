import { useState } from 'react';
import { useTranslation } from 'react-i18next';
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
import { type DayRow, fromDay, toInput } from './day';

/** Days that are changed and not saved, by employee and date: they stay while the screen is open, whatever month it shows. */
export function useDayEdits({ employee }: SheetOf, sheet: Timesheet | null) {
  const [edits, setEdits] = useState<Record<string, DayRow>>({});
  const keyOf = (date: string) => `${employee ?? ''}|${date}`;
  const editOf = ({ date, editable }: TimesheetDay) => (editable ? edits[keyOf(date)] : undefined);
  const changed = (sheet?.days ?? []).filter(editOf).map(({ date }) => date);
  const drop = (fits: (date: string, row: DayRow) => boolean) =>
    setEdits((all) =>
      Object.fromEntries(
        Object.entries(all).filter(([key, row]) => !key.startsWith(keyOf('')) || !fits(key.slice(-10), row)),
      ),
    );
  return {
    /** The dates of the shown month. */
    changed,
    /** The dates of all months that would be lost with the screen. */
    unsaved: Object.keys(edits)
      .map((key) => key.slice(-10))
      .sort(),
    rowOf: (day: TimesheetDay) => editOf(day) ?? fromDay(day),
    edit: (date: string, row: DayRow) => setEdits((all) => ({ ...all, [keyOf(date)]: row })),
    reset: () => drop((date) => changed.includes(date)),
    inputs: () => [...changed].sort().map((date) => toInput(date, edits[keyOf(date)])),
    /** They are saved: what has been changed since stays. */
    sent: (days: readonly DayInput[]) =>
      drop((date, row) => days.some((day) => JSON.stringify(day) === JSON.stringify(toInput(date, row)))),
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
      DECIDED.includes(action) ? [status, days.map(({ entry }) => entry)] : undefined,
  });
  const edits = useDayEdits(of, record.data);
  useAskBack(() => edits.unsaved.length > 0, {
    title: t('mobile.hr2.w.ts.unsaved', { n: edits.unsaved.length }),
    message: edits.unsaved.map(fmtDate).join(', '), // they may be in another month than the one that is shown
  });
  const store = async () => {
    const days = edits.inputs();
    if (days.length === 0) return;
    record.setData(await saveDays(of, days), question); // or the days would show as they were until the next load
    edits.sent(days);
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

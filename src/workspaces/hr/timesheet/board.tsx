/*
 * Shows one month of timesheets for all employees and lets a manager approve many at once or lock
 * and unlock the month. The month on show drives everything: it is the question of `useRecord`, it
 * tags the ticked ids, and it forms part of the key of the reason sheet. The loaded board decides
 * which rows get a checkbox and whether the month can be turned. Approving, locking and unlocking
 * all go through `record.act`, and `record.busy` tells their buttons apart. Pressing a row leaves
 * for that employee's own page.
 */
import { useRouter } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { yearMonth } from '@/core/paths';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, joined, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { MonthStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { dec, sumQty } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { TextSheet } from '@/ui/textSheet';
import { toneOf } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import { useToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import { timesheetErr } from '../errors';
import {
  approveTimesheets,
  type BoardRow,
  type BulkApproval,
  fetchTimesheetBoard,
  type PeriodAction,
  type TimesheetBoard,
  TS_TONE,
  turnPeriod,
} from '../timesheets';
import { StatusOfSheet } from './head';

/** The timesheets that can be approved from the board. */
const submittedIn = ({ rows }: TimesheetBoard): string[] =>
  rows.flatMap(({ status, timesheet_id }) => (status === 'SUBMITTED' && timesheet_id ? [timesheet_id] : []));

/** The hours that the board shows of a row; a dash for none. */
function hoursOf({ totals }: Pick<BoardRow, 'totals'>) {
  // Holiday and rest day hours share one figure, so 8 and 4 show as 12. A sum of zero is falsy and
  // becomes the dash.
  const off = sumQty([totals.ONSHORE_HOLIDAY_HOURS, totals.ONSHORE_REST_DAY_HOURS]);
  // These keys are also the endings of translation keys in `EmployeeRow`, and their order is the
  // order on the card. Renaming one changes which label is looked up.
  return {
    hours: dec(totals.ONSHORE_HOURS) || NONE,
    ot_hours: dec(totals.ONSHORE_OVERTIME_HOURS) || NONE,
    holiday_rest: off ? String(off) : NONE,
  };
}

/**
 * Ticks and the last result live in one value, so that setting new ticks replaces the result in
 * the same step.
 */
type Picked = { ids: string[] /** What became of the last ones. */; done: BulkApproval | null };
const NOTHING: Picked = { ids: [], done: null };

/** How far everybody's month is. Submitted timesheets are approved here all at once, and the month is locked. */
export function Board({ tabs }: { tabs: ReactNode }) {
  const { t } = useTranslation();
  const router = useRouter();
  // The first seven characters are year and month, the form "2031-04" that the sheet's title later
  // cuts apart again.
  const thisMonth = useToday().slice(0, 7);
  // As null is kept instead of the current month's text, the board moves on by itself when
  // `useToday` passes into a new month.
  const [chosen, setMonth] = useState<string | null>(null); // null: this month
  const month = chosen ?? thisMonth;
  // The ticks carry the month they were made in. If the month on show differs, the next line reads
  // `NOTHING` instead, so ids of one month are not approved under another, even when the month
  // changed without `show`.
  const [picked, setPicked] = useState({ ...NOTHING, month });
  const { ids, done } = picked.month === month ? picked : NOTHING;
  // Leaving out `done` sets it to null, so the next tick also removes the notice about the last
  // approval.
  const pick = (ids: string[], done: Picked['done'] = null) => setPicked({ month, ids, done });
  // What the sheet was opened for: should a colleague be quicker, the next press doesn't undo it.
  const [turn, setTurn] = useState<{ to: PeriodAction; open: boolean }>({ to: 'lock', open: false });
  // `pick` still holds the month being left here, so it empties that month's ticks. Coming back to
  // it later finds nothing ticked.
  const show = (to: string) => {
    setMonth(to);
    pick([]);
  };

  const record = useRecord(() => fetchTimesheetBoard(month), {
    question: month,
    title: t('mobile.hr2.action_failed'),
    errorText: timesheetErr,
    // For an approval this lists id and totals of each ticked row, so ticking "a" alone gives
    // [["a", its totals]]. The other actions have no terms. A row without a timesheet falls back
    // to '', which cannot be ticked because `submittedIn` leaves it out.
    terms: ({ rows }, action) =>
      action === 'approve'
        ? rows.flatMap((one) => (ids.includes(one.timesheet_id ?? '') ? [[one.timesheet_id, one.totals]] : []))
        : undefined,
  });
  const board = record.data;
  // Until the board is loaded this says 'lock', but the button that uses it is drawn only with a
  // board.
  const action: PeriodAction = board?.period_status === 'LOCKED' ? 'unlock' : 'lock';
  // Only `open` changes. `to` is part of the sheet's key and picks its texts, so resetting it here
  // would replace the sheet with a new one while it closes.
  const close = () => setTurn({ ...turn, open: false });
  // Uses `turn.to`, fixed when the sheet was opened, and not `action`, which follows each reload.
  // The flag is set only in the callback, so the sheet gets false when the callback did not run.
  const send = async (reason: string) => {
    let turned = false;
    await record.act(
      turn.to,
      () => turnPeriod(month, turn.to, reason),
      () => {
        turned = true;
        close();
      },
    );
    return turned;
  };
  // The answer empties the ticks and becomes `done`, from which the notice counts approved and
  // skipped timesheets.
  const approve = () =>
    record.act(
      'approve',
      () => approveTimesheets(ids, month),
      (answer) => pick([], answer),
    );
  // The month is split because the employee's page takes year and month as separate parameters,
  // `y` and `m`.
  const open = (employee: string) => {
    const { year, month: m } = yearMonth(month);
    router.navigate({ pathname: '/manage/hr/timesheets/[employee]', params: { employee, y: year, m } });
  };

  const offered = board ? submittedIn(board) : [];
  // With nothing offered, 0 equals 0 and this is true, but the button that reads it appears only
  // when something is offered.
  const all = ids.length === offered.length;
  return (
    <>
      <ListFrame
        items={board?.rows ?? null}
        keyOf={(row) => row.employee_id}
        row={(row) => {
          // An employee without a timesheet gets '', which is never among the offered ids. Such a
          // row therefore receives undefined for `on` and has no checkbox.
          const id = row.timesheet_id ?? '';
          const on = ids.includes(id);
          return (
            <EmployeeRow
              row={row}
              on={offered.includes(id) ? on : undefined}
              onTick={() => pick(on ? ids.filter((one) => one !== id) : [...ids, id])}
              onPress={() => open(row.employee_id)}
            />
          );
        }}
        head={
          <>
            {tabs}
            <MonthStepper period={month} onChange={show} />
            {board && <Counts board={board} />}
            {board && (
              <View style={kit.wrap}>
                {offered.length > 0 && (
                  <Button
                    look="line"
                    tone="grey"
                    label={t(all ? 'mobile.hr2.x.select_none' : 'mobile.hr2.x.select_all')}
                    onPress={() => pick(all ? [] : offered)}
                    style={styles.button}
                  />
                )}
                {ids.length > 0 && (
                  <Button
                    tone="green"
                    label={t('mobile.hr2.w.ts.approve_n', { n: ids.length })}
                    busy={record.busy === 'approve'}
                    onPress={approve}
                    style={styles.button}
                  />
                )}
                <Button
                  look="line"
                  icon={action === 'lock' ? 'lock-outline' : 'lock-open-variant-outline'}
                  label={t(`mobile.hr2.w.ts.${action}_period`)}
                  disabled={action === 'lock' && !board.can_lock}
                  onPress={() => setTurn({ to: action, open: true })}
                  style={styles.button}
                />
              </View>
            )}
            {done && (
              <Notice
                tone="green"
                text={t('mobile.hr2.w.ts.bulk_result', { a: done.approved.length, s: done.skipped.length })}
              />
            )}
          </>
        }
        error={record.error}
        errorAbove
        empty={t('mobile.hr2.ts.empty')}
        refreshing={record.refreshing}
        onRefresh={() => record.reload(true)}
      />
      <TextSheet
        key={`${month} ${turn.to}`}
        visible={turn.open}
        title={joined(t(`mobile.hr2.w.ts.${turn.to}_period`), `${month.slice(5)}.${month.slice(0, 4)}`)}
        hint={t(`mobile.hr2.w.ts.${turn.to}_hint`)}
        label={t('mobile.hr2.w.reason')}
        confirm={t(`mobile.hr2.w.ts.${turn.to}_period`)}
        keep
        busy={record.busy === turn.to}
        onSubmit={send}
        onClose={close}
      />
    </>
  );
}

function Counts({ board }: { board: TimesheetBoard }) {
  const { t } = useTranslation();
  // Shown only when the board gives a reason against locking. The reason itself is not printed;
  // its presence is enough to bring up this count.
  const undecided = t('mobile.hr2.w.ts.undecided', { count: board.undecided ?? 0 });
  return (
    <>
      <View style={kit.wrap}>
        {Object.entries(board.counts).map(([status, n]) => (
          <Pill
            key={status}
            label={`${codeText('mobile.hr2.w.ts.status.', status)}: ${n}`}
            tone={toneOf(TS_TONE, status)}
          />
        ))}
        {board.period_status === 'LOCKED' && <Pill label={t('mobile.hr2.w.ts.period_locked')} tone="blue" />}
      </View>
      {!!board.cannot_lock_reason && (
        <Text style={kit.muted}>{`${t('mobile.hr2.w.ts.cannot_lock')}: ${undecided}`}</Text>
      )}
    </>
  );
}

type RowProps = {
  row: BoardRow;
  /** Whether it is ticked; undefined for one that can't be. */
  on: boolean | undefined;
  onTick: Press;
  onPress: Press;
};

/**
 * Checkbox and facts are two separate press areas side by side, so ticking a row doesn't open the
 * employee. The checkbox carries the employee's name because it has no text of its own.
 */
function EmployeeRow({ row, on, onTick, onPress }: RowProps) {
  const name = joined(row.employee_name, row.employee_no);
  const hours = Object.entries(hoursOf(row)).map(([what, n]) => `${codeText('mobile.hr2.w.ts.', what)}: ${n}`);
  return (
    <View style={[kit.card, styles.row]}>
      {on !== undefined && (
        <Tap role="checkbox" name={name} on={on} onPress={onTick} style={styles.tick}>
          <TickBox on={on} />
        </Tap>
      )}
      <Tap onPress={onPress} style={styles.facts}>
        <Text style={kit.title}>{name}</Text>
        <StatusOfSheet status={row.status} />
        <Text style={kit.muted}>{joined(...hours)}</Text>
        {!!row.submitted_at && <Text style={kit.muted}>{fmtDate(row.submitted_at)}</Text>}
        {!!row.warnings && <Text style={kit.error}>{row.warnings}</Text>}
      </Tap>
    </View>
  );
}

const styles = StyleSheet.create({
  button: { flexGrow: 1 },
  row: { flexDirection: 'row' },
  tick: { width: 48, alignItems: 'center', paddingTop: 14 },
  facts: { flex: 1, gap: 4, padding: 14 },
});

import { isRefusal } from '@/core/api';
import { lookNow, ToldError, UnsureError } from '@/core/sendOnce';
import { onOtherUser } from '@/core/stored';
import { timeLimit } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import { addDays } from '@/ui/days';
import { fmtDate, joined } from '@/ui/format';
import { projectErr } from '../errors';
import { todayIndex } from '../hours';
import { fetchWeek, type PrjWeek, saveWeek, submitWeek } from '../timesheets';
import { type Clash, mergeWeek } from './merge';
import { copiedRows, dayTotals, hasUnsaved, NO_WEEK, usePrjWeek } from './store';

/*
 * The ways of a written week to the server and back. They take turns, and meanwhile nobody writes in it: so no answer falls
 * on hours that were typed after it was asked for, and no save puts back what a stopped timer has just booked.
 */

const { getState: held, setState } = usePrjWeek;

let user = 0; // counts who was signed in
let last: Promise<unknown> = Promise.resolve();
onOtherUser(() => {
  user++;
  last = Promise.resolve();
  setState(NO_WEEK);
});

type Show = (week: PrjWeek) => void;
/** `show` puts an answer in place of what is written. The day changes with the week only. */
function inTurn<T>(work: (show: Show) => Promise<T>): Promise<T> {
  const me = user;
  const check = () => {
    if (user !== me) throw new Error('another user has signed in');
  };
  const show: Show = (week) => {
    check();
    const isOther = held().week?.week_start !== week.week_start;
    held().load(week, isOther ? todayIndex(week.week_start) : undefined);
  };
  setState(({ running }) => ({ running: running + 1 }));
  const mine = last.then(() => {
    check();
    return work(show);
  });
  last = mine.catch(() => {});
  return mine.finally(() => {
    if (user === me) setState(({ running }) => ({ running: running - 1 }));
  });
}

const LONGEST = 30_000; // the next one in turn waits, too
/** A week that is shown already is not waited for long. */
const read = (week_start: string) => {
  const ask = (signal: AbortSignal) => fetchWeek(week_start, signal);
  return held().week?.week_start === week_start ? lookNow(ask) : timeLimit(LONGEST, ask);
};

const clashText = (week_start: string, { project, day, there }: Clash) =>
  `${joined(day === null ? null : fmtDate(addDays(week_start, day)), project)}: ${there}`;

/** Saves what is written, if anything is. */
async function save(show: Show) {
  const { week, rows, base, sent } = held();
  if (!week || !hasUnsaved(held())) return;
  const { week_start } = week;
  const there = await read(week_start);
  const merged = mergeWeek({ rows, base, sent }, there.rows);
  if (held().week !== week) throw new Error('another user has signed in');
  setState({ week: there, rows: merged.rows, base: merged.base, sent: [] });
  if (merged.clashes.length > 0) {
    const what = merged.clashes.map((one) => clashText(week_start, one)).join('; ');
    throw new ToldError(i18n.t('mobile.prj.week_clash', { what }));
  }
  if (!hasUnsaved(held())) return;
  const body = merged.rows
    .filter(({ project_id }) => project_id)
    .map(({ project_id, task_id, change_id, billable, note, hours }) => ({
      ...{ project_id, task_id, change_id, billable, note, hours },
    }));
  try {
    show(await saveWeek(week_start, body));
  } catch (e) {
    if (!isRefusal(e) && held().week === there) setState({ sent: merged.rows });
    throw e;
  }
}

/** Shows a week as the server has it. One with unsaved hours stays as it is, and another one is saved first. */
export const openWeek = (week_start: string) =>
  inTurn(async (show) => {
    const isShown = held().week?.week_start === week_start;
    if (!isShown) await save(show);
    if (!isShown || held().old || !hasUnsaved(held())) show(await read(week_start));
    return week_start;
  });

/** Forgets what is written and not saved. */
export const dropUnsaved = () => setState(({ base }) => ({ rows: base, sent: [] }));

export const saveHours = () => inTurn(save);

/** For what changes the week on the server: nobody writes in it until it has been loaded again. */
async function changing<T>(work: () => Promise<T>): Promise<T> {
  const { week } = held();
  setState({ old: week !== null });
  try {
    return await work();
  } finally {
    if (week) openWeek(week.week_start).catch(() => {}); // its screen has a way to load it
  }
}

/** Submits the hours as they are shown. What has come to them on another phone or computer is shown first. */
export const submitHours = () =>
  inTurn(async (show) => {
    const shown = held();
    if (hasUnsaved(shown)) await save(show);
    else if (shown.week) show(await read(shown.week.week_start));
    const { week } = held();
    if (!week || week.state === 'submitted') return;
    if (dayTotals(held()) !== dayTotals(shown)) throw new ToldError(i18n.t('mobile.common.changed'));
    await changing(() =>
      submitWeek(week.week_start).catch((e) => {
        if (!(e instanceof UnsureError)) setState({ old: false });
        throw e;
      }),
    );
  });

/** Adds the rows of the week before, without hours. */
export const copyLast = () =>
  inTurn(async () => {
    const { week } = held();
    if (!week) return;
    const before = await read(addDays(week.week_start, -7));
    if (held().week !== week) return;
    for (const row of copiedRows(held().rows, before)) held().putRow(null, row);
  });

/** Stops the timer, which writes into the week: what is typed there is saved first, or else the timer goes on. */
export const stopBesideWeek = <T>(stop: () => Promise<T>) =>
  inTurn(async (show) => {
    await save(show).catch((e) => {
      throw new ToldError(i18n.t('mobile.prj.week_unsaved', { why: projectErr(e, 'save') }));
    });
    return changing(stop);
  });

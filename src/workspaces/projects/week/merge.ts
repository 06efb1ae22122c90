import { newKey } from '@/core/mergeRows';
import { hrs } from '../hours';
import type { PrjWeekRow } from '../timesheets';

/** A row as it is written on the phone: its hours are typed texts. The server's rows have no id, so the phone gives a key. */
export type WeekRow = Omit<PrjWeekRow, 'hours'> & { key: string; hours: string[] };

export const toRow = (row: PrjWeekRow): WeekRow => ({ ...row, key: newKey(), hours: row.hours.map(hrs) });

const headOf = ({ project_id, task_id, change_id, billable, note }: WeekRow) =>
  JSON.stringify([project_id, task_id || null, change_id || null, billable, note || null]);
const sameHead = (a: WeekRow, b: WeekRow) => headOf(a) === headOf(b);
const sameRow = (a: WeekRow, b: WeekRow) => sameHead(a, b) && a.hours.map(hrs).join() === b.hours.map(hrs).join();

type Written = {
  rows: readonly WeekRow[];
  /** As they were loaded. */
  base: readonly WeekRow[];
  /** As they went out last, when the answer was lost: the server may have these or the loaded ones. */
  sent: readonly WeekRow[];
};
/** Hours that were changed both here and elsewhere; without a day the whole row is gone there. */
export type Clash = { project: string | null; day: number | null; there: string };

/**
 * What was written here, over the week as the server has it now. Hours that nobody has touched here go as they are there, and
 * so do rows that have come since, such as a timer's.
 */
export function mergeWeek({ rows, base, sent }: Written, there: readonly PrjWeekRow[]) {
  const formsOf = (key: string) => [...sent, ...base].filter((row) => row.key === key);
  const keys = [...new Set([...rows, ...base, ...sent].map(({ key }) => key))];
  const others = there.filter(({ locked }) => !locked).map(toRow);
  const found = new Map<string, WeekRow>();
  for (const isSame of [sameRow, sameHead]) {
    for (const key of keys.filter((one) => !found.has(one))) {
      const at = others.findIndex((one) => formsOf(key).some((form) => isSame(form, one)));
      if (at >= 0) found.set(key, { ...others.splice(at, 1)[0], key });
    }
  }

  const clashes: Clash[] = [];
  const mine = rows.flatMap((row) => {
    const [forms, now] = [formsOf(row.key), found.get(row.key)];
    const project = row.project_name;
    if (!now) {
      if (!base.some(({ key }) => key === row.key)) return [row];
      if (forms.every((form) => sameRow(form, row))) return [];
      clashes.push({ project, day: null, there: '0' });
      return [row];
    }
    const hours = row.hours.map((typed, day) => {
      const [own, newest] = [hrs(typed), hrs(now.hours[day])];
      const before = forms.map((form) => hrs(form.hours[day]));
      if (own === newest || before.includes(newest)) return typed;
      if (before.every((one) => one === own)) return newest;
      clashes.push({ project, day, there: newest });
      return typed;
    });
    return [{ ...(forms.every((form) => sameHead(form, row)) ? now : row), hours }];
  });
  const removed = [...found.values()].filter(({ key }) => !rows.some((row) => row.key === key));
  const back = removed.filter((now) => {
    const isKnown = (text: string, day: number) => formsOf(now.key).some((form) => hrs(form.hours[day]) === hrs(text));
    const day = now.hours.findIndex((text, i) => !isKnown(text, i));
    if (day >= 0) clashes.push({ project: now.project_name, day, there: hrs(now.hours[day]) });
    return day >= 0;
  });
  return { rows: [...mine, ...back, ...others], base: [...found.values(), ...others], clashes };
}

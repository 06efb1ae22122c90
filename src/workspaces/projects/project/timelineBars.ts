import type { PrjTask } from '../projects';

export type Dated = PrjTask & { start_date: string; due_date: string };

/** The tasks that have both days, the earliest first. */
export const datedTasks = (tasks: readonly PrjTask[]): Dated[] =>
  tasks
    .filter((task): task is Dated => !!task.start_date && !!task.due_date)
    .sort((a, b) => order(a.start_date, b.start_date) || order(a.due_date, b.due_date));
const order = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);

export type Scale = { from: string; to: string };
/** From the first start to the last due day; null without tasks. */
export function scaleOf(tasks: readonly Dated[]): Scale | null {
  const to = tasks
    .map(({ due_date }) => due_date)
    .sort()
    .at(-1);
  return to ? { from: tasks[0].start_date, to } : null;
}

const days = (from: string, to: string) => (Date.parse(to) - Date.parse(from)) / 86_400_000;
const span = ({ from, to }: Scale) => Math.max(days(from, to) + 1, 1);
const LEAST = 2;
type Scaled = Pick<Dated, 'start_date' | 'due_date'>;

/** Where a task's bar begins and how wide it is, in per cent. */
export function barOf({ start_date, due_date }: Scaled, scale: Scale): { left: number; width: number } {
  const begins = (days(scale.from, start_date) / span(scale)) * 100;
  const left = begins < 100 ? begins : 100 - LEAST; // the scale ends before a task that is due before it starts
  const width = ((days(start_date, due_date) + 1) / span(scale)) * 100;
  return { left, width: Math.min(Math.max(width, LEAST), 100 - left) };
}

/** Where today stands, in per cent; null beyond the day after the end. */
export function markOf(today: string, scale: Scale): number | null {
  const passed = days(scale.from, today);
  return passed < 0 || passed > span(scale) ? null : (passed / span(scale)) * 100;
}

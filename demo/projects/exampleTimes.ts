/*
 * Writes eleven weekly timesheet rows for three people on the first three sample projects, placed
 * relative to the current week. row combines a person, a number of weeks back and a project
 * through newRow, and days fills the seven daily hours. The sample projects must be in the tables
 * first, since example looks them up.
 */
import type { Company } from '../company';
import { day, type Row, uuid } from '../kit';
import { dayAfter, mondayOf } from './book';
import { example } from './exampleProjects';
import { newRow } from './timesheets';

/** This week is half written, the last one came back, the earlier ones are approved. Three people wait for approval. */
export function exampleTimes(company: Company): Row[] {
  const [main, timed, large] = [0, 1, 2].map((n) => example(company, n));
  const monday = mondayOf(day());
  const weeksAgo = (n: number) => dayAfter(monday, -7 * n);
  // Days since Monday, at most 4, so nothing is written ahead of today or on a weekend. On a
  // Wednesday it is 2, and days(3.5, 2) gives 3.5 three times and then four zeros.
  const until = Math.min(4, Math.round((Date.parse(day()) - Date.parse(monday)) / 86_400_000));
  const days = (hours: number, last = 4) => Array.from({ length: 7 }, (_, i) => (i <= last ? hours : 0));
  // fields is spread last and may set any other column. Its task ids such as 'task 0.7' follow the
  // positions in TASKS and must move with them.
  const row = (n: number, who: string, week: number, project: Row, fields: object) =>
    newRow(uuid(`person ${who}`), weeksAgo(week), { id: uuid(`time ${n}`), project_id: project.id, ...fields });
  return [
    row(0, 'consultant', 0, main, { task_id: uuid('task 0.7'), hours: days(3.5, until), note: 'Tərəzilər' }),
    row(1, 'consultant', 0, large, { hours: days(1, Math.floor(until / 2)), billable: false }),
    row(2, 'consultant', 1, main, {
      ...{ task_id: uuid('task 0.6'), hours: days(6), status: 'returned' },
      return_reason: 'Cümə axşamı müştəridə deyildiniz, saatları dəqiqləşdirin.',
    }),
    row(3, 'consultant', 1, large, { hours: days(2), status: 'approved' }),
    row(4, 'consultant', 2, main, { task_id: uuid('task 0.4'), hours: days(7.5), status: 'approved' }),
    row(5, 'consultant', 3, main, { task_id: uuid('task 0.3'), hours: days(5), status: 'approved' }),
    row(6, 'consultant', 3, main, { hours: days(1), status: 'approved', billable: false, note: 'Yol' }),
    row(7, 'consultant', 4, main, { hours: days(4), status: 'submitted', note: 'Şəbəkənin yoxlanması' }),
    row(8, 'seller', 1, timed, { task_id: uuid('task 1.0'), hours: days(2, 2), status: 'submitted' }),
    row(9, 'project-head', 1, main, { hours: days(1.25), status: 'submitted', note: 'Görüşlər' }),
    row(10, 'project-head', 2, large, { hours: days(3), status: 'approved' }),
  ];
}

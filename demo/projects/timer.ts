/*
 * Runs at most one timer for each person and turns it into hours on that person's weekly sheet.
 * Start stores the timer under the person's own id, which is how the other routes find it. Stop
 * removes it, rounds the time and adds it to today's place in a row of tables.projectTimes.
 */
import type { Company } from '../company';
import { body, day, dec, done, find, need, now, refuse, sum, uuid } from '../kit';
import { dayAfter, isOpen, mondayOf } from './book';
import { TIMED } from './exampleProjects';
import { newRow } from './timesheets';

const STARTED = 83 * 60_000;

/** Who works on a project measures the time. */
export function projectTimer({ app, tables }: Company) {
  tables.projectTimers = [
    {
      ...{ id: uuid('person seller'), started_at: new Date(Date.now() - STARTED).toISOString() },
      ...{ project_id: TIMED.id, project_name: TIMED.name, task_id: null, note: 'Rəf planı', billable: true },
    },
  ];
  app.get('/projects/time/timer', (c) => {
    const me = need(c);
    return c.json(tables.projectTimers.find((one) => one.id === me.id) ?? null);
  });
  app.post('/projects/time/timer/start', async (c) => {
    const me = need(c);
    if (tables.projectTimers.some((one) => one.id === me.id)) refuse(409, 'timer_running', 'Taymer artıq işləyir.');
    const { project_id, task_id, note, billable } = await body(c);
    const project = find(tables.projects, project_id);
    if (!isOpen(project)) refuse(409, 'project_closed', 'Layihə bağlanıb.');
    const { name: project_name } = project;
    tables.projectTimers.push({ id: me.id, started_at: now(), project_id, project_name, task_id, note, billable });
    return done(c);
  });
  app.post('/projects/time/timer/stop', (c) => {
    const me = need(c);
    const running = tables.projectTimers.find((one) => one.id === me.id);
    if (!running) return refuse(409, 'no_timer', 'İşləyən taymer yoxdur');
    tables.projectTimers.splice(tables.projectTimers.indexOf(running), 1);

    const { project_id, task_id, note, billable } = running;
    const week = mondayOf(day());
    // Place of today in a week that starts on Monday: Wednesday gives 2.
    const today = [0, 1, 2, 3, 4, 5, 6].findIndex((i) => dayAfter(week, i) === day());
    const mine = tables.projectTimes.filter((row) => row.user_id === me.id && row.week_start === week);
    const free = 24 - sum(mine, (row) => row.hours[today]); // a forgotten timer fills the day at most
    // Rounds up to quarters of an hour, with one quarter as the least: 83 minutes are 5.53
    // quarters, so 6, which is 1.5 hours. The result is then cut to what the day has left.
    const hours = Math.min(Math.max(1, Math.ceil((Date.now() - Date.parse(running.started_at)) / 900_000)) / 4, free);
    const fields = { project_id, task_id, note, billable };
    // Spreading fields first gives both texts the same key order, without which equal rows could
    // differ.
    const isSame = (row: object) => JSON.stringify({ ...fields, ...row }) === JSON.stringify(fields);
    // Rows already submitted or approved are passed over, so the time then goes into a new draft.
    let row = mine.find(
      ({ status, project_id, task_id, note, billable }) =>
        ['draft', 'returned'].includes(status) && isSame({ project_id, task_id, note, billable }),
    );
    if (!row) {
      row = newRow(me.id, week, fields);
      tables.projectTimes.push(row);
    }
    row.hours[today] += hours;
    return c.json({ hours: dec(hours) });
  });
}

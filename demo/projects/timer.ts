import type { Company } from '../company';
import { need, refuse, uuid } from '../kit';

const STARTED = 83 * 60_000;

/** Who works on a project measures the time. */
export function projectTimer({ app, tables }: Company) {
  const started_at = new Date(Date.now() - STARTED).toISOString();
  tables.projectTimers = [
    { id: uuid('person seller'), started_at, project_name: 'Günəş Market: təchizat', note: 'Rəf planı' },
  ];
  app.get('/projects/time/timer', (c) => {
    const me = need(c);
    return c.json(tables.projectTimers.find((one) => one.id === me.id) ?? null);
  });
  app.post('/projects/time/timer/stop', (c) => {
    const me = need(c);
    const running = tables.projectTimers.find((one) => one.id === me.id);
    if (!running) return refuse(409, 'no_timer', 'İşləyən taymer yoxdur');
    tables.projectTimers.splice(tables.projectTimers.indexOf(running), 1);
    const quarters = Math.ceil((Date.now() - Date.parse(running.started_at)) / 900_000);
    return c.json({ hours: quarters / 4 });
  });
}

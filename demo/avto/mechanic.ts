/*
 * Gives a mechanic his list for today and lets him run the timer and ask for parts on his own
 * jobs. Job routes go through `own`, which finds the order by the job's id and refuses a job given
 * to somebody else. The timer route then answers with a newly built `dayFor`, so the list already
 * shows the new state.
 */
import type { Company } from '../company';
import { body, type Ctx, day, dayOf, done, find, need, notFound, type Row, refuse } from '../kit';
import type { Person } from '../people';
import { carOf, isClosed, madeAt, mustBeOpen, partLine, showJob, showOrder, timer, workedToday } from './workOrders';

/**
 * The order in which jobs are listed: what is being worked on comes first, what is finished last.
 */
const ORDER = ['running', 'paused', 'waiting_parts', 'queued', 'done'];

/** What a mechanic does: his own jobs, and the orders that they belong to. */
export function mechanicsDay({ app, tables }: Company) {
  // Null for a job without runs and also while its last run is still open.
  const lastRun = (job: Row) => job.runs.at(-1)?.to ?? null;

  function dayFor(me: Person) {
    // A finished job stays for the day on which its last run ended, even if the order has been
    // closed since. An unfinished one shows while its order is open. Orders planned for a later
    // day are held back, those without a plan are not.
    const mine = tables.workOrders.flatMap((order) =>
      (order.jobs as Row[])
        .filter((job) => job.mechanic_id === me.id && job.approval !== 'declined')
        .filter((job) => (job.work_status === 'done' ? dayOf(lastRun(job)) === day() : !isClosed(order)))
        .filter(() => !order.planned_start || dayOf(order.planned_start) <= day())
        .map((job) => ({ order, job })),
    );
    const rank = ({ job }: (typeof mine)[number]) => ORDER.indexOf(job.work_status);
    // Within one status the earlier plan comes first. A missing plan is compared as the word
    // "null", which sorts after the digits of a date.
    mine.sort((a, b) => rank(a) - rank(b) || String(a.order.planned_start).localeCompare(b.order.planned_start));
    const bays = new Map(tables.bays.map((bay) => [bay.id, bay.name]));
    return {
      employee: { name: me.name },
      worked_seconds_today: workedToday(tables, me.id),
      jobs: mine.map(({ order, job }) => ({
        ...showJob(job),
        wo_id: order.id,
        wo_no: order.wo_no,
        vehicle: carOf(tables, order.vehicle_id),
        bay_name: bays.get(order.bay_id) ?? null,
        planned_start: order.planned_start,
      })),
    };
  }
  /** His own job, with its order. */
  const own = (c: Ctx) => {
    const me = need(c, 'avto.mechanic');
    const id = c.req.param('job');
    const order = tables.workOrders.find((one) => one.jobs.some((job: Row) => job.id === id)) ?? notFound();
    const job = find(order.jobs as Row[], id);
    if (job.mechanic_id !== me.id) refuse(403, 'not_your_job', 'Bu iş başqa ustaya verilib.');
    return { me, order, job };
  };

  app.get('/avto/mechanic/jobs', (c) => c.json(dayFor(need(c, 'avto.mechanic'))));
  // The pattern lets only these three actions reach `timer`.
  app.post('/avto/mechanic/jobs/:job/:action{start|pause|finish}', (c) => {
    const { me, order, job } = own(c);
    timer(tables, order, job, c.req.param('action'), madeAt(c));
    return c.json(dayFor(me));
  });
  app.post('/avto/mechanic/jobs/:job/parts', async (c) => {
    const { order } = own(c);
    // Comes before the line is added, so a closed order can't gain parts.
    mustBeOpen(order);
    const { product_id, qty, note } = await body(c);
    order.parts.push(partLine(tables, product_id, qty, note));
    return done(c);
  });
  app.get('/avto/mechanic/orders/:id', (c) => {
    need(c, 'avto.mechanic', 'avto.service');
    return c.json(showOrder(tables, find(tables.workOrders, c.req.param('id'))));
  });
}

import type { AvtoMechanicDay, MyJob } from './mechanic';
import type { TimerWrite } from './mechanicActions';
import { type Clock, jobClock } from './serviceKit';
import { type AvtoServiceJob, TIMER_BECOMES } from './serviceOrders';

// A mechanic's day as his phone shows it: the server's answer, and over it what the server does not know yet.

type Timed = Pick<AvtoServiceJob, 'id' | 'work_status'> & { clock: Clock };
export type DayNow = {
  name: string;
  /** Counted once, however many jobs run. */
  worked: Clock;
  jobs: (MyJob & { clock: Clock })[];
};

/** The answer, which came at `loadedAt`. */
export function dayNow({ employee, worked_seconds_today, jobs }: AvtoMechanicDay, loadedAt: number): DayNow {
  const runs = jobs.some((job) => job.running_since);
  return {
    name: employee.name,
    worked: { seconds: worked_seconds_today, since: runs ? loadedAt : null },
    jobs: jobs.map((job) => ({ ...job, clock: jobClock(job, loadedAt) })),
  };
}

/** One that runs already goes on. One that starts counts from the press, also when that was before the answer. */
const started = (clock: Clock, at: number): Clock => (clock.since === null ? { ...clock, since: at } : clock);
/** It keeps the time of the press: what the server has counted since then is taken off again. */
const stopped = ({ seconds, since }: Clock, at: number): Clock => ({
  seconds: since === null ? seconds : Math.max(0, seconds + Math.floor((at - since) / 1000)),
  since: null,
});

/** The jobs after what was done with one of them: a mechanic works on one at a time. */
const withTimer = <J extends Timed>(jobs: readonly J[], { job_id, action, at }: TimerWrite): J[] =>
  jobs.map((job) => {
    const when = Date.parse(at);
    if (job.id === job_id) {
      const clock = (action === 'start' ? started : stopped)(job.clock, when);
      return { ...job, work_status: TIMER_BECOMES[action], clock };
    }
    if (action !== 'start' || job.work_status !== 'running') return job;
    return { ...job, work_status: 'paused', clock: stopped(job.clock, when) };
  });

/** The whole day after it. */
export function dayWith(day: DayNow, write: TimerWrite): DayNow {
  const jobs = withTimer(day.jobs, write);
  const runs = jobs.some((job) => job.clock.since !== null);
  return { ...day, jobs, worked: (runs ? started : stopped)(day.worked, Date.parse(write.at)) };
}

/** The hours that the jobs should take. */
export const normOf = (jobs: readonly Pick<AvtoServiceJob, 'norm_hours'>[]) =>
  jobs.reduce((sum, job) => sum + Number(job.norm_hours), 0);

/**
 * The job of an order that the screen's timer shows: the one asked for, else one that runs, with what still waits to be sent.
 * One that was not asked for may be a colleague's, whom a start elsewhere does not stop.
 */
export function chosenJob(
  jobs: readonly AvtoServiceJob[],
  asked: string | undefined,
  waiting: readonly TimerWrite[],
  loadedAt: number,
) {
  const mine = jobs.find(({ id }) => id === asked);
  const job = mine ?? jobs.find(({ running_since }) => running_since);
  if (!job) return null;
  const about = waiting.filter(({ job_id }) => mine || job_id === job.id);
  return about.reduce(withTimer, [{ ...job, clock: jobClock(job, loadedAt) }])[0];
}

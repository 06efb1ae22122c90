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
  /** The times of the presses that it has beyond the server's answer. */
  pressed: string[];
  /** Why the server didn't answer since. */
  error?: string;
};

/** The answer, which came at `loadedAt`. */
export function dayNow({ employee, worked_seconds_today, jobs }: AvtoMechanicDay, loadedAt: number): DayNow {
  const runs = jobs.some((job) => job.running_since);
  return {
    name: employee.name,
    worked: { seconds: worked_seconds_today, since: runs ? loadedAt : null },
    jobs: jobs.map((job) => ({ ...job, clock: jobClock(job, loadedAt) })),
    pressed: [],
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

/** The whole day after it. One that it has already doesn't count twice. */
export function dayWith(day: DayNow, write: TimerWrite): DayNow {
  if (day.pressed.includes(write.at)) return day;
  const jobs = withTimer(day.jobs, write);
  const runs = jobs.some((job) => job.clock.since !== null);
  const worked = (runs ? started : stopped)(day.worked, Date.parse(write.at));
  return { ...day, jobs, worked, pressed: [...day.pressed, write.at] };
}

/** The hours that the jobs should take. */
export const normOf = (jobs: readonly Pick<AvtoServiceJob, 'norm_hours'>[]) =>
  jobs.reduce((sum, job) => sum + Number(job.norm_hours), 0);

/** The jobs of an order, with what the mechanic who came for the job `asked` has still to send. It stops no colleague. */
export function jobsNow(
  jobs: readonly AvtoServiceJob[],
  asked: string | undefined,
  waiting: readonly TimerWrite[],
  loadedAt: number,
) {
  const find = (job: string | undefined) => jobs.find(({ id }) => id === job);
  return jobs.map((job) => {
    const his = waiting.filter(({ job_id }) => (find(job_id) ?? find(asked))?.mechanic_id === job.mechanic_id);
    return his.reduce(withTimer, [{ ...job, clock: jobClock(job, loadedAt) }])[0];
  });
}

import { smsUrl } from '@/core/phone';
import { getApiBase } from '@/core/server';
import { openLink } from '@/platform/links';
import type { Tone } from '@/ui/theme';
import type { AvtoServiceCar, AvtoServiceJob } from './serviceOrders';

// What the workshop's screens share: colours, times, links and names.

export const WO_TONE: Record<string, Tone> = {
  received: 'grey',
  diagnosis: 'purple',
  approval: 'orange',
  in_work: 'blue',
  paused: 'orange',
  waiting_parts: 'orange',
  ready: 'green',
  delivered: 'teal',
  cancelled: 'red',
};
export const WORK_TONE: Record<string, Tone> = {
  queued: 'grey',
  running: 'blue',
  paused: 'orange',
  waiting_parts: 'orange',
  done: 'green',
};
export const INSPECTION_TONE = { green: 'green', yellow: 'orange', red: 'red' } as const satisfies Record<string, Tone>;

// ---------------------------------------------------------------- times

/**
 * Time that runs on by the phone's own clock: so many seconds, and since when more are added to them. Null: it stands. The
 * server's `running_since` only tells that it runs, for its clock may differ from the phone's.
 */
export type Clock = { seconds: number; since: number | null };
export const clockSeconds = ({ seconds, since }: Clock, now: number) =>
  seconds + (since === null ? 0 : Math.max(0, Math.floor((now - since) / 1000)));
/** A job's time as an answer told it that came at `loadedAt`. */
export const jobClock = (
  { actual_seconds, running_since }: Pick<AvtoServiceJob, 'actual_seconds' | 'running_since'>,
  loadedAt: number,
): Clock => ({ seconds: actual_seconds, since: running_since ? loadedAt : null });

/** Whether a job takes longer than its norm. */
export const isOverNorm = (seconds: number, normHours: string | number) =>
  Number(normHours) > 0 && seconds > Number(normHours) * 3600;

// ---------------------------------------------------------------- links and names

/** A page of the company's site, which stands beside its `/api`. Null for an address that would lead elsewhere. */
export const siteUrl = (path: string | null | undefined): string | null =>
  path?.startsWith('/')
    ? getApiBase()
        .replace(/\/api\/?$/, '')
        .replace(/\/$/, '') + path
    : null;

/** A text message that waits to be sent; false when there is no app for it. `openWhatsApp` is in `core/phone`. */
export const openSms = (phone: string | null | undefined, text: string): Promise<boolean> =>
  openLink(`${smsUrl(phone ?? '')}?body=${encodeURIComponent(text)}`);

type Named = Partial<Pick<AvtoServiceCar, 'make' | 'model' | 'year' | 'plate'>>;
export const vehicleName = (car: Named | null | undefined): string =>
  car ? [car.make, car.model, car.year, car.plate].filter(Boolean).join(' ') : '';

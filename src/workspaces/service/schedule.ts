import { readClock } from '@/ui/days';
import { fmtDate, fmtTime, parseDmy } from '@/ui/format';
import { dec } from '@/ui/numbers';
import type { ServiceWorkOrder } from './workOrders';

/** When a job begins and how long it takes, as it is typed. */
export type ScheduleForm = { day: string; time: string; hours: string };

const MORNING = '09:00'; // for a day without a time

export function scheduleOf(order: Pick<ServiceWorkOrder, 'planned_start' | 'planned_date' | 'expected_hours'>) {
  const { planned_start, planned_date, expected_hours } = order;
  const day = planned_start ?? planned_date;
  return {
    day: day ? fmtDate(day) : '',
    time: planned_start ? fmtTime(planned_start) : '',
    hours: Number(expected_hours) > 0 ? dec(expected_hours) : '',
  };
}

/** The typed start on the clock on which it is shown, Baku's; null without a day. Or what of it can't be read. */
export function startOf({ day, time }: Pick<ScheduleForm, 'day' | 'time'>): { at: string | null } | 'date' | 'time' {
  if (!day.trim()) return { at: null };
  const date = parseDmy(day);
  if (!date) return 'date';
  const clock = readClock(time.trim() || MORNING);
  return clock ? { at: new Date(`${date}T${clock}:00+04:00`).toISOString() } : 'time';
}

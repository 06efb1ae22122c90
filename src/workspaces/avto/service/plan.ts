import { isoDay, readInstant, today } from '@/ui/days';
import { hourOf } from '../serviceKit';
import type { AvtoBay } from '../serviceLists';
import type { AvtoPlanItem, AvtoServicePlan } from '../servicePlan';

// The workshop's day by bays, and where an item of it can be moved to. Days and hours are those of the phone's clock.

export type Lane = { bay: AvtoBay | null; items: AvtoPlanItem[] };

const dayOf = (instant: string) => isoDay(new Date(readInstant(instant)));

/** A lane for each bay, and one for what has none or one that is switched off. */
export function lanesOf({ bays, items }: Pick<AvtoServicePlan, 'bays' | 'items'>, day: string): Lane[] {
  const shown = items
    .filter((item) => dayOf(item.starts_at) === day)
    .sort((a, b) => Number(a.starts_at > b.starts_at) - Number(a.starts_at < b.starts_at));
  const rest = shown.filter(({ bay_id }) => !bays.some(({ id }) => id === bay_id));
  return [
    ...bays.map((bay) => ({ bay, items: shown.filter(({ bay_id }) => bay_id === bay.id) })),
    ...(rest.length > 0 ? [{ bay: null, items: rest }] : []),
  ];
}

// ---------------------------------------------------------------- moving an item

/** "08" to "19" */
export const MOVE_HOURS = Array.from({ length: 12 }, (_, i) => String(8 + i).padStart(2, '0'));
const LEAST = 30 * 60_000;

export type Place = { bay: string | null; day: string; hour: string };

/** Where an item is offered first: at the full hour in which it starts now. */
export function placeOf({ bay, start = '' }: { bay?: string; start?: string }): Place {
  const at = new Date(readInstant(start));
  const hour = String(at.getHours()).padStart(2, '0');
  return {
    bay: bay || null,
    day: Number.isNaN(at.getTime()) ? today() : isoDay(at),
    hour: MOVE_HOURS.includes(hour) ? hour : MOVE_HOURS[0],
  };
}

/** A booking's new time, as long as before. */
export function movedTo({ day, hour }: Place, { start = '', end }: { start?: string; end?: string }) {
  const starts_at = hourOf(day, hour);
  const length = readInstant(end || start) - readInstant(start) || 0;
  return { starts_at, ends_at: new Date(Date.parse(starts_at) + Math.max(length, LEAST)).toISOString() };
}

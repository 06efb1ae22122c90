import { ToldError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { hourOf, isoDay, readInstant, today } from '@/ui/days';
import { bakuDay } from '@/ui/format';
import type { AvtoBay } from '../serviceLists';
import { type AvtoPlanItem, type AvtoServicePlan, fetchPlan } from '../servicePlan';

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

type Shown = { type?: string; id?: string; bay?: string; start?: string; end?: string };

/** The item as the plan has it now. On another day it can't be found: then it was moved away or received. */
export async function placeNow(item: Shown): Promise<Shown> {
  const { start = '', type, id } = item;
  if (Number.isNaN(readInstant(start))) return item;
  const { items } = await fetchPlan(bakuDay(start));
  const now = items.find((one) => one.id === id && (one.type === 'order') === (type === 'order'));
  if (!now) throw new ToldError(i18n.t('svcA.not_in_plan'));
  return { ...item, bay: now.bay_id ?? '', start: now.starts_at, end: now.ends_at ?? undefined };
}

/** A booking's new time, as long as before. */
export function movedTo({ day, hour }: Place, { start = '', end }: { start?: string; end?: string }) {
  const starts_at = hourOf(day, hour);
  const length = readInstant(end || start) - readInstant(start) || 0;
  return { starts_at, ends_at: new Date(Date.parse(starts_at) + Math.max(length, LEAST)).toISOString() };
}

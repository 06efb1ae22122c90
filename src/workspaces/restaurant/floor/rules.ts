import { num } from '@/ui/numbers';
import type { DiningArea, RestaurantTable } from '../tables';

const MOST = 100;
const USUAL = 4;
const whole = (text: string) => Math.round(num(text)) || 0;

/** The seats of a new table; what is no number is the usual table. */
export const newSeats = (text: string): number => Math.min(MOST, Math.max(1, whole(text) || USUAL));

/** The seats that a table can be changed to, else null. */
export function changedSeats(text: string): number | null {
  const seats = whole(text);
  return seats >= 1 && seats <= MOST ? seats : null;
}

type Group = { area: DiningArea | null; tables: RestaurantTable[] };
/** The tables by area; the last group has all whose area is not listed. */
export function byArea(areas: readonly DiningArea[], tables: readonly RestaurantTable[]): Group[] {
  const known = new Set(areas.map(({ id }) => id));
  const groups = areas.map((area): Group => ({ area, tables: tables.filter(({ area_id }) => area_id === area.id) }));
  groups.push({ area: null, tables: tables.filter(({ area_id }) => !area_id || !known.has(area_id)) });
  return groups.filter((group) => group.tables.length > 0);
}

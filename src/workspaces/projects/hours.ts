import { addDays, today } from '@/ui/days';
import { isBadMoney, isPlain, numberOf } from '@/ui/numbers';

// A timesheet's week and its hours, on the phone's calendar. `addDays` is in `ui/days`, `sendDec` in `ui/numbers`.

/** The Monday of a day's week. */
export const monday = (day = today()): string => addDays(day, -((new Date(day).getUTCDay() + 6) % 7));
const daysBetween = (from: string, to: string) => Math.round((Date.parse(to) - Date.parse(from)) / 86_400_000);
/** Where today stands in a week: 0 for its Monday, and in every other week. */
export function todayIndex(week_start: string, now = today()): number {
  const index = daysBetween(week_start, now);
  return index >= 0 && index < 7 ? index : 0;
}
export const isFuture = (week_start: string, index: number, now = today()): boolean => addDays(week_start, index) > now;

/** Hours as they are written in all of the projects: "7.5". */
export const hrs = (value: unknown): string =>
  String(Math.round(Number((numberOf(value as string) * 100).toPrecision(14))) / 100 + 0);

/** Whether a typed text is no number without a sign. Nothing typed is fine. */
export const badNum = (text: string): boolean => text.trim() !== '' && !isPlain(text);
/** The same for money, where 1,234 and 12.000 may be thousands. */
export const badSum = (text: string): boolean => badNum(text) || isBadMoney(text);

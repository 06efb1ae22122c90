import { addDays, hourOf, isoDay, readInstant } from '@/ui/days';
import type { ListedDrive } from '../testDrives';

// When a car can be driven, and which drives the list shows.

export const HOURS = [10, 11, 12, 13, 14, 15, 16, 17, 18, 19] as const;
export const MINUTES = [30, 45, 60, 90] as const;
export const FUEL_LEVELS = [25, 50, 75, 100] as const;

/** The days that can be chosen. */
export const driveDays = (today: string): string[] => [0, 1, 2, 3, 4, 5, 6].map((n) => addDays(today, n));

/** From an hour of the phone's clock on. */
export function slotOf(day: string, hour: number, minutes: number): { starts_at: string; ends_at: string } {
  const starts_at = hourOf(day, hour);
  return { starts_at, ends_at: new Date(Date.parse(starts_at) + minutes * 60_000).toISOString() };
}

export const DRIVE_FILTERS = ['upcoming', 'today', 'all'] as const;
export type DriveChip = (typeof DRIVE_FILTERS)[number];

const SHOWN: Record<DriveChip, (drive: ListedDrive, today: string) => boolean> = {
  upcoming: ({ status }) => status === 'booked' || status === 'started', // whatever the time
  today: ({ starts_at }, today) => isoDay(new Date(readInstant(starts_at))) === today,
  all: () => true,
};

/** What is to come first; among all drives the newest. */
export function driveRows<D extends ListedDrive>(drives: readonly D[], chip: DriveChip, today: string): D[] {
  const sign = chip === 'all' ? -1 : 1;
  return drives
    .filter((drive) => SHOWN[chip](drive, today))
    .sort((a, b) => (a.starts_at === b.starts_at ? 0 : a.starts_at < b.starts_at ? -sign : sign));
}

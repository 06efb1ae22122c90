import { addDays } from '@/ui/days';
import { periodRange } from '@/ui/periods';

/** The first and the last day of a report, by the phone's calendar. */
export type ReportDays = { date_from: string; date_to: string };

export const PRESETS = ['today', '7d', '30d', '90d', 'this_month', 'last_month'] as const;
export type Preset = (typeof PRESETS)[number];
const BACK: Partial<Record<Preset, number>> = { today: 0, '7d': 6, '30d': 29, '90d': 89 };

/** The days of a preset as seen from today. */
export function presetDays(preset: Preset, today: string): ReportDays {
  const back = BACK[preset];
  if (back !== undefined) return { date_from: addDays(today, -back), date_to: today };
  const { from, to } = periodRange(preset === 'this_month' ? 'month' : 'last_month', today);
  return { date_from: from, date_to: to };
}

/** Nothing is asked for while the last day is before the first one. */
export const isInOrder = ({ date_from, date_to }: ReportDays): boolean => date_from !== '' && date_from <= date_to;

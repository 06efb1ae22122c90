import { addDays } from '@/ui/days';
import { fmtDate } from '@/ui/format';

/** "21.12.2026 – 27.12.2026", by the week's Monday. */
export const weekText = (week_start: string): string => `${fmtDate(week_start)} – ${fmtDate(addDays(week_start, 6))}`;

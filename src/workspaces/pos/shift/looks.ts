import { fmtDateTime } from '@/ui/format';
import { colors, TINT } from '@/ui/theme';
import type { Shift } from '../shifts';

/** From when to when a shift ran. */
export const shiftTimes = ({ started_at, ended_at }: Shift) =>
  [started_at, ended_at].filter(Boolean).map(fmtDateTime).join(' → ');

/** Too little cash is red, too much is green. */
export const varianceColor = (variance: number) =>
  variance < 0 ? colors.danger : variance > 0 ? TINT.green.fg : undefined;

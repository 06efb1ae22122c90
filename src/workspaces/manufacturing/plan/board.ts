import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { dmy, isoDay, monthLabel } from '@/ui/days';
import { fmtDate, fmtTime, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';
import type { GanttBlock, GanttConflict, GanttPayload } from '../board';

export const VIEWS = ['day', 'week', 'month'] as const;
export type BoardView = (typeof VIEWS)[number];
/** Two midnights on the phone's clock; the second is no longer part of it. */
export type BoardRange = { start: Date; end: Date };

const midnight = (at: Date, days = 0) => new Date(at.getFullYear(), at.getMonth(), at.getDate() + days);

/** The day, the week from Monday on, or the month in which a moment lies. */
export function rangeFor(view: BoardView, at: Date): BoardRange {
  if (view === 'month') {
    const [year, month] = [at.getFullYear(), at.getMonth()];
    return { start: new Date(year, month, 1), end: new Date(year, month + 1, 1) };
  }
  const start = view === 'day' ? midnight(at) : midnight(at, -((at.getDay() + 6) % 7));
  return { start, end: midnight(start, view === 'day' ? 1 : 7) };
}
/** The same view, one earlier or later. */
export const step = (view: BoardView, at: Date, by: -1 | 1): Date =>
  view === 'month'
    ? new Date(at.getFullYear(), at.getMonth() + by, 1)
    : new Date(at.getFullYear(), at.getMonth(), at.getDate() + by * (view === 'day' ? 1 : 7), at.getHours());

export function rangeLabel(view: BoardView, { start, end }: BoardRange): string {
  const first = isoDay(start);
  if (view === 'month') return monthLabel(first, i18n.language);
  return view === 'day' ? dmy(first) : `${dmy(first).slice(0, 5)} – ${dmy(isoDay(midnight(end, -1)))}`;
}

type Center = { id: string; name: string; code: string };
export type BoardDay = { day: string; weekday: number; centers: (Center & { blocks: GanttBlock[] })[] };

/** What is planned, by day and by work centre; a block over midnight stands under both days. Free days are left out. */
export function daysOf(
  { blocks, work_centers }: Pick<GanttPayload, 'blocks'> & { work_centers: readonly Center[] },
  { start, end }: BoardRange,
  center: string | null,
): BoardDay[] {
  const timed = blocks
    .filter((one) => center === null || one.work_center_id === center)
    .map((block) => ({ block, from: Date.parse(block.start), to: Date.parse(block.end) }))
    .sort((a, b) => (a.block.start < b.block.start ? -1 : a.block.start > b.block.start ? 1 : 0));
  const days: BoardDay[] = [];
  for (let day = start; day < end; day = midnight(day, 1)) {
    const [from, to] = [day.getTime(), midnight(day, 1).getTime()];
    const byCenter = new Map<string, GanttBlock[]>();
    for (const one of timed) {
      if (one.from >= to || one.to <= from) continue;
      const { work_center_id } = one.block;
      const there = byCenter.get(work_center_id);
      if (there) there.push(one.block);
      else byCenter.set(work_center_id, [one.block]);
    }
    const centers = work_centers.flatMap(({ id, name, code }) => {
      const blocks = byCenter.get(id);
      return blocks ? [{ id, name, code, blocks }] : [];
    });
    if (centers.length > 0) days.push({ day: isoDay(day), weekday: day.getDay(), centers });
  }
  return days;
}

const STATUS_TONE: Partial<Record<string, Tone>> = { in_progress: 'purple', paused: 'orange', done: 'green' };
export const isLate = ({ late, status }: GanttBlock) => late && status !== 'done';
export const blockTone = (block: GanttBlock): Tone =>
  block.kind === 'maintenance' ? 'grey' : isLate(block) ? 'red' : (STATUS_TONE[block.status] ?? 'blue');
export const isMovable = ({ kind, status }: GanttBlock): boolean =>
  kind !== 'maintenance' && status !== 'done' && status !== 'cancelled';

/** "09:00 – 11:30", with the days where there are two. */
export function spanText({ start, end }: GanttBlock): string {
  const oneDay = isoDay(new Date(start)) === isoDay(new Date(end));
  return [start, end].map((at) => (oneDay ? '' : `${fmtDate(at).slice(0, 5)} `) + fmtTime(at)).join(' – ');
}

/** What stands in the way, in words; nothing for a kind that has none. */
export function conflictText(one: GanttConflict, centers: readonly Center[]): string {
  const key = 'mobile.mfg4.gantt.conflict';
  const po = one.po_no ?? '';
  if (one.type === 'overload') {
    const pct = Math.round(numberOf(one.load_pct));
    return i18n.t(`${key}.overload`, { wc: one.work_center ?? '', date: fmtDate(one.date), pct });
  }
  if (one.type === 'material') {
    const values = { po, product: one.product ?? '', qty: serverQty(one.shortage) };
    return one.eta
      ? i18n.t(`${key}.material`, { ...values, eta: fmtDate(one.eta) })
      : i18n.t(`${key}.material_no_eta`, values);
  }
  if (one.type !== 'maintenance') return '';
  const wc = centers.find(({ id }) => id === one.work_center_id)?.name ?? '';
  return i18n.t(`${key}.maintenance`, { po, wc, req: one.req_no ?? '' });
}
export const conflictType = (type: string) => codeText('mobile.mfg4.gantt.conflict.type.', type);

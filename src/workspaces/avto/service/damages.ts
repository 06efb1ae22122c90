import type { AvtoDamageMark } from '../serviceOrders';

// The marks on the drawing of a car. Their places are kept in percent, so that they fit a drawing of any size.

export const WIDEST = 260;
/** Of the drawing's width to its height. */
export const SHAPE = 0.55;
const REACH = 18; // points around the middle of a mark

type Place = { x: number; y: number };

const percent = (at: number, size: number) => Math.min(100, Math.max(0, Math.round((1000 * at) / size) / 10));

/** What a touch means on a drawing so wide: the number of the mark that it hits, or a new place. */
export function touched(marks: readonly AvtoDamageMark[], { x, y }: Place, width: number): number | Place {
  const height = width / SHAPE;
  const hit = marks.find((mark) => Math.hypot((mark.x / 100) * width - x, (mark.y / 100) * height - y) < REACH);
  return hit ? hit.n : { x: percent(x, width), y: percent(y, height) };
}

/** The number of the next mark. The others keep theirs. */
export const nextMark = (marks: readonly AvtoDamageMark[]) => Math.max(0, ...marks.map(({ n }) => n)) + 1;

import type { GanttBlock, GanttConflict, GanttPayload } from '../board';
import type { BoardDay } from './board';

type Row =
  | { type: 'day'; day: BoardDay }
  | { type: 'center'; name: string }
  | { type: 'block'; block: GanttBlock }
  | { type: 'hint' }
  | { type: 'conflicts'; count: number }
  | { type: 'conflict'; conflict: GanttConflict }
  | { type: 'links'; count: number }
  | { type: 'link'; link: GanttPayload['links'][number] }
  | { type: 'orders'; count: number }
  | { type: 'order'; order: GanttPayload['unscheduled'][number] };
/** A row of the page, and whether it is the first or the last of its card. */
export type BoardRow = Row & { key: string; first: boolean; last: boolean };

/** The cards of the board, row by row, since there may be a thousand of them. */
export function rowsOf(days: readonly BoardDay[], board: GanttPayload, hint: boolean): BoardRow[] {
  const rows: BoardRow[] = [];
  const card = (name: string, all: Row[]) =>
    all.forEach((row, i) => {
      rows.push({ ...row, key: `${name} ${i}`, first: i === 0, last: i === all.length - 1 });
    });
  for (const day of days) {
    card(day.day, [
      { type: 'day', day },
      ...day.centers.flatMap(({ name, code, blocks }): Row[] => [
        { type: 'center', name: `${name} · ${code}` },
        ...blocks.map((block): Row => ({ type: 'block', block })),
      ]),
    ]);
  }
  if (hint) card('hint', [{ type: 'hint' }]);
  const { conflicts, links, unscheduled } = board;
  card('conflicts', [
    { type: 'conflicts', count: conflicts.length },
    ...conflicts.map((conflict): Row => ({ type: 'conflict', conflict })),
  ]);
  card('links', [{ type: 'links', count: links.length }, ...links.map((link): Row => ({ type: 'link', link }))]);
  card('orders', [
    { type: 'orders', count: unscheduled.length },
    ...unscheduled.map((order): Row => ({ type: 'order', order })),
  ]);
  return rows;
}

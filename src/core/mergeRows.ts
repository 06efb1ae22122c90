import { sameFields } from './sameFields';

type Row = { id?: string | null };

/** The fields that somebody has changed in a row. */
const changesOf = <R extends object>(was: R, now: R): Partial<R> =>
  Object.fromEntries(
    Object.entries(now).filter(
      ([name, value]) => !sameFields({ [name]: (was as never)[name] ?? null }, { [name]: value }),
    ),
  ) as Partial<R>;

/**
 * The rows of a form once the record has changed: what somebody has changed in them lies over the newest ones, so that a
 * colleague's change of another row, or of another field, stands. A row taken out stays out unless it has changed meanwhile;
 * one that the record no longer has is gone. New rows have no id: `asSent` tells how one goes out, to know it again when it
 * has arrived though the answer was lost.
 */
export function mergeRows<R extends Row>(
  before: readonly R[],
  mine: readonly R[],
  newest: readonly R[],
  asSent: (row: R) => object = (row) => row,
): R[] {
  const byId = (rows: readonly R[]) => new Map(rows.filter((row) => row.id).map((row) => [row.id, row]));
  const [old, own] = [byId(before), byId(mine)];
  const arrived: R[] = [];
  const kept = newest.flatMap((row) => {
    const [was, now] = [old.get(row.id), own.get(row.id)];
    if (!was) arrived.push(row);
    if (!was) return [row];
    if (!now) return sameFields(was, row) ? [] : [row];
    const changes = changesOf(was, now);
    return [Object.keys(changes).length > 0 ? { ...row, ...changes } : row];
  });
  const added = mine.filter((row) => {
    if (row.id) return false;
    const { id: _, ...sent } = asSent(row) as Row;
    const at = arrived.findIndex((one) => sameFields(asSent(one), sent));
    if (at >= 0) arrived.splice(at, 1);
    return at < 0;
  });
  return [...kept, ...added];
}

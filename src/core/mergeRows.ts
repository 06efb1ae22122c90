import { changedFields, sameFields, sameRows } from './sameFields';

type Row = { id?: string | null; key?: string };
const nameOf = ({ id, key }: Row) => id ?? key;

/**
 * Keys for the lines of a document by what each is about, such as its product: "a 1", "a 2", "b 1". Where a save replaces
 * the lines, their own ids don't outlive it. Lines about the same thing are told apart by their place: once the first of them
 * is gone, what was typed in it lies over the second.
 */
export function keysOf<T>(lines: readonly T[], about: (line: T) => unknown): string[] {
  const counts = new Map<unknown, number>();
  return lines.map((line) => {
    const what = about(line);
    const count = (counts.get(what) ?? 0) + 1;
    counts.set(what, count);
    return `${what} ${count}`;
  });
}

let made = 0;
/** The key of a line that is added on the phone. It has no blank, unlike those of `keysOf`. */
export const newKey = (): string => `+${++made}`;
/** The key of the empty line that a form shows for a document without lines: it is new once something is typed in it. */
export const EMPTY_KEY = '+0';
export const isNewKey = (key: string | undefined): boolean => key?.startsWith('+') === true;

/** Whether a row of the newest ones is this one as it was sent. */
function isAsSent<R extends Row>(one: R, row: R, asSent: (row: R) => object): boolean {
  if (one === row || (row.id && row.id !== one.id)) return one === row;
  const { id: _, key: __, ...sent } = asSent(row) as Row;
  return sameFields(asSent(one), sent);
}

/** Where the newest rows are just those of one try, whose answer was lost: these, with what was changed since. */
function overArrived<R extends Row>(
  tries: readonly (readonly R[])[],
  mine: readonly R[],
  newest: readonly R[],
  asSent: (row: R) => object,
): R[] | null {
  const arrived = tries.find(
    (all) => all.length === newest.length && newest.every((one, i) => isAsSent(one, all[i], asSent)),
  );
  if (!arrived) return null;
  const places = new Map(arrived.map((row, i) => [nameOf(row) ?? row, i]));
  return mine.map((row) => {
    const at = places.get(nameOf(row) ?? row);
    return at === undefined ? row : { ...newest[at], ...changedFields(arrived[at], row) };
  });
}

/** Puts the merged rows in the order of somebody's own, unless that is the `usual` one. */
function inOrderOf<R extends Row>(mine: readonly R[], usual: readonly R[], merged: R[]): R[] {
  if (usual.every((row, i) => nameOf(row) === nameOf(mine[i]))) return merged;
  const places = new Map(mine.map((row, i) => [nameOf(row), i]));
  const placeOf = (row: R) => places.get(nameOf(row)) ?? mine.length;
  return merged.sort((a, b) => placeOf(a) - placeOf(b));
}

/**
 * The rows of a form once the record has changed: what somebody has changed in them lies over the newest ones, so that a
 * colleague's change of another row, or of another field, stands. A row taken out stays out unless it has changed meanwhile;
 * one that the record no longer has is gone. Rows are known by their `id`, or by a `key` where they have none. For a new
 * one `asSent` tells how it goes out, to know it again when it has arrived though the answer was lost. With `theirs` a field
 * that both have changed is as the colleague has it. `sent`: the rows as they may have gone out before. Over those that
 * have arrived so lies only what was changed since.
 */
export function mergeRows<R extends Row>(
  before: readonly R[],
  mine: readonly R[],
  newest: readonly R[],
  asSent: (row: R) => object = (row) => row,
  theirs = false,
  sent: readonly (readonly R[])[] = [],
): R[] {
  const since = sameRows(newest, before) ? null : overArrived([mine, ...sent], mine, newest, asSent);
  if (since) return since;
  const byName = (rows: readonly R[]) => new Map(rows.filter(nameOf).map((row) => [nameOf(row), row]));
  const [old, own] = [byName(before), byName(mine)];
  const out = sent.map(byName);
  /** How a row may have gone out before. */
  const triesOf = (row: R) => out.flatMap((rows) => rows.get(nameOf(row)) ?? []);
  const there = new Set(newest.map(nameOf));
  const isNew = (row: R) => {
    const was = old.get(nameOf(row));
    if (!was) return !before.includes(row);
    return isNewKey(was.key) && !there.has(was.key) && Object.keys(changedFields(was, row)).length > 0;
  };
  const arrived: R[] = [];
  const kept = newest.flatMap((row) => {
    const [was, now] = [old.get(nameOf(row)), own.get(nameOf(row))];
    if (!was && now) return [now]; // both have added it
    if (!was) {
      arrived.push(row);
      return [row];
    }
    if (was === now) return [row];
    const tries = triesOf(row);
    if (!now) return [was, ...tries].some((one) => sameFields(one, row)) ? [] : [row];
    const changes = changedFields(was, now);
    const since = tries.map((one) => changedFields(one, row));
    for (const name of Object.keys(changedFields(was, row)) as (keyof R)[]) {
      if (since.some((others) => !(name in others)))
        changes[name] = now[name]; // it has come from here
      else if (theirs) delete changes[name];
    }
    return [Object.keys(changes).length > 0 ? { ...row, ...changes } : row];
  });
  const added = mine.filter((row) => {
    if (!isNew(row) || kept.includes(row)) return false;
    for (const went of [row, ...triesOf(row)]) {
      const at = arrived.findIndex((one) => isAsSent(one, went, asSent));
      if (at < 0) continue;
      const [there] = arrived.splice(at, 1);
      if (went !== row) kept[kept.indexOf(there)] = { ...there, ...changedFields(went, row) };
      return false;
    }
    return true;
  });
  const removed = out.flatMap((rows) =>
    [...rows.values()].filter((row) => !old.has(nameOf(row)) && !own.has(nameOf(row))),
  );
  const isRemoved = (row: R) => arrived.includes(row) && removed.some((one) => isAsSent(row, one, asSent));
  const stays = (row: R) => {
    const now = own.get(nameOf(row));
    return now !== undefined && !isNew(now);
  };
  return inOrderOf(
    mine,
    [...before.filter(stays), ...mine.filter(isNew)],
    [...kept.filter((row) => !isRemoved(row)), ...added],
  );
}

export class IdError extends Error {}

/** An id as one piece of a path. "." and ".." would lead to another endpoint, and encoding leaves them alone. */
export function pathId(id: string | number): string {
  const text = String(id);
  if (text === '' || text === '.' || text === '..') throw new IdError(`not an id: "${text}"`);
  return encodeURIComponent(text);
}

const MONTH = /^\d{4}-(0[1-9]|1[0-2])$/;
/** YYYY-MM of the year and the month that a screen's address names; null when there is no such month. */
export function monthFrom({ y = '', m = '' }: { y?: string; m?: string }): string | null {
  const month = `${y}-${m.padStart(2, '0')}`;
  return MONTH.test(month) ? month : null;
}
/** The year and the month of YYYY-MM as numbers. */
export function yearMonth(month: string): { year: number; month: number } {
  if (!MONTH.test(month)) throw new IdError(`not a month: "${month}"`);
  return { year: Number(month.slice(0, 4)), month: Number(month.slice(5)) };
}
/** YYYY-MM as two pieces of a path: "2026/3". */
export const monthPath = (month: string) => Object.values(yearMonth(month)).join('/');

type Value = string | number | boolean | null | undefined;

/** "?a=1&b=2" of the given values, or "". What is missing or empty is left out; a list repeats its name. */
export function query(values: Record<string, Value | readonly Value[]>, { dropFalse = false } = {}): string {
  const params = new URLSearchParams();
  for (const [name, value] of Object.entries(values)) {
    for (const one of Array.isArray(value) ? value : [value]) {
      if (one === undefined || one === null || one === '' || (dropFalse && one === false)) continue;
      params.append(name, String(one));
    }
  }
  const text = params.toString();
  return text && `?${text}`;
}

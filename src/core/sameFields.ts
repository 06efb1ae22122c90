const isNone = (value: unknown) => value === null || value === undefined || value === '';
const DECIMAL = /^-?\d+(\.\d+)?$/;
const NO_CODE = /^-?(0|[1-9]\d*)(\.\d+)?$/; // "0501234567" is a phone number

/** The same value however it is written: "500.00" is 500, and an empty text is nothing. */
function isSame(there: unknown, sent: unknown, decimal = DECIMAL): boolean {
  if (there === sent) return true; // most rows of a long form
  if (isNone(there) || isNone(sent)) return isNone(there) && isNone(sent);
  if (typeof there === 'object' && typeof sent === 'object') {
    const names = [...new Set([...Object.keys(there as object), ...Object.keys(sent as object)])];
    return names.every((name) => isSame((there as never)[name], (sent as never)[name], decimal));
  }
  const isNumber = (value: unknown) => decimal.test(String(value));
  return isNumber(there) && isNumber(sent) && Number(there) === Number(sent);
}

/** Whether a record has what was sent, as far as it has such fields: to find out after a lost answer that it is there. */
export const sameFields = (there: object, sent: object): boolean =>
  Object.entries(sent).every(([name, value]) => !(name in there) || isSame((there as never)[name], value));

/** The same for the rows of a document, which stand in the order in which they were sent. */
export const sameRows = (there: readonly object[] | null | undefined, sent: readonly object[]): boolean =>
  (there?.length ?? 0) === sent.length && sent.every((row, i) => sameFields(there?.[i] ?? {}, row));

/** What was sent without the fields left open, which the server fills by itself. */
export const filledOf = <T extends object>(sent: T): Partial<T> =>
  Object.fromEntries(Object.entries(sent).filter(([, value]) => !isNone(value))) as Partial<T>;

/** The fields that somebody has changed. A form that sends no more puts nothing back that a colleague has changed. */
export const changedFields = <F extends object>(before: F, now: F): Partial<F> =>
  Object.fromEntries(
    Object.entries(now).filter(([name, value]) => !isSame(before[name as keyof F] ?? null, value, NO_CODE)),
  ) as Partial<F>;

const isRow = (one: unknown) => typeof one === 'object' && one !== null;
const isName = (one: unknown) => typeof one === 'string';

/** The same text for the same content; empty for none. */
function contentOf(part: unknown, isField = false): string {
  if (isNone(part)) return '';
  const isSet = part instanceof Set || part instanceof Map;
  if (isSet || Array.isArray(part)) {
    const parts = [...part];
    const isList = isSet || parts.every(isRow) || (isField && parts.every(isName));
    const all = parts.map((one) => contentOf(one));
    return all.length > 0 ? `[${(isList ? all.sort() : all).join()}]` : '';
  }
  if ((part as object).constructor === Object) {
    const fields = Object.entries(part as object).map(([name, value]) => [name, contentOf(value, true)]);
    const told = fields.filter(([name, text]) => text && name !== 'key').map((field) => field.join(':'));
    return `{${told.sort().join()}}`;
  }
  const isNumber = NO_CODE.test(String(part)) && Math.abs(Number(part)) < 1e15;
  return isNumber ? String(Number(part) + 0) : JSON.stringify(part);
}

/**
 * Whether two answers agree, however the server writes them: "5.00" is 5, a field that is missing is an empty one, and rows
 * and a field's names are the same in any order. Values side by side, such as from and to, have one. The key of a form's line
 * is made anew each time and doesn't count.
 */
export const sameTerms = (one: unknown, other: unknown): boolean => contentOf(one) === contentOf(other);

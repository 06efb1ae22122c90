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

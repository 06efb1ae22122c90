let made = 0;
/** Of a row that nobody has saved yet. */
export const newKey = (): string => `+${++made}`;

/**
 * Rows for a form. The server gives them new ids with each save, or none: they are known by what they are called, and by which
 * of that name they are.
 */
export function formRows<R extends object>(rows: readonly R[], nameOf: (row: R) => string) {
  const seen = new Map<string, number>();
  return rows.map((row) => {
    const name = nameOf(row);
    const nth = (seen.get(name) ?? 0) + 1;
    seen.set(name, nth);
    const id = `${name} ${nth}`;
    return { row, id, key: id };
  });
}

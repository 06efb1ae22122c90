import { shareNew } from './files';

export type Cell = string | number | null | undefined;

const NUMBER = /^[+-]?(\d+|\d{1,3}([ ,]\d{3})+)([.,]\d+)?$/; // also as amounts are written, -1 234,50

/** A spreadsheet runs what begins like a formula, and names come from outside: an apostrophe makes it a text. */
export function plainCell(cell: Cell): string {
  const text = String(cell ?? '');
  return /^[=+\-@\t\r]/.test(text) && !NUMBER.test(text) ? `'${text}` : text;
}

const quoted = (text: string, always: boolean) =>
  always || /[;"\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;

/**
 * A table as spreadsheets here open it: semicolons between the cells, and a mark that tells the letters' encoding. A cell
 * stands in quotation marks where it has to, or always.
 */
export const csvText = (rows: readonly (readonly Cell[])[], { quoteAll = false } = {}): string =>
  `\uFEFF${rows.map((row) => row.map((cell) => quoted(plainCell(cell), quoteAll)).join(';')).join('\n')}`;

/** The name of the file: of the title what any phone can store. */
export const csvName = (title: string): string => `${title.replace(/[^\p{L}\p{N} _-]/gu, '').trim() || 'report'}.csv`;

/** Writes a table on the phone and hands it over. Its first row names the columns. */
export const shareCsv = (title: string, ...table: Parameters<typeof csvText>) =>
  shareNew(csvName(title), csvText(...table), 'text/csv');

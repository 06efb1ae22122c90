import type { Cell } from '@/core/csv';
import { codeText } from '@/i18n/codeText';
import { monthNames } from '@/ui/days';
import { decimal, money, moneyPlain, NONE } from '@/ui/format';
import type { AvtoDashboardDetail, DashCell, DashRow } from '../figures';

// How the records behind a figure are written, on the screen and in the file.

const SUMS = ['revenue', 'cost', 'margin', 'invoice', 'value'];
const NUMBERS = [...SUMS, 'pct', 'hours', 'norm', 'actual', 'qty'];
const PREFIX: Record<string, string> = {
  stage: 'avto.st_',
  kind: 'mobile.avto2.dash.kind_',
  source: 'mobile.avto2.dash.src_',
};
/** Those that warn. */
export const isWarning = (column: string): boolean => ['aged', 'dead', 'comeback'].includes(column);

const isNone = (value: DashCell): value is null | undefined | '' =>
  value === null || value === undefined || value === '';

/** What both say in the same words; null for a number or a plain text. */
function wordOf(column: string, value: Exclude<DashCell, null | undefined>): string | null {
  if (typeof value === 'boolean') return value ? '✓' : '';
  return PREFIX[column] ? codeText(PREFIX[column], String(value)) : null;
}

export function cellText(column: string, value: DashCell): string {
  if (isNone(value)) return NONE;
  const word = wordOf(column, value);
  if (word !== null) return word;
  if (column === 'pct') return `${value}%`;
  return SUMS.includes(column) ? money(value as string | number) : String(value);
}

/** A spreadsheet that expects a comma would take 2.5 for the second of May. */
function fileCell(column: string, value: DashCell): Cell {
  if (isNone(value)) return '';
  return wordOf(column, value) ?? (NUMBERS.includes(column) ? decimal(value as string | number) : String(value));
}

export const columnName = (column: string): string => codeText('mobile.avto2.dash.col_', column);
export const reasonText = ({ reason }: DashRow): string => (reason ? codeText('mobile.avto2.dash.r_', reason) : '');

/** The table as a file, its first row naming the columns. */
export function tableOf({ columns, rows, excluded }: AvtoDashboardDetail): Cell[][] {
  const cells = (row: DashRow) => columns.map((column) => fileCell(column, row[column]));
  if (excluded.length === 0) return [columns.map(columnName), ...rows.map(cells)];
  return [
    [...columns, 'reason'].map(columnName),
    ...[...rows, ...excluded].map((row) => [...cells(row), reasonText(row)]),
  ];
}

const TOTAL_SUMS = ['revenue', 'cost', 'margin', 'invoice', 'value', 'income', 'avg_invoice', 'dead_value'];
/** What the text on how a figure is reckoned is filled with. */
export const totalTexts = (totals: AvtoDashboardDetail['totals']): Record<string, string> =>
  Object.fromEntries(
    Object.entries(totals).map(([name, value]) => {
      if (value === null) return [name, '-'];
      return [name, TOTAL_SUMS.includes(name) ? moneyPlain(value) : String(value)];
    }),
  );

/** Three letters for each month. Where two would be the same, the last letter tells them apart. */
export function shortMonths(language: string): string[] {
  const names = monthNames(language).map((name) => (language === 'az' ? name.replace(/^i/, 'İ') : name));
  const shorts = names.map((name) => name.slice(0, 3));
  return names.map((name, i) => {
    const isAlone = shorts.filter((short) => short === shorts[i]).length === 1;
    const short = isAlone ? shorts[i] : name.slice(0, 2) + name.slice(-1);
    return short[0].toUpperCase() + short.slice(1);
  });
}

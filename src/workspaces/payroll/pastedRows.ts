import { isBadMoney } from '@/ui/numbers';
import type { EarningsRow } from './earnings';

/** The cells of a line: cut at its tabs, else at its semicolons, and only without either at its commas. */
function cellsOf(line: string): string[] {
  const by = ['\t', ';'].find((mark) => line.includes(mark));
  return by ? line.split(by) : line.split(/,(?!$)/); // the last comma of a line parts nothing
}

/** A number for the server. A comma is its decimal mark, but "1,500" may be either: the server refuses it. */
function figure(cell: string): string {
  const text = cell.replace(/(?<=\d)\s+(?=\d)/g, '');
  return /,\d{3}$/.test(text) ? text : text.replace(',', '.');
}
const whole = (cell = '') => (cell !== '' && Number.isFinite(Number(cell)) ? Number(cell) : null);

/**
 * What was pasted from a sheet, one month of an employee a line: number, year, month, gross, what of it counts for vacation,
 * days worked, overtime. The server checks it.
 */
export const readPasted = (text: string): EarningsRow[] =>
  text
    .split('\n')
    .map((line) => line.trimEnd())
    .filter(Boolean)
    .map((line) => {
      const [no, year, month, gross, ...more] = cellsOf(line).map((cell) => cell.trim());
      const [vacation, days, overtime] = [0, 1, 2].map((i) => figure(more[i] ?? '') || null);
      return {
        employee_no: no,
        period_year: whole(year),
        period_month: whole(month),
        gross_earnings: gross === undefined ? undefined : figure(gross),
        vacation_eligible_earnings: vacation,
        days_worked: days,
        overtime_pay: overtime,
      };
    });

/** The numbers of the rows with an amount that is no number, or one such as 1.500, which may be one and a half thousand. */
export const unclearRows = (rows: readonly EarningsRow[]): number[] =>
  rows.flatMap(({ gross_earnings, vacation_eligible_earnings, overtime_pay }, i) => {
    const amounts = [gross_earnings, vacation_eligible_earnings, overtime_pay].map((amount) => amount ?? '');
    return isBadMoney(...amounts) ? [i + 1] : [];
  });

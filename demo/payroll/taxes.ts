import type { Company } from '../company';
import { type Row, round2, sum } from '../kit';
import { COUNTED, monthOfRun } from './earnings';
import type { Line } from './statutory';

/** What is paid to the state with a month's salaries; null until they are approved. */
export function payrollTaxOf({ tables }: Company, month: string, kind: 'social' | 'income'): number | null {
  const runs = tables.payrollRuns.filter((run) => COUNTED.includes(run.status) && monthOfRun(run) === month);
  if (runs.length === 0) return null;
  const codes = kind === 'income' ? /^INCOME_TAX$/ : /^(SPF|UNEMPLOYMENT|MEDICAL)_/;
  const lines: Line[] = runs.flatMap((run) => run.results.flatMap((row: Row) => row.lines));
  return round2(
    sum(
      lines.filter((line) => codes.test(line.code)),
      (line) => line.amount,
    ),
  );
}

import { i18n } from '@/i18n/i18n';
import { shiftMonth } from '@/ui/days';
import { sumMoney } from '@/ui/numbers';
import type { FaRun, RunRow } from '../runs';
import { amt } from '../texts';

const [AHEAD, BACK] = [12, 24];

/** The months that can be looked at, the newest first; the chosen one always among them. */
export function monthsAround(current: string, chosen: string): string[] {
  const months = Array.from({ length: AHEAD + 1 + BACK }, (_, i) => shiftMonth(current, AHEAD - i));
  return months.includes(chosen) ? months : [chosen, ...months];
}

/** What a posting would book now: the whole month, or what its postings lack. */
export const toPost = ({ status, total, difference }: FaRun) => (status === 'posted' ? difference : total);

/** The entry of the month in one line: each expense account with its sum, and what stands against them. */
export function entryLine({ rows, total }: Pick<FaRun, 'total'> & { rows: readonly RunRow[] }): string {
  const codeOf = (row: RunRow) => row.expense_account_code || '?';
  const debits = [...new Set(rows.map(codeOf))].sort().map((code) => {
    const sum = sumMoney(rows.filter((row) => codeOf(row) === code).map(({ amount }) => amount));
    return `${i18n.t('mobile.fin2.gl.dt')} ${code} ${amt(sum)}`;
  });
  return `${debits.join(' + ')} · ${i18n.t('mobile.fin2.gl.kt')} 1120 ${amt(total)}`;
}

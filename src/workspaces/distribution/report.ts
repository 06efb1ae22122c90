import { sumMoney } from '@/ui/numbers';
import type { ConsignmentReport } from './stores';

/** A server that does not report the deposit's value yet: it is taken from the stores, where they have come. */
export function withDepositValue(
  report: ConsignmentReport,
  stores: ReadonlyMap<string, number> | null,
): ConsignmentReport {
  if (report.total_deposit_value !== null && report.total_deposit_value !== undefined) return report;
  if (!stores) return report;
  const rows = report.rows.map((row) => ({
    ...row,
    deposit_value: row.deposit_value ?? stores.get(row.store_id) ?? null,
  }));
  return { ...report, rows, total_deposit_value: sumMoney(rows.map((row) => row.deposit_value ?? row.on_hand_value)) };
}

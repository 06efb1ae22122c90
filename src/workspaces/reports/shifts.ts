import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import type { ReportDays } from './days';
import { reportPath } from './query';

export type ShiftReportRow = {
  id: string;
  location_name: string | null;
  cashier_name: string | null;
  terminal_name: string | null;
  started_at: string;
  ended_at: string | null;
  /** "closed", or it is still open. */
  status: string;
  variance: Amount | null;
  opening_float: Amount;
  expected_cash: Amount;
  closing_counted: Amount | null;
};
export type ShiftsFilter = ReportDays & { location_id: string | null; status: 'open' | 'closed' | null };
export const fetchShiftsReport = async ({ date_from, date_to, location_id, status }: ShiftsFilter) =>
  (await api<{ rows?: ShiftReportRow[] }>(reportPath('/reports/shifts', { date_from, date_to, location_id, status })))
    .rows ?? [];

/** Of the difference between the cash expected and counted. */
export const varianceTone = (variance: number) => (variance < -0.01 ? 'out' : variance > 0.01 ? 'warn' : 'in');

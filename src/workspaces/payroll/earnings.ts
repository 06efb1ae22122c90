import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState } from '@/core/booked';
import { monthPath, pathId } from '@/core/paths';
import { hasPerm, useAuthStore } from '@/core/session';
import type { Hidden } from '@/workspaces/hr/employees';

/** What somebody has earned in a month: vacation, illness and trips are paid by the average of such months. */
export type EarningsMonth = {
  period_year: number;
  period_month: number;
  gross_earnings: Hidden;
  vacation_eligible_earnings?: Hidden;
  days_worked?: Amount | null;
  overtime_pay?: Hidden;
  /** "PAYROLL": written by a payroll run, and not changed by hand. */
  source: string;
};
/** Whether the user may change them. */
export const useEditsEarnings = () =>
  useAuthStore(({ claims }) => hasPerm(claims, 'hr.write') && hasPerm(claims, 'payroll.view_amounts'));

const at = (employee: string, end = '') => `/hr/employees/${pathId(employee)}/earnings-history${end}`;
export const fetchEarnings = (employee: string, signal?: AbortSignal) => api<EarningsMonth[]>(at(employee), { signal });

export type EarningsInput = {
  gross_earnings: string;
  vacation_eligible_earnings: string | null;
  days_worked: string | null;
  overtime_pay: string | null;
};
/** `month` as YYYY-MM. Sent again it says the same. */
export const saveEarnings = (employee: string, month: string, body: EarningsInput) =>
  put<unknown>(at(employee, `/${monthPath(month)}`), body);

type OfMonth = { employee: string; month: string };
const remove = changesState({
  kind: 'earnings_deletion',
  decides: false,
  of: ({ employee, month }: OfMonth) => ({ id: `${employee} ${month}`, employee, month }),
  read: async ({ employee, month }, signal) => {
    const path = monthPath(month);
    return (await fetchEarnings(employee, signal)).some((one) => `${one.period_year}/${one.period_month}` === path);
  },
  reached: (isThere) => !isThere,
  send: ({ employee, month }, signal) => api<void>(at(employee, `/${monthPath(month)}`), { method: 'DELETE', signal }),
});
export const deleteEarnings = (employee: string, month: string) => remove({ employee, month });

export type EarningsRow = Partial<EarningsInput> & {
  employee_no: string;
  period_year: number | null;
  period_month: number | null;
};
/** All rows or none: a refusal names the wrong ones in its `errors`. Sent again they say the same. */
export const importEarnings = async (rows: readonly EarningsRow[]) =>
  (await post<{ saved: number }>('/hr/earnings-history/import', { rows })).saved;

import { api } from '@/core/api';
import { fetchEmployees } from '@/core/company/employees';
import { pathId } from '@/core/paths';
import { ToldError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { i18n } from '@/i18n/i18n';
import type { Hidden } from './employees';
import type { LeaveBalance } from './leaveBalances';

// What everybody sees of their own papers. The server knows whose they are; of who may see others' too it wants the id.

let known: { user: string; id: string } | null = null;
/** The employee record of the signed-in user; null when there is none. */
export async function findOwnEmployee(): Promise<string | null> {
  const user = useAuthStore.getState().claims?.sub;
  if (!user) return null;
  if (known?.user === user) return known.id;
  type Linked = { id: string; user_id?: string | null };
  const staff = await fetchEmployees<Linked>(({ id, user_id }) => ({ id, user_id }), true);
  const id = staff.find((one) => one.user_id === user)?.id;
  if (id) known = { user, id };
  return id ?? null;
}

/** What a list of one's own leave or trips is filtered by. Fails where everybody's would come in its place. */
export async function ownFilter(): Promise<{ employee_id?: string }> {
  if (!hasPerm(useAuthStore.getState().claims, 'hr.read', 'hr.write', 'payroll.run')) return {};
  const employee_id = await findOwnEmployee();
  if (!employee_id) throw new ToldError(i18n.t('mobile.hr2.err.no_employee_record'));
  return { employee_id };
}

export const fetchOwnLeaveBalances = (year: number) => api<LeaveBalance[]>(`/hr/leave-balances?year=${year}`);

export type OwnPayslip = {
  run_id: string;
  /** YYYY-MM */
  period: string;
  run_type: 'REGULAR' | 'FINAL_SETTLEMENT';
  /** The payroll run's. */
  status: string;
  gross: Hidden;
  total_deductions: Hidden;
  net_pay: Hidden;
};
const PAYSLIPS = '/hr/my/payslips';
export const fetchOwnPayslips = () => api<OwnPayslip[]>(PAYSLIPS);
export const ownPayslipPdf = (run: string) => `${PAYSLIPS}/${pathId(run)}.pdf`;

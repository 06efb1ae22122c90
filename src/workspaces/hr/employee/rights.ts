import type { Href } from 'expo-router';
import { hasPerm, useAuthStore } from '@/core/session';

/** What the signed-in user may do with the papers of the staff. */
export function useStaffRights() {
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'hr.write'));
  const seesPay = useAuthStore(({ claims }) => hasPerm(claims, 'payroll.view_amounts'));
  return { writes, seesPay, pays: writes && seesPay };
}

/** The form that adds a record of one kind, or ends a contract. */
export const recordPath = (id: string, section: string, rowId?: string): Href =>
  `/manage/hr/employees/record?${new URLSearchParams({ id, section, ...(rowId && { rowId }) })}`;

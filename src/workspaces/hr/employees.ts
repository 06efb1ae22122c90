import type { Amount } from '@/core/amount';
import { api, del, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { type Employee, fetchEmployees } from '@/core/company/employees';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { sharedAnswer, useShared } from '@/ui/sharedAnswer';
import { fetchAdminUsers, type UserType } from '@/workspaces/admin/users';

export const EMPLOYMENT_STATUSES = [
  'ACTIVE',
  'ON_PROBATION',
  'ON_LEAVE',
  'ON_BUSINESS_TRIP',
  'SUSPENDED',
  'MATERNITY_LEAVE',
  'TERMINATED',
] as const;
export type EmploymentStatus = (typeof EMPLOYMENT_STATUSES)[number];
/** Contracts are of the same types. */
export const EMPLOYMENT_TYPES = [
  'PERMANENT',
  'FIXED_TERM',
  'PART_TIME',
  'PROBATIONARY',
  'CONTRACTOR',
  'INTERN',
] as const;
export type EmploymentType = (typeof EMPLOYMENT_TYPES)[number];
export type Gender = 'MALE' | 'FEMALE';

/** An amount that the server keeps from people who may not see it: null then. */
export type Hidden = Amount | null;

/** What the form of an employee holds. */
export type EmployeeInput = {
  name: string;
  last_name: string | null;
  first_name: string | null;
  middle_name: string | null;
  gender: Gender | null;
  birth_date: string | null;
  fin_code: string | null;
  tax_id: string | null;
  ssn: string | null;
  phone: string | null;
  email: string | null;
  department_id: string | null;
  position_id: string | null;
  manager_id: string | null;
  role_title: string | null;
  employment_type: EmploymentType;
  /** In percent of a full-time post. */
  fte_percent: number;
  hired_at: string | null;
  /** 0 from who doesn't see it. */
  monthly_salary: number;
  hard_conditions_allowance: boolean;
  notes: string | null;
  /** Left out by who may not manage logins: the link stays. */
  user_id?: string | null;
};
/** The master record. */
export type EmployeeRecord = Omit<Partial<EmployeeInput>, 'name' | 'monthly_salary' | 'fte_percent'> & {
  id: string;
  name: string;
  employee_no?: string | null;
  employment_status: EmploymentStatus;
  fte_percent?: Amount | null;
  monthly_salary?: Hidden;
  active: boolean;
};

const PATH = '/employees';
const at = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;

export const fetchEmployee = (id: string, signal?: AbortSignal) => api<EmployeeRecord>(at(id), { signal });

const KEEPING = { renews: 60_000, personal: true };
const staff = sharedAnswer<Employee[]>(() => fetchEmployees(), KEEPING);
const everybody = sharedAnswer<Employee[]>(() => fetchEmployees(undefined, true), KEEPING);
/** For choices: a form shows the last ones at once, and asks again after a minute. `formerToo`: those who have left are paid as well. */
export const useStaff = (formerToo = false) => useShared(formerToo ? everybody : staff);
/** After a change of who works here, or of what the choices say of them. */
export const withNewStaff = async <T>(work: Promise<T>) =>
  work.finally(() => {
    staff.forget();
    everybody.forget();
  });

type Listed = Pick<EmployeeRecord, 'id' | 'name' | 'fin_code' | 'tax_id' | 'phone'>;
const createEmployee = createsRecord({
  kind: 'employee',
  of: (_: EmployeeInput) => 'all',
  list: () =>
    fetchEmployees<Listed>(({ id, name, fin_code, tax_id, phone }) => ({ id, name, fin_code, tax_id, phone })),
  same: (there, { name, fin_code, tax_id, phone }) => sameFields(there, { name, fin_code, tax_id, phone }),
  send: (body, signal) => post<{ id: string }>(PATH, body, { signal }),
});
const save = savesRecord(createEmployee, (id, body) => put<{ id: string }>(at(id), body));
/** Without an id a new one. The answer has the id. */
export const saveEmployee = (id: string | null, body: EmployeeInput) => withNewStaff(save(id, body));

const remove = changesState({
  kind: 'employee_deletion',
  decides: false,
  of: (id: string) => id,
  read: fetchEmployee,
  reached: (there) => there === null || !there.active,
  send: (id, signal) => del<void>(at(id), undefined, { signal }),
});
export const deleteEmployee = (id: string) => withNewStaff(remove(id));

// ---------------------------------------------------------------- a login of one's own

/** With an empty e-mail the login has the employee's. */
export type NewLogin = { role: UserType; email: string | null };
export type LoginSecret = { password: string | null; pin: string | null };

/**
 * The login that an employee has, if it is one like this. Look before a save that may follow a lost answer: `user_id` null
 * in the employee's record would take the new login away again.
 */
export async function loginLike(employee: string, { role, email }: NewLogin, signal?: AbortSignal) {
  const { user_id } = await fetchEmployee(employee, signal);
  if (!user_id) return null;
  const login = (await fetchAdminUsers(signal)).find(({ id }) => id === user_id);
  return login?.role === role && sameFields(login, { email }) ? user_id : null;
}
const makeLogin = changesState({
  kind: 'employee_login',
  decides: true,
  of: ({ employee, login }: { employee: string; login: NewLogin }) => ({ id: employee, login }),
  read: ({ id, login }, signal) => loginLike(id, login, signal),
  reached: (user) => user !== null,
  send: ({ employee, login }, signal, secret: LoginSecret | undefined) =>
    post<unknown>(at(employee, '/user'), { ...login, ...secret }, { signal }),
});
export const createEmployeeUser = (employee: string, login: NewLogin, secret: LoginSecret) =>
  withNewStaff(makeLogin({ employee, login }, secret));

// ---------------------------------------------------------------- the head of the card

export const NORM_SOURCES = ['CALENDAR', 'MANUAL', 'SCHEDULE'] as const;
export type NormSource = (typeof NORM_SOURCES)[number];
export type EmployeeSummary = {
  department?: string | null;
  position?: string | null;
  manager?: string | null;
  /** Of the contract in force. */
  contract_no?: string | null;
  /** A salary is in force, whether or not this user sees it. */
  has_salary: boolean;
  current_salary: Hidden;
  hourly_rate: Hidden;
  norm_hours_this_month: Amount;
  norm_source: NormSource;
};
export const fetchEmployeeSummary = (id: string) => api<EmployeeSummary>(`/hr/employees/${pathId(id)}/summary`);

export const EMPLOYEES_EXCEL = `${PATH}/export.xlsx`;

import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, deletesRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import type { Hidden } from './employees';
import type { ComponentMethod } from './records';

export type DepartmentInput = {
  code: string;
  name: string;
  parent_id: string | null;
  cost_centre: string | null;
  active: boolean;
};
export type Department = DepartmentInput & { id: string; employee_count: number };
export type PositionInput = {
  code: string;
  title: string;
  department_id: string | null;
  /** Who may not see salaries sends the band as it came, as nothing: it stays. */
  salary_min: Hidden;
  salary_max: Hidden;
  headcount: number | null;
  active: boolean;
};
export type Position = PositionInput & { id: string; occupied: number };
/** What is added to a salary or taken off it, besides the salary itself. */
export type SalaryComponentInput = {
  code: string;
  name: string;
  kind: 'EARNING' | 'DEDUCTION';
  method: ComponentMethod;
  default_amount: Amount | null;
  /** A fraction of the salary: 0.125 is 12.5 %. */
  default_percent: Amount | null;
  exempt_income_tax: boolean;
  exempt_contributions: boolean;
  alimony_eligible: boolean;
  active: boolean;
};
export type SalaryComponent = SalaryComponentInput & { id: string };

/** A short list, and the save of one of its records: without an id a new one. */
function kept<R extends { id: string }, I extends object>(kind: string, path: string) {
  const list = (signal?: AbortSignal) => api<R[]>(path, { signal });
  const create = createsRecord({
    kind,
    of: (_: I) => 'all',
    list: (_, signal) => list(signal),
    same: (there, sent) => sameFields(there, sent),
    send: (body, signal) => post<unknown>(path, body, { signal }),
  });
  const save = savesRecord(create, (id, body: I) => put<unknown>(`${path}/${pathId(id)}`, body));
  const remove = deletesRecord(`${kind}_deletion`, (_, signal) => list(signal), path);
  return { list, save, remove: (id: string) => remove({ id }) };
}
const departments = kept<Department, DepartmentInput>('department', '/hr/departments');
const positions = kept<Position, PositionInput>('position', '/hr/positions');
const components = kept<SalaryComponent, SalaryComponentInput>('salary_component', '/hr/salary-components');

export const fetchDepartments = () => departments.list();
export const saveDepartment = departments.save;
export const deleteDepartment = departments.remove;
export const fetchPositions = () => positions.list();
export const savePosition = positions.save;
export const deletePosition = positions.remove;
/** They are never deleted: one goes out of use when it is no longer active. */
export const fetchSalaryComponents = () => components.list();
export const saveSalaryComponent = components.save;

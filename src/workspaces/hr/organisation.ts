import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import type { ComponentMethod } from './records';

export type Department = {
  id: string;
  code: string;
  name: string;
  parent_id?: string | null;
  active: boolean;
};
export type Position = {
  id: string;
  code: string;
  title: string;
  department_id?: string | null;
  active: boolean;
};
/** What is added to a salary or taken off it, besides the salary itself. */
export type SalaryComponent = {
  id: string;
  code: string;
  name: string;
  kind: 'EARNING' | 'DEDUCTION';
  method: ComponentMethod;
  default_amount?: Amount | null;
  default_percent?: Amount | null;
  active: boolean;
};
export const fetchDepartments = () => api<Department[]>('/hr/departments');
export const fetchPositions = () => api<Position[]>('/hr/positions');
export const fetchSalaryComponents = () => api<SalaryComponent[]>('/hr/salary-components');

import { fetchAllPages } from '../api';

export type Employee = { id: string; name: string | null; phone: string | null; active?: boolean };
/** All of them: of each only what a list shows. */
export const fetchEmployees = () =>
  fetchAllPages<Employee, Employee>('/employees', undefined, (rows) =>
    rows.map(({ id, name, phone, active }) => ({ id, name, phone, active })),
  );

import { fetchAllPages } from '../api';
import { query } from '../paths';

/** As a list or a choice shows somebody. */
export type Employee = {
  id: string;
  name: string | null;
  phone: string | null;
  /** The personnel number. */
  employee_no?: string | null;
  active?: boolean;
  /** The login that belongs to the employee. */
  user_id?: string | null;
};
const forChoice = ({ id, name, phone, employee_no, active, user_id }: Employee): Employee => ({
  id,
  name,
  phone,
  employee_no,
  active,
  user_id,
});

/**
 * Who works here, and on request who did before. `cut` leaves of each what is needed there: no salary stays on the phone for
 * a choice.
 */
export const fetchEmployees = <R extends { id: string } = Employee>(
  cut: (row: R) => R = forChoice as never,
  formerToo = false,
) =>
  fetchAllPages<R>(`/employees${query({ include_inactive: formerToo || null })}`, undefined, (rows) =>
    rows.map((row) => cut(row)),
  );

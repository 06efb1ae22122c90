import type { ParseKeys } from 'i18next';
import { amountOf, dec, isBadMoney, isBadNumber, numberOf } from '@/ui/numbers';
import type { UserType } from '@/workspaces/admin/users';
import type { EmployeeInput, EmployeeRecord, EmploymentType, Gender } from '../employees';

/** In place of the id of an account: it is made once the employee is saved. */
export const NEW_LOGIN = 'new';

const TEXTS = ['name', 'last_name', 'first_name', 'middle_name', 'fin_code', 'tax_id', 'ssn'] as const;
const MORE = ['phone', 'email', 'role_title', 'notes'] as const;
const IDS = ['department_id', 'position_id', 'manager_id'] as const;
type Written = (typeof TEXTS | typeof MORE | typeof IDS)[number];
/** YYYY-MM-DD, or nothing; null while what is typed is no day. */
type Day = string | null;

/** Of the record its own values as texts, then those of a new login. */
export type MasterForm = Record<Written, string> & {
  gender: Gender | '';
  birth_date: Day;
  hired_at: Day;
  employment_type: EmploymentType;
  fte_percent: string;
  monthly_salary: string;
  hard_conditions_allowance: boolean;
  user_id: string;
  role: UserType;
  /** Null until it is typed: the employee's own one. */
  login_email: string | null;
  password: string;
  pin: string;
};

export function toForm(one: Partial<EmployeeRecord>): MasterForm {
  const written = [...TEXTS, ...MORE, ...IDS].map((name) => [name, one[name] ?? '']);
  return {
    ...(Object.fromEntries(written) as Record<Written, string>),
    gender: one.gender ?? '',
    birth_date: one.birth_date ?? '',
    hired_at: one.hired_at ?? '',
    employment_type: one.employment_type ?? 'PERMANENT',
    fte_percent: dec(one.fte_percent ?? 100),
    monthly_salary: dec(one.monthly_salary ?? 0),
    hard_conditions_allowance: one.hard_conditions_allowance ?? false,
    user_id: one.user_id ?? '',
    ...{ role: 'manager', login_email: null, password: '', pin: '' },
  };
}
export const START = toForm({});

const nameOf = ({ name, last_name, first_name, middle_name }: MasterForm) =>
  name.trim() ||
  [last_name, first_name, middle_name]
    .map((part) => part.trim())
    .filter(Boolean)
    .join(' ');

/** The text key of what keeps the form from being saved. */
export function faultOf(form: MasterForm): ParseKeys | null {
  if (!nameOf(form)) return 'mobile.employees_form.required_name';
  if (form.birth_date === null || form.hired_at === null) return 'mobile.pur2.bad_date';
  return isBadMoney(form.monthly_salary) || isBadNumber(form.fte_percent) ? 'mobile.crm2.bad_number' : null;
}

/** `seesPay`: the salary is on the form. `links`: the login is, too. */
export function bodyOf(form: MasterForm, { seesPay, links }: { seesPay: boolean; links: boolean }): EmployeeInput {
  const written = [...TEXTS, ...MORE, ...IDS].map((name) => [name, form[name].trim() || null]);
  return {
    ...(Object.fromEntries(written) as Record<Written, string | null>),
    name: nameOf(form),
    gender: form.gender || null,
    birth_date: form.birth_date || null,
    hired_at: form.hired_at || null,
    employment_type: form.employment_type,
    fte_percent: numberOf(form.fte_percent) || 100,
    monthly_salary: seesPay ? amountOf(form.monthly_salary) : 0,
    hard_conditions_allowance: form.hard_conditions_allowance,
    ...(links && { user_id: form.user_id === NEW_LOGIN ? null : form.user_id || null }),
  };
}

export const loginOf = ({ role, login_email, email }: MasterForm) => ({
  role,
  email: login_email?.trim() || email.trim() || null,
});

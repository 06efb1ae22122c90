import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { startAs } from 'demo/user';
import { fetchEmployees } from '@/core/company/employees';
import { initI18n } from '@/i18n/i18n';
import { addDays } from '@/ui/days';
import {
  createEmployeeUser,
  type EmployeeInput,
  type EmployeeRecord,
  fetchEmployee,
  fetchEmployeeSummary,
  loginLike,
  saveEmployee,
} from './employees';
import { adjustLeave, closeLeaveYear, fetchLeaveBalances, setAvailableLeave, tryYearEnd } from './leaveBalances';
import { fetchLeaveRequests, previewLeave, reviewLeave, submitLeave } from './leaveRequests';
import {
  addRecord,
  deleteRecord,
  deleteUnusedVacation,
  endRecord,
  fetchRecords,
  saveUnusedVacation,
  terminateContract,
} from './records';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('hr-head');
});
const loses = (match: string) => company.faults.next({ kind: 'drop', match });
const thisYear = Number(day().slice(0, 4));
const typeId = (code: string): string => company.tables.leaveTypes.find((one) => one.code === code)?.id as string;
const someone = (fits: (one: Row) => boolean = () => true) =>
  company.tables.employees.find((one) => one.active && fits(one)) as Row;

const NEW: EmployeeInput = {
  ...{ name: 'Ülkər Nağıyeva', last_name: null, first_name: null, middle_name: null, gender: 'FEMALE' },
  ...{ birth_date: null, fin_code: '7ABCD12', tax_id: null, ssn: null, phone: null, email: 'u@x.test' },
  ...{ department_id: null, position_id: null, manager_id: null, role_title: null, employment_type: 'PERMANENT' },
  ...{ fte_percent: 100, hired_at: day(), monthly_salary: 900, hard_conditions_allowance: false, notes: null },
};

test('an employee and the login are there once after lost answers, and the login survives the next save', async () => {
  loses('POST /employees');
  const { id } = await saveEmployee(null, NEW);
  expect((await fetchEmployees()).filter(({ name }) => name === NEW.name)).toHaveLength(1);
  expect(await fetchEmployeeSummary(id)).toMatchObject({ has_salary: true, current_salary: '900.00' });

  const login = { role: 'cashier', email: 'u@x.test' } as const;
  loses(`POST /employees/${id}/user`);
  await createEmployeeUser(id, login, { password: 'long enough, this one', pin: '1234' });
  const user_id = await loginLike(id, login);
  expect(user_id).toBeTruthy();
  expect(await loginLike(id, { ...login, role: 'manager' })).toBeNull();
  expect((await saveEmployee(id, { ...NEW, user_id })) as EmployeeRecord).toMatchObject({ user_id });
});

test('who may not see salaries sees none, and changes none', async () => {
  const one = someone(({ id }) => company.tables.salaries.some((row) => row.employee_id === id));
  const before = (await fetchEmployee(one.id)).monthly_salary;
  await signInAs(company, 'hr-clerk');
  expect((await fetchEmployee(one.id)).monthly_salary).toBeNull();
  expect((await fetchRecords('compensation', one.id))[0].monthly_base_salary).toBeNull();
  await saveEmployee(one.id, { ...NEW, name: one.name, monthly_salary: 0 });
  await signInAs(company, 'hr-head');
  expect((await fetchEmployee(one.id)).monthly_salary).toBe(before);
});

test('a new salary ends the one before it, and a new contract too', async () => {
  const one = someone();
  const from = addDays(day(), 10);
  loses(`POST /hr/employees/${one.id}/compensation`);
  await addRecord('compensation', one.id, { monthly_base_salary: '1250.5', effective_from: from, reason: null });
  const [now, before] = await fetchRecords('compensation', one.id);
  expect([now.monthly_base_salary, before.effective_to]).toEqual(['1250.5', addDays(from, -1)]);
  await deleteRecord('compensation', one.id, now.id);
  expect((await fetchRecords('compensation', one.id))[0].effective_to).toBeNull();

  const contract = { contract_type: 'FIXED_TERM', start_date: day(), notice_period_days: 30 };
  const none = { end_date: null, probation_end_date: null, signed_at: null, notes: null };
  await addRecord('contracts', one.id, { ...contract, ...none });
  const [made, old] = await fetchRecords('contracts', one.id);
  expect([made.status, old.status, old.end_date]).toEqual(['ACTIVE', 'RENEWED', addDays(day(), -1)]);
  loses(`POST /hr/contracts/${made.id}/terminate`);
  await terminateContract(one.id, made.id, { end_date: from, reason: 'Öz istəyi ilə' });
  expect((await fetchRecords('contracts', one.id))[0]).toMatchObject({ status: 'TERMINATED', end_date: from });

  const [part] = (await fetchRecords('components', one.id)).filter(({ effective_to }) => !effective_to);
  await endRecord('components', one.id, part.id, day());
  expect((await fetchRecords('components', one.id)).find(({ id }) => id === part.id)?.effective_to).toBe(day());
});

test('leave is reserved when it is asked for, taken when it is approved, and given back when it is cancelled', async () => {
  const one = someone(({ id }) => !company.tables.leaveRequests.some((row) => row.employee_id === id));
  await setAvailableLeave({
    ...{ employee_id: one.id, leave_type_id: typeId('ANNUAL'), year: thisYear, reason: 'x', available: '12' },
  });
  const balance = async () => {
    const rows = await fetchLeaveBalances(one.id, thisYear);
    const { available, reserved_days, used_days } = rows.find((row) => row.leave_type_id === typeId('ANNUAL'))!;
    return [available, reserved_days, used_days].map(Number);
  };
  const asked = { employee_id: one.id, leave_type_id: typeId('ANNUAL'), start_date: day(), end_date: day() };
  const request = { ...asked, half_day: true, use_previous_periods: false, reason: null };
  const { days } = await previewLeave(request);
  loses('POST /hr/leave-requests');
  await submitLeave(request);
  expect(await balance()).toEqual([12 - Number(days), Number(days), 0]);
  await expect(submitLeave({ ...request, reason: 'y' })).rejects.toMatchObject({ code: 'overlapping_leave' });

  const [made] = await fetchLeaveRequests({ employee_id: one.id });
  loses(`POST /hr/leave-requests/${made.id}/approve`);
  await reviewLeave(made, 'approve');
  expect(await balance()).toEqual([12 - Number(days), 0, Number(days)]);
  await expect(reviewLeave(made, 'reject')).rejects.toMatchObject({ code: 'not_pending' });
  await reviewLeave(made, 'cancel-approved', ' Xəstələnib ');
  expect(await balance()).toEqual([12, 0, 0]);
});

test('balances are corrected once, and a year ends once', async () => {
  const one = someone();
  const place = { employee_id: one.id, leave_type_id: typeId('REST'), year: thisYear - 1, reason: 'x' };
  const left = async () =>
    Number(
      (await fetchLeaveBalances(one.id, place.year)).find((row) => row.leave_type_id === place.leave_type_id)
        ?.available,
    );
  const before = await left();
  loses('POST /hr/leave-balances/adjust');
  await adjustLeave({ ...place, days: '4.5' });
  expect(await left()).toBe(before + 4.5);

  const trial = await tryYearEnd(place.year);
  expect(trial.rows).toContainEqual(expect.objectContaining({ employee_id: one.id, carried: '3.00', expired: '1.50' }));
  loses(`POST /hr/leave/year-end?closing_year=${place.year}&dry_run=false`);
  expect(await closeLeaveYear(place.year)).toMatchObject({ dry_run: false, rows: trial.rows });
  expect((await tryYearEnd(place.year)).rows).toEqual([]);
});

test('vacation that was paid out comes off the balance, and back when the record goes', async () => {
  const one = someone();
  const month = day().slice(0, 7);
  const body = { days: '2', leave_type_id: typeId('ANNUAL'), deduct_balance: true, note: null };
  const sum = () =>
    company.tables.leaveMovements
      .filter((row) => row.employee_id === one.id && row.tx_type.startsWith('ENCASHMENT'))
      .reduce((all, row) => all + row.amount, 0);
  const before = sum();
  loses('PUT /hr/employees');
  await saveUnusedVacation(one.id, month, body);
  expect(sum()).toBe(before - 2);
  await deleteUnusedVacation(one.id, month);
  expect(sum()).toBe(before);
});

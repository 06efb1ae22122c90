import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import EmployeeCard from '@/app/(app)/manage/hr/employees/[id]';
import EditEmployee from '@/app/(app)/manage/hr/employees/edit';
import NewEmployee from '@/app/(app)/manage/hr/employees/new';
import { initI18n } from '@/i18n/i18n';
import { bodyOf, faultOf, loginOf, NEW_LOGIN, START } from './master';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('hr-head');
});
const open = appOf(
  {
    'manage/hr/employees/[id]': EmployeeCard,
    'manage/hr/employees/edit': EditEmployee,
    'manage/hr/employees/new': NewEmployee,
  },
  '/manage/hr/employees',
);
const named = (name: string) => company.tables.employees.filter((one) => one.name === name);

const all = { seesPay: true, links: true };
const filled = { ...START, name: ' Ülkər ' };
test.each([
  [{ name: '', last_name: ' Nağıyeva', first_name: 'Ülkər ' }, all, { name: 'Nağıyeva Ülkər', middle_name: null }],
  [{ fte_percent: '75,5', monthly_salary: '1250,50' }, all, { fte_percent: 75.5, monthly_salary: 1250.5 }],
  [
    { fte_percent: '0', monthly_salary: '900' },
    { seesPay: false, links: true },
    { fte_percent: 100, monthly_salary: 0 },
  ],
  [{ user_id: NEW_LOGIN }, all, { user_id: null }],
  [{ birth_date: '', hired_at: day() }, all, { birth_date: null, hired_at: day(), employment_type: 'PERMANENT' }],
])('what is sent of %j', (typed, may, body) => expect(bodyOf({ ...filled, ...typed }, may)).toMatchObject(body));

test('who may not manage logins leaves the link alone; a login has the e-mail of the employee until it gets another', () => {
  expect(bodyOf({ ...filled, user_id: 'u' }, { seesPay: true, links: false })).not.toHaveProperty('user_id');
  const form = { ...filled, email: 'u@x.test ' };
  expect(loginOf(form).email).toBe('u@x.test');
  expect(loginOf({ ...form, login_email: 'other@x.test' }).email).toBe('other@x.test');
});

test('what keeps a form from being saved', () => {
  expect([START, filled, { ...filled, birth_date: null }, { ...filled, monthly_salary: '1.2.3' }].map(faultOf)).toEqual(
    ['mobile.employees_form.required_name', null, 'mobile.pur2.bad_date', 'mobile.crm2.bad_number'],
  );
});

test('a new employee whose login is refused is there once, and gets the login on the form that opens', async () => {
  open('/new');
  await type('Tam adı', 'Ülkər Nağıyeva');
  await type('E-poçt', 'u@x.test');
  await pressButton(/^İşçinin hesabı/);
  await press('Yeni hesab yarat');
  await type(/^Şifrə/, 'short');
  await press('Yadda saxla');
  await told('İşçi yadda saxlandı, amma hesab yaradılmadı');

  expect(await screen.findByText('İşçini sil')).toBeTruthy();
  await pressButton(/^İşçinin hesabı/);
  await press('Yeni hesab yarat');
  await type(/^Şifrə/, 'long enough, this one');
  const [one] = named('Ülkər Nağıyeva');
  company.faults.next({ kind: 'drop', match: `POST /employees/${one.id}/user` });
  company.faults.next({ kind: 'dead', match: 'GET /admin/users' }); // by which it looks for the login
  await press('Yadda saxla');
  expect(await screen.findByText(/hələ bilinmir/)).toBeTruthy();
  await press('Yadda saxla');
  await waitFor(() => expect(screen.queryByText('İşçini sil')).toBeNull());
  const logins = company.tables.users.filter(({ email }) => email === 'u@x.test');
  expect([logins.length, one.user_id, named(one.name).length]).toEqual([1, logins[0].id, 1]);
});

test('a salary that was raised meanwhile is not put back by a new phone number', async () => {
  const [one] = company.tables.employees;
  const salary = () => company.tables.salaries.filter((row) => row.employee_id === one.id).at(-1)?.monthly_base_salary;
  open(`/edit?id=${one.id}`);
  await type('Telefon', '+994501112233');
  company.tables.salaries.push({ id: 's', employee_id: one.id, monthly_base_salary: '5000.00', effective_from: day() });
  await press('Yadda saxla');
  expect(await screen.findByText(/^Bu arada dəyişib/)).toBeTruthy();
  await press('Yadda saxla');
  await waitFor(() => expect(one.phone).toBe('+994501112233'));
  expect(salary()).toBe('5000.00');
});

test('a birth date that a colleague has entered meanwhile shows, and one can go back to what was typed', async () => {
  const [one] = company.tables.employees;
  const shown = () => screen.getByLabelText('Doğum tarixi').props.value;
  open(`/edit?id=${one.id}`);
  await type('Doğum tarixi', '1.2.1990');
  one.birth_date = '1991-03-04';
  await press('Yadda saxla');
  await screen.findByText(/^Bu arada dəyişib/);
  expect(shown()).toBe('04.03.1991');
  await press('Mənim yazdığımı göstər');
  expect(shown()).toBe('01.02.1990');
  await press('Yadda saxla');
  await waitFor(() => expect(one.birth_date).toBe('1990-02-01'));
});

test('who may not see amounts changes an employee without the salary; one that did not load can not be saved', async () => {
  const [one] = company.tables.employees;
  await signInAs(company, 'hr-clerk');
  company.faults.next({ kind: 'status', match: `GET /employees/${one.id}`, status: 500 });
  open(`/edit?id=${one.id}`);
  expect(await screen.findByText('Yenidən cəhd et')).toBeTruthy();
  expect(screen.queryByText('Yadda saxla')).toBeNull();
  await press('Yenidən cəhd et');
  expect(await screen.findByLabelText('Tam adı')).toBeTruthy();
  expect(screen.queryByLabelText('Aylıq maaş')).toBeNull();
  expect(screen.queryByText('İşçinin hesabı')).toBeNull();
});

test('who may only read gets the form without its buttons, and can type nothing', async () => {
  await signInAs(company, 'hr-reader');
  open(`/edit?id=${company.tables.employees[0].id}`);
  expect((await screen.findByLabelText('Tam adı')).props.editable).toBe(false);
  expect([screen.queryByText('Yadda saxla'), screen.queryByText('İşçini sil')]).toEqual([null, null]);
});

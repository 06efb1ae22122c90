import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { losesAnswer, signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { router } from 'expo-router';
import EmployeeCard from '@/app/(app)/manage/hr/employees/[id]';
import Employees from '@/app/(app)/manage/hr/employees/index';
import EmployeeRecordScreen from '@/app/(app)/manage/hr/employees/record';
import HrHub from '@/app/(app)/manage/hr/index';
import NewTrip from '@/app/(app)/manage/hr/trips/new';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('hr-head');
});
const open = appOf(
  {
    'manage/hr/index': HrHub,
    'manage/hr/employees/index': Employees,
    'manage/hr/employees/[id]': EmployeeCard,
    'manage/hr/employees/record': EmployeeRecordScreen,
    'manage/hr/trips/new': NewTrip,
  },
  '/manage/hr',
);
const first = () => company.tables.employees[0];

test('each sees the areas that are open to him, in their order', async () => {
  open('');
  expect(await screen.findAllByRole('button')).toHaveLength(15);
  await act(() => signInAs(company, 'hr-reader'));
  const names = screen.getAllByRole('button').map((one) => one.props.accessibilityLabel);
  expect(names).toEqual([
    ...['Mənim məlumatım', 'İşçilər', 'Təşkilat', 'İş təqvimi', 'Davamiyyət', 'Məzuniyyətlər', 'Ezamiyyətlər'],
  ]);
});

test('a salary is added on a form and shows on the card; a deleted one opens the one before it again', async () => {
  open(`/employees/${first().id}`);
  await press('Əlavə et');
  await type('Aylıq maaş', '4100,5');
  await press('Yadda saxla');
  expect(await screen.findAllByText('4 100,50 ₼')).toHaveLength(2);
  const salaries = () => company.tables.salaries.filter((one) => one.employee_id === first().id);
  expect(salaries().at(-1)).toMatchObject({ monthly_base_salary: '4100.5', effective_from: day() });

  const before = salaries().length;
  await press('Sil', 0);
  await act(async () => pressAlert('Sil'));
  await waitFor(() => expect(screen.queryByText('4 100,50 ₼')).toBeNull());
  expect(salaries()).toHaveLength(before - 1);
});

test('who may not see amounts adds contracts, but no salary; a reader adds nothing', async () => {
  await signInAs(company, 'hr-clerk');
  open(`/employees/${first().id}`);
  expect((await screen.findAllByText('****')).length).toBeGreaterThan(2);
  expect(screen.queryByText('Əlavə et')).toBeNull();
  await press('Müqavilələr');
  expect(await screen.findByText('Müqaviləni ləğv et')).toBeTruthy();
  expect(screen.getByText('Əlavə et')).toBeTruthy();
  await act(() => signInAs(company, 'hr-reader'));
  expect(screen.queryByText('Əlavə et')).toBeNull();
  expect(screen.queryByText('Müqaviləni ləğv et')).toBeNull();
});

test('a month that has its vacation paid out already is replaced only after a question', async () => {
  open(`/employees/record?id=${first().id}&section=unused-vacation`);
  await type('Gün', '3');
  await press('Yadda saxla');
  const rows = () => company.tables.unusedVacations.filter((one) => one.employee_id === first().id);
  await waitFor(() => expect(rows()).toHaveLength(1));

  await act(async () => router.replace(`/manage/hr/employees/record?id=${first().id}&section=unused-vacation&again=1`));
  await type('Gün', '2');
  await press('Yadda saxla');
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/Gün: 3/));
  await act(async () => pressAlert('Ləğv et'));
  expect(rows()[0].days).toBe('3');
});

test('vacation that is paid out in one month is paid in another one only after a word, when the answer was lost', async () => {
  const { id } = first();
  const path = `/hr/employees/${id}/unused-vacation`;
  const rows = () => company.tables.unusedVacations.filter((one) => one.employee_id === id);
  const [year, month] = day().split('-').map(Number);
  open(`/employees/record?id=${id}&section=unused-vacation`);
  await type('Gün', '3');
  losesAnswer(company, `${path}/${year}/${month}`, `GET ${path}`, `PUT ${path}`);
  await press('Yadda saxla');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await pressButton(i18n.t('mobile.oc.prev_month'));
  await press('Yadda saxla');
  await screen.findByText(i18n.t('mobile.common.booked.earlier'));
  expect(rows()).toHaveLength(1);
});

test('who has been dismissed meanwhile is not sent on leave', async () => {
  open(`/employees/record?id=${first().id}&section=status`);
  await type('Səbəb', 'Məzuniyyət');
  Object.assign(first(), { employment_status: 'TERMINATED', active: false });
  await press('Yadda saxla');
  expect(await screen.findByText('Status: İşdən çıxıb')).toBeTruthy();
  expect(first().employment_status).toBe('TERMINATED');
});

test('who has left is no longer offered where somebody is chosen', async () => {
  const { id, name } = first();
  const offered = async () => {
    await act(async () => router.replace(`/manage/hr/trips/new?at=${Date.now()}`));
    await press('—');
    await screen.findByText(new RegExp(`^${company.tables.employees[1].name}`));
    return screen.queryAllByText(new RegExp(`^${name}`)).length;
  };
  open('/trips/new');
  expect(await offered()).toBe(1);
  await act(async () => router.replace(`/manage/hr/employees/record?id=${id}&section=status`));
  await pressButton(/^Status: /);
  await press('İşdən çıxıb');
  await type('Səbəb', 'Öz istəyi ilə');
  await press('Yadda saxla');
  await waitFor(() => expect(first().active).toBe(false));
  expect(await offered()).toBe(0);
});

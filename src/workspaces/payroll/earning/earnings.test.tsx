import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import ImportEarnings from '@/app/(app)/manage/hr/earnings/import';
import Earnings from '@/app/(app)/manage/hr/earnings/index';
import { initI18n } from '@/i18n/i18n';
import { monthName, shiftMonth } from '@/ui/days';
import { readPasted } from '../pastedRows';
import { stepOf } from './monthSheet';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('hr-head');
});
const open = appOf(
  { 'manage/hr/earnings/index': Earnings, 'manage/hr/earnings/import': ImportEarnings },
  '/manage/hr/earnings',
);

test.each([
  ['tabs part, commas are decimal', 'E1\t2025\t11\t1500,50\t\t21\t120,5', ['1500.50', null, '21', '120.5']],
  ['semicolons part', 'E1;2025;11;1 500,50;1\u00a0400;21', ['1500.50', '1400', '21', null]],
  ['a comma before three digits may be either', 'E1;2025;11;1,500', ['1,500', null, null, null]],
  ['commas part where there is nothing else', 'E1,2025,11,1500.50,,21', ['1500.50', null, '21', null]],
  ['the last comma stays', 'E1,2025,11,1500,', ['1500.', null, null, null]],
  ['too few cells', 'E1\t2025\t11', [undefined, null, null, null]],
])('a pasted line: %s', (_, line, figures) => {
  const [row] = readPasted(`\r\n${line}\r\n\r\n`);
  const { employee_no, period_year, period_month, ...rest } = row;
  expect([employee_no, period_year, period_month]).toEqual(['E1', 2025, 11]);
  expect(Object.values(rest)).toEqual(figures);
});

test('a year that is no number goes as nothing, and an employee without a number moves no cell', () => {
  expect(readPasted('\tiyul\t7\t900')).toEqual([
    expect.objectContaining({ employee_no: '', period_year: null, period_month: 7, gross_earnings: '900' }),
  ]);
});

const EMPTY = { gross: '', vacation: '', days: '', overtime: '' };
test.each([
  [{ ...EMPTY, gross: '900' }, false, 'save'],
  [{ ...EMPTY, days: '21' }, true, 'delete'],
  [EMPTY, false, 'close'],
  [{ ...EMPTY, days: '21' }, false, 'bad'], // nothing would be saved, and nobody would notice
  [{ ...EMPTY, gross: '9,0,0' }, true, 'bad'],
])('%j in a month that is there already (%s): %s', (form, isThere, step) => {
  expect(stepOf(form, isThere)).toBe(step);
});

test('a missing month is entered, and gone when its gross is emptied', async () => {
  const [, { id, name }] = company.tables.employees;
  const year = Number(day().slice(0, 4));
  const entered = () =>
    company.tables.earnings.find(
      (one) => one.employee_id === id && one.period_year === year - 3 && one.period_month === 2,
    );
  open('');
  await pressButton(/^İşçi/);
  await press(new RegExp(name));
  await screen.findByText('Fevral');
  await pressButton('Əvvəlki');
  await pressButton('Əvvəlki');
  await press('Fevral');
  await type('Hesablanmış (gross)', '1234,5');
  await pressButton('Bağla'); // by mistake: what was typed is still there
  await press('Fevral');
  expect(screen.getByLabelText('Hesablanmış (gross)').props.value).toBe('1234,5');
  await press('Yadda saxla');
  await waitFor(() => expect(entered()).toMatchObject({ gross_earnings: '1234.5', days_worked: null }));

  await press('Fevral');
  await type('Hesablanmış (gross)', '');
  await press('Yadda saxla');
  await waitFor(() => expect(entered()).toBeUndefined());
});

test('a month that the payroll has written stays shut', async () => {
  const paid = shiftMonth(day().slice(0, 7), -5);
  open('');
  await pressButton(/^İşçi/);
  await press(new RegExp(company.tables.employees[1].name));
  await screen.findByText('Fevral');
  if (paid.slice(0, 4) === day().slice(0, 4)) await pressButton('Növbəti');
  await press(monthName(Number(paid.slice(5)), 'az'));
  expect(screen.getAllByText('Əməkhaqqı').length).toBeGreaterThan(0);
  expect(screen.queryByText('Yadda saxla')).toBeNull();
});

test('the lines that the server refuses are named, and so are amounts that may be a thousand times as much', async () => {
  open('/import');
  await type('Yapışdırıb idxal et', '102\t2020\t5\t900\n101\t2020\t12\t1.500');
  await press('İdxal et');
  expect(await screen.findByText(/^#2: /)).toBeTruthy();
  expect(company.tables.earnings.some((one) => one.period_year === 2020)).toBe(false);
  await type('Yapışdırıb idxal et', '101\t2020\t13\t900\n102\t2020\t5\t900');
  await press('İdxal et');
  expect(await screen.findByText(/^#1: /)).toBeTruthy();
  await type('Yapışdırıb idxal et', '101\t2020\t12\t900\n102\t2020\t5\t900');
  await press('İdxal et');
  expect(await screen.findByText('2 ay saxlanıldı')).toBeTruthy();
});

test('who may not change staff data imports nothing, whatever link has led there', async () => {
  await signInAs(company, 'payroll-head');
  open('/import');
  await type('Yapışdırıb idxal et', '101\t2020\t12\t900');
  expect(screen.getByRole('button', { name: 'İdxal et' }).props.accessibilityState.disabled).toBe(true);
});

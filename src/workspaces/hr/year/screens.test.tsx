import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import Attendance from '@/app/(app)/manage/hr/attendance';
import CalendarDayScreen from '@/app/(app)/manage/hr/calendar/day';
import HolidayScreen from '@/app/(app)/manage/hr/calendar/holiday';
import WorkingCalendarScreen from '@/app/(app)/manage/hr/calendar/index';
import NormHoursScreen from '@/app/(app)/manage/hr/calendar/norm';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { marksByEmployee, withMark } from '../attendance';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('hr-head');
});
const open = appOf(
  {
    'manage/hr/attendance': Attendance,
    'manage/hr/calendar/index': WorkingCalendarScreen,
    'manage/hr/calendar/day': CalendarDayScreen,
    'manage/hr/calendar/holiday': HolidayScreen,
    'manage/hr/calendar/norm': NormHoursScreen,
  },
  '/manage/hr',
);
const thisYear = Number(day().slice(0, 4));

test('a day has one mark, and a month counts them', () => {
  const marks = [1, 2, 3].map((n) => ({ employee_id: 'e', work_date: `2025-03-0${n}`, status: 'present' as const }));
  const own = marksByEmployee(withMark(marks, { ...marks[2], status: 'absent' })).get('e');
  expect([own?.days.get('2025-03-03'), own?.counts.get('present'), own?.counts.get('absent')]).toEqual([
    'absent',
    2,
    1,
  ]);
});

test('a staff list that did not come is not an empty one; marks answered at once both count; readers mark nothing', async () => {
  company.tables.employees.splice(2);
  company.faults.next({ kind: 'status', match: 'GET /employees' });
  open('/attendance');
  await press('Yenidən cəhd et');
  const people = company.tables.employees.length;
  const chips = await screen.findAllByRole('radio', { name: 'Xəstədir' });
  await act(async () => {
    for (const one of chips) fireEvent.press(one);
  });
  await waitFor(() => expect(screen.getAllByRole('radio', { name: 'Xəstədir', checked: true })).toHaveLength(people));

  await pressButton('Növbəti ay');
  expect(await screen.findByText('Gələcək günləri qeyd etmək olmur.')).toBeTruthy();
  const isOff = async () => (await screen.findAllByRole('radio'))[0].props.accessibilityState.disabled;
  expect(await isOff()).toBe(true);
  await pressButton('Əvvəlki ay');
  await waitFor(async () => expect(await isOff()).toBe(false));
  await act(() => signInAs(company, 'hr-reader'));
  expect(await isOff()).toBe(true);
});

test('a mark whose answer is lost shows all the same', async () => {
  company.tables.employees.splice(1);
  company.tables.attendance = [];
  open('/attendance');
  company.faults.next({ kind: 'drop', match: 'POST /attendance' });
  await press('Xəstədir');
  await told('Əməliyyat alınmadı');
  expect(await screen.findByRole('radio', { name: 'Xəstədir', checked: true })).toBeTruthy();
});

test('a day is changed with a reason only, and stays so when the calendar is made again', async () => {
  const date = `${thisYear}-02-10`;
  open(`/calendar/day?date=${date}`);
  await press('Köçürülmüş istirahət günü');
  expect(screen.getByRole('button', { name: 'Yadda saxla' }).props.accessibilityState.disabled).toBe(true);
  await type('Səbəb', 'Qərar № 7');
  await press('Yadda saxla');
  const name = `10.02.${thisYear}, Köçürülmüş istirahət günü`;
  expect(await screen.findByRole('button', { name })).toBeTruthy();

  await pressButton('Növbəti');
  expect(await screen.findByText(/^Hələ yadda saxlanmayıb/)).toBeTruthy();
  await press('Yenidən hazırla');
  await act(async () => pressAlert('Yenidən hazırla'));
  expect(await screen.findByText('Yadda saxlanıb')).toBeTruthy();
  await pressButton('Əvvəlki');
  expect(await screen.findByRole('button', { name })).toBeTruthy();
});

test('a yearly holiday shows in the year asked for; a norm by hand gives way to the calendar again', async () => {
  open('/calendar');
  const nextYear = async () => {
    await press('Bayramlar');
    await pressButton('Növbəti');
  };
  await nextYear();
  expect(await screen.findByText(`28.05.${thisYear + 1}`)).toBeTruthy();
  expect(screen.queryByText('Ramazan bayramı')).toBeNull();
  await press('Əlavə et');
  await type('Ad', 'Ramazan bayramı');
  company.faults.next({ kind: 'drop', match: 'POST /hr/holidays' });
  await press('Yadda saxla');
  await nextYear();
  expect(await screen.findAllByText('Ramazan bayramı')).toHaveLength(1);
  expect(company.tables.holidays.at(-1)?.holiday_date).toBe(`${thisYear + 1}-01-01`);

  await pressButton('Əvvəlki');
  await press('Norma saatları');
  await press('İş təqvimi ilə');
  await waitFor(() => expect(screen.queryByText('İş təqvimi ilə')).toBeNull());
  expect(company.tables.normHours).toEqual([]);
});

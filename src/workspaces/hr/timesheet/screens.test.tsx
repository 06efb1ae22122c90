import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import { router, Stack } from 'expo-router';
import Correction from '@/app/(app)/manage/hr/my/correction';
import MyTimesheet from '@/app/(app)/manage/hr/my/timesheet';
import EmployeeTimesheet from '@/app/(app)/manage/hr/timesheets/[employee]';
import Timesheets from '@/app/(app)/manage/hr/timesheets/index';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { dmy, shiftMonth } from '@/ui/days';
import type { Timesheet } from '../timesheets';
import { stepsOf } from './steps';

beforeAll(() => initI18n());

let company: Company;
const open = appOf(
  {
    _layout: () => <Stack />,
    'manage/hr/my/timesheet': MyTimesheet,
    'manage/hr/my/correction': Correction,
    'manage/hr/timesheets/index': Timesheets,
    'manage/hr/timesheets/[employee]': EmployeeTimesheet,
  },
  '/manage/hr',
);
const month = shiftMonth(day().slice(0, 7), -2); // the earliest one that is open
const sheetOf = (key: string): Row => {
  const user = company.people.find((one) => one.key === key)?.id;
  const employee = company.tables.employees.find((one) => one.user_id === user)?.id;
  return company.tables.timesheets.find((one) => one.employee_id === employee && one.month === month)!;
};
const back = async (months: number) => {
  for (let n = 0; n < months; n++) await pressButton('Əvvəlki ay');
};

test('what can be done with a month depends on its status, its lock and the reader', () => {
  const own = { own: true, edits: true, decides: false };
  const hr = { edits: true, decides: true };
  const reviewer = { edits: false, decides: true };
  const cases = [
    ['NOT_STARTED', 'OPEN', [], [], []],
    ['DRAFT', 'OPEN', ['submit'], ['fill', 'submit'], []],
    ['RETURNED', 'OPEN', ['submit'], ['fill', 'submit'], []],
    ['REOPENED', 'LOCKED', [], [], []],
    ['SUBMITTED', 'LOCKED', ['recall'], ['approve', 'return', 'reject'], ['approve', 'return', 'reject']],
    ['APPROVED', 'OPEN', [], ['reopen'], []],
    ['APPROVED', 'LOCKED', [], [], []],
    ['LOCKED', 'LOCKED', [], [], []],
  ] as const;
  for (const [status, period_status, ...steps] of cases) {
    const sheet = { status, period_status } as Timesheet;
    expect([own, hr, reviewer].map((rights) => stepsOf(sheet, rights))).toEqual(steps);
  }
});

test('typed hours outlast a look at another month and go in before the month is submitted', async () => {
  company = await startAs('clerk');
  open('/my/timesheet');
  await back(2);
  const date = Object.keys(sheetOf('clerk').entries)[2];
  await press(date.slice(-2));
  await type('Saat', '6,5');
  await press('Oldu');
  await back(1);
  expect(screen.queryByText('1 günü saxla')).toBeNull();
  await pressButton('Növbəti ay');
  expect(await screen.findByText('1 günü saxla')).toBeTruthy();

  company.faults.next({ kind: 'status', match: 'PUT /hr/my/timesheet' });
  await press('Göndər');
  await waitFor(() => expect(screen.getByRole('button', { name: '1 günü saxla' })).toBeEnabled());
  expect(screen.queryByText('Davamiyyət cədvəlini göndər')).toBeNull(); // nothing goes in without them

  await press('Göndər');
  expect(await screen.findByText('Davamiyyət cədvəlini göndər')).toBeTruthy();
  expect(sheetOf('clerk').entries[date].quantities.ONSHORE_HOURS).toBe('6.5');
});

test('"back" asks before it drops days of any month that are not saved', async () => {
  company = await startAs('clerk');
  const app = open('/my/correction');
  await act(async () => router.navigate('/manage/hr/my/timesheet'));
  await back(2);
  await press(Object.keys(sheetOf('clerk').entries)[2].slice(-2));
  await press('Oldu');
  await back(1);
  for (let n = 0; n < 2; n++) await act(async () => router.back());
  await told('Yadda saxlanmamış günlər: 1');
  expect(phone.alerts.filter(({ title }) => /^Yadda saxlanmamış/.test(title))).toHaveLength(1);
  expect(app.getPathname()).toBe('/manage/hr/my/timesheet');
  await act(async () => pressAlert('Yadda saxlamadan çıx'));
  await waitFor(() => expect(app.getPathname()).toBe('/manage/hr/my/correction'));
});

test('hours and what a colleague has noted on the same day meanwhile are both saved, once they have been seen', async () => {
  company = await startAs('clerk');
  open('/my/timesheet');
  await back(2);
  const date = Object.keys(sheetOf('clerk').entries)[2];
  await press(date.slice(-2));
  await type('Saat', '6,5');
  await press('Oldu');
  const entryNow = () => sheetOf('clerk').entries[date];
  sheetOf('clerk').entries[date] = { ...entryNow(), note: 'Anbar' };
  await press('1 günü saxla');
  await screen.findByText('Anbar');
  expect(entryNow().quantities.ONSHORE_HOURS).not.toBe('6.5');
  await press('1 günü saxla');
  await waitFor(() => expect(screen.queryByText('1 günü saxla')).toBeNull());
  expect(entryNow()).toMatchObject({ note: 'Anbar', quantities: { ONSHORE_HOURS: '6.5' } });
});

test('saved hours stay in view when the month cannot be read again', async () => {
  company = await startAs('clerk');
  open('/my/timesheet');
  await back(2);
  await press(Object.keys(sheetOf('clerk').entries)[2].slice(-2));
  await type('Saat', '6,5');
  await press('Oldu');
  company.faults.next({ kind: 'status', match: 'GET /hr/my/timesheet', times: 9 });
  await press('1 günü saxla');
  await waitFor(() => expect(screen.queryByText('1 günü saxla')).toBeNull());
  expect(screen.getByText(/ · 6\.5 s/)).toBeTruthy();
});

test('a day that is approved is changed by a request with a reason', async () => {
  company = await startAs('cashier');
  const last = shiftMonth(day().slice(0, 7), -1);
  const date = company.tables.timesheetCorrections[0].work_date;
  expect(date).toContain(last);
  open(`/my/correction?y=${last.slice(0, 4)}&m=${Number(last.slice(5))}&date=${date}`);
  expect(await screen.findByText(dmy(date))).toBeTruthy();
  await press('Məsafədən');
  await type('Saat', '');
  await type(/^Səbəb/, ' Evdən işləmişəm ');
  await press('Göndər');
  expect(await screen.findByText('Sorğunuz təsdiqə göndərildi.')).toBeTruthy();
  expect(company.tables.timesheetCorrections.at(-1)).toMatchObject({
    ...{ work_date: date, reason: 'Evdən işləmişəm', status: 'PENDING' },
    requested_entry: { work_type: 'REMOTE', quantities: {} },
  });
});

test('the reviewer returns the days that he has chosen, with a reason', async () => {
  company = await startAs('timekeeper');
  const sheet = company.tables.timesheets.find((one) => one.month === month && one.status === 'SUBMITTED')!;
  const dates = Object.keys(sheet.entries);
  open(`/timesheets/${sheet.employee_id}?y=${month.slice(0, 4)}&m=${Number(month.slice(5))}`);
  await press('Günləri qaytar');
  await type('Səbəb', 'Saatları yoxlayın');
  await press('Günləri qaytar');
  expect(await screen.findByText('Qaytarılacaq günləri seçin')).toBeTruthy();
  for (const date of [dates[3], dates[1]]) await press(date.slice(-2));
  await press('Günləri qaytar');
  await waitFor(() => expect(sheet.status).toBe('RETURNED'));
  const returned = dates.filter((date) => sheet.entries[date].approval_state === 'RETURNED');
  expect(returned).toEqual([dates[1], dates[3]]);
});

test('submitted timesheets are approved together; those chosen in one month are not sent with another', async () => {
  company = await startAs('timekeeper');
  const submitted = company.tables.timesheets.filter((one) => one.month === month && one.status === 'SUBMITTED');
  open('/timesheets');
  await back(2);
  await press('Hamısını seç');
  await back(1);
  await pressButton('Növbəti ay');
  expect(await screen.findByText('Hamısını seç')).toBeTruthy();
  expect(screen.queryByText(/ təsdiqlə$/)).toBeNull();

  await press('Hamısını seç');
  await press(`${submitted.length} təsdiqlə`);
  expect(await screen.findByText(`${submitted.length} təsdiqləndi, 0 ötürüldü`)).toBeTruthy();
  expect(submitted.every((one) => one.status === 'APPROVED')).toBe(true);
  expect(screen.queryByText('Hamısını seç')).toBeNull();
});

test('a month is locked once everything is decided, and what an employee asks for is written into it', async () => {
  company = await startAs('hr-head');
  for (const one of company.tables.timesheets) if (one.month === month) one.status = 'APPROVED';
  open('/timesheets');
  await press('Dəyişiklik sorğuları');
  const [, asked] = company.tables.timesheetCorrections;
  await press('Təsdiqlə', 1);
  await waitFor(() => expect(asked.status).toBe('APPROVED'));
  const sheet = company.tables.timesheets.find((one) => one.employee_id === asked.employee_id && one.month === month);
  expect(sheet?.entries[asked.work_date]).toMatchObject(asked.requested_entry);

  await press('Nəzarət paneli');
  await back(2);
  await press('Dövrü bağla');
  await type('Səbəb', 'Əmək haqqı üçün');
  await press('Dövrü bağla');
  expect(await screen.findByText('Dövr bağlıdır')).toBeTruthy();
});

test('a month that a colleague has locked meanwhile is not unlocked by the next press', async () => {
  company = await startAs('hr-head');
  for (const one of company.tables.timesheets) if (one.month === month) one.status = 'APPROVED';
  open('/timesheets');
  await back(2);
  await press('Dövrü bağla');
  await type('Səbəb', 'Əmək haqqı üçün');
  company.tables.timesheetPeriods = [{ id: month, locked: true }];
  await press('Dövrü bağla');
  await told('Əməliyyat alınmadı');
  await screen.findByText('Dövr bağlıdır');
  const before = phone.alerts.length;
  await press('Dövrü bağla');
  await waitFor(() => expect(phone.alerts.length).toBe(before + 1));
  expect(company.tables.timesheetPeriods[0].locked).toBe(true);
});

import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import LeaveBalanceScreen from '@/app/(app)/manage/hr/leave/balance';
import LeaveBalancesScreen from '@/app/(app)/manage/hr/leave/balances';
import LeaveRequests from '@/app/(app)/manage/hr/leave/index';
import LeaveJobs from '@/app/(app)/manage/hr/leave/jobs';
import NewLeave from '@/app/(app)/manage/hr/leave/new';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('hr-head');
});
const open = appOf(
  {
    'manage/hr/leave/index': LeaveRequests,
    'manage/hr/leave/new': NewLeave,
    'manage/hr/leave/balances': LeaveBalancesScreen,
    'manage/hr/leave/balance': LeaveBalanceScreen,
    'manage/hr/leave/jobs': LeaveJobs,
  },
  '/manage/hr/leave',
);
const thisYear = Number(day().slice(0, 4));
const typeOf = (code: string) => company.tables.leaveTypes.find((one) => one.code === code)?.id as string;
const isOff = (name: string) => screen.getByRole('button', { name }).props.accessibilityState.disabled;
const choose = async (field: RegExp, what: RegExp) => {
  await pressButton(field);
  await press(what);
};

test('what is in the way of one employee is not in the way of another, whose days are asked for first', async () => {
  const { employees, leaveRequests } = company.tables;
  const away = leaveRequests.find(
    (one) => one.start_date <= day() && one.end_date >= day() && one.status === 'pending',
  );
  const other = employees.find(({ id, active }) => active && !leaveRequests.some((one) => one.employee_id === id));
  open('/new');
  await choose(/^İşçi/, new RegExp(employees.find(({ id }) => id === away?.employee_id)?.name));
  await choose(/^Məzuniyyət növü/, /^Xəstəlik/);
  expect(await screen.findByText(/başqa məzuniyyət sorğusu var/)).toBeTruthy();
  expect(isOff('Göndər')).toBe(true);

  await choose(/^İşçi/, new RegExp(other?.name));
  expect(screen.queryByText(/başqa məzuniyyət sorğusu var/)).toBeNull();
  expect(isOff('Göndər')).toBe(true);
  expect(await screen.findByText('Sayılan günlər: 1')).toBeTruthy();
  await press('Göndər');
  await waitFor(() => expect(leaveRequests[0]).toMatchObject({ employee_id: other?.id, start_date: day() }));
});

test('a request is found whatever the letters, and approved', async () => {
  const sick = company.tables.leaveRequests.find((one) => one.leave_type_id === typeOf('SICK'))!;
  company.tables.employees.find(({ id }) => id === sick.employee_id)!.name = 'İlqar İSMAYILOV';
  open('');
  await type('İşçi, növ və ya nömrə', 'ismayılov ilqar');
  expect(await screen.findAllByText('Təsdiqlə')).toHaveLength(1);
  await press('Təsdiqlə');
  expect(await screen.findByText('Sorğu yoxdur')).toBeTruthy();
  expect(sick.status).toBe('approved');
});

test('a reason to reject a request does not cancel the leave that a colleague has approved meanwhile', async () => {
  const asked = company.tables.leaveRequests.find((one) => one.leave_type_id === typeOf('SICK'))!;
  open('');
  await press('Hamısı');
  await type('İşçi, növ və ya nömrə', asked.request_no);
  await press('Rədd et');
  await type(/^Qeyd/, 'Əvəz edən yoxdur');
  asked.status = 'approved';
  await press('Rədd et');
  await told('Əməliyyat alınmadı');
  expect(await screen.findByText('Məzuniyyəti ləğv et')).toBeTruthy(); // the card's own button alone
  expect(screen.queryByText('Əvəz edən yoxdur')).toBeNull();
});

test('the days left in one year are not written into another', async () => {
  const [{ id }] = company.tables.employees;
  const left = (year: number) => company.books.leave.left(id, typeOf('ANNUAL'), year);
  const before = left(thisYear);
  open(`/balance?employee=${id}&type=${typeOf('ANNUAL')}&mode=set`);
  expect((await screen.findByLabelText('Qalır')).props.value).toBe(String(before));
  await type('Səbəb', 'Köhnə sistemdən');
  await type('İl', String(thisYear - 3));
  expect(screen.getByLabelText('Qalır').props.value).toBe('');
  expect(screen.queryByText(/^Qalır: /)).toBeNull();
  expect(isOff('Yadda saxla')).toBe(true);
  await type('Qalır', '-');
  expect(isOff('Yadda saxla')).toBe(true);
  await type('Qalır', '4,5');
  await press('Yadda saxla');
  await waitFor(() => expect(left(thisYear - 3)).toBe(4.5));
  expect(left(thisYear)).toBe(before);
});

test("a month's trial shows until another month is chosen; the run writes it once", async () => {
  open('/jobs');
  await press('Sınaq', 0);
  const found = await screen.findByText(/^Aylıq günlər: Sınaq \([1-9]/);
  expect(found).toBeTruthy();
  await pressButton('Növbəti ay');
  expect(screen.queryByText(/^Aylıq günlər: Sınaq/)).toBeNull();
  await pressButton('Əvvəlki ay');

  await press('İcra et', 0);
  await act(async () => pressAlert('İcra et'));
  expect(await screen.findByText(/^Aylıq günlər: Hazırdır \([1-9]/)).toBeTruthy();
  await press('Sınaq', 0);
  expect(await screen.findByText('Aylıq günlər: Sınaq (0)')).toBeTruthy();
});

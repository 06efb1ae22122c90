import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, startAs, type } from 'demo/user';
import Advances from '@/app/(app)/manage/hr/advances/index';
import NewAdvance from '@/app/(app)/manage/hr/advances/new';
import SalaryPayments from '@/app/(app)/manage/hr/salary/index';
import NewSalaryPayment from '@/app/(app)/manage/hr/salary/new';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { fetchAdvances, type SalarySummary, salaryTotals } from './payments';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('hr-head');
});
const open = appOf(
  {
    'manage/hr/advances/index': Advances,
    'manage/hr/advances/new': NewAdvance,
    'manage/hr/salary/index': SalaryPayments,
    'manage/hr/salary/new': NewSalaryPayment,
  },
  '/manage/hr',
);
const isOff = (name: string) => screen.getByRole('button', { name }).props.accessibilityState.disabled;

test('who has got too much leaves no less to pay to the others; hidden amounts count nothing', () => {
  const row = (balance: string | null, total_paid: string | null, status: SalarySummary['status']) =>
    ({ monthly_salary: total_paid && '100.10', balance, total_paid, status }) as SalarySummary;
  const rows = [row('50.05', '50.05', 'partial'), row('-20', '120.10', 'paid'), row(null, null, 'not_paid')];
  expect(salaryTotals(rows)).toEqual({
    ...{ payroll: 200.2, paid: 170.15, remaining: 50.05 },
    counts: { paid: 1, partial: 1, not_paid: 1 },
  });
});

test('an advance is paid once after a lost answer, never more than the account holds, and closed later', async () => {
  const { length } = company.tables.salaryAdvances;
  expect(await fetchAdvances()).toHaveLength(length); // more than one page of them
  open('/advances');
  await press('Yeni avans');
  await press('Seçin', 0);
  await press(new RegExp(`^${company.tables.employees[3].name}`));
  await type('Məbləğ', '9999999');
  expect(await screen.findByText(/^Hesabda kifayət qədər pul yoxdur/)).toBeTruthy();
  expect(isOff('Avansı qeyd et')).toBe(true);
  await type('Məbləğ', '12,5');
  company.faults.next({ kind: 'drop', match: 'POST /employee-advances' });
  await press('Avansı qeyd et');
  expect(await screen.findByText('12,50 ₼')).toBeTruthy();
  expect(company.tables.salaryAdvances).toHaveLength(length + 1);

  await press('Bağla', 0);
  await act(async () => pressAlert('Bağla'));
  await waitFor(() => expect(company.tables.salaryAdvances[0]).toMatchObject({ amount: '12.50', status: 'settled' }));
});

test('the chosen employee brings the salary along, and is not paid for a month twice', async () => {
  const { name } = company.tables.employees[5];
  const pay = async () => {
    await press('Maaş ödənişi');
    await press('Seçin');
    await type('Axtar', name);
    await press(new RegExp(`^${name} ·`));
    await press('Köçürmə');
    await press('Ödənişi qeyd et');
  };
  const { length } = company.tables.salaryPayments;
  open('/salary');
  await pay();
  await waitFor(() => expect(company.tables.salaryPayments).toHaveLength(length + 1));
  const [{ amount, account }] = company.tables.salaryPayments;
  expect([Number(amount) > 100, account]).toEqual([true, 'transfer']);
  await pay();
  expect(await screen.findByText(/artıq ödənilib/)).toBeTruthy();
  expect(company.tables.salaryPayments).toHaveLength(length + 1);
});

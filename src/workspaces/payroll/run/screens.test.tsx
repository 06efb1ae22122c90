import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, told } from 'demo/user';
import RunScreen from '@/app/(app)/manage/hr/payroll/[id]';
import BankFile from '@/app/(app)/manage/hr/payroll/bank';
import PayrollRuns from '@/app/(app)/manage/hr/payroll/index';
import MarkPaid from '@/app/(app)/manage/hr/payroll/mark-paid';
import NewRun from '@/app/(app)/manage/hr/payroll/new';
import PayrollReports from '@/app/(app)/manage/hr/payroll/reports';
import Payslips from '@/app/(app)/manage/hr/payslips';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { undivided } from '@/ui/format';
import { declarationPeriods } from '../declaration';
import { bankFileName, RUN_TONE, type RunStatus, sumSeen } from '../runs';
import { stepsOf } from './steps';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('payroll-head');
});
const open = appOf(
  {
    'manage/hr/payroll/index': PayrollRuns,
    'manage/hr/payroll/new': NewRun,
    'manage/hr/payroll/[id]': RunScreen,
    'manage/hr/payroll/bank': BankFile,
    'manage/hr/payroll/mark-paid': MarkPaid,
    'manage/hr/payroll/reports': PayrollReports,
    'manage/hr/payslips': Payslips,
  },
  '/manage/hr',
);
const runIn = (status: RunStatus, run_type = 'REGULAR') =>
  company.tables.payrollRuns.find((run) => run.status === status && run.run_type === run_type)!;
const isOff = (name: string) => screen.getByRole('button', { name }).props.accessibilityState.disabled;

test('each state of a run offers its own steps, and each right only some of them', () => {
  const both = { runs: true, approves: true };
  const offered = Object.keys(RUN_TONE).map((status) => [status, stepsOf(status as RunStatus, both).join(' ')]);
  expect(Object.fromEntries(offered)).toEqual({
    DRAFT: 'calculate cancel',
    CALCULATED: 'calculate submit cancel',
    UNDER_REVIEW: 'approve',
    APPROVED: 'pay reopen',
    PAID: 'close',
    CLOSED: '',
    REOPENED: 'calculate',
    CANCELLED: '',
  });
  expect(stepsOf('UNDER_REVIEW', { runs: true, approves: false })).toEqual([]);
  expect(stepsOf('DRAFT', { runs: false, approves: true })).toEqual([]);
});

test('a sum with a hidden part is hidden, and no zero', () => {
  expect([sumSeen(['0.10', '0.20']), sumSeen(['0.10', null]), sumSeen([])]).toEqual([0.3, null, 0]);
});

test('the bank finds its file by month and format', () => {
  const march = { period_year: 2025, period_month: 3 };
  expect([bankFileName(march, 'KAPITAL'), bankFileName(march, 'RESPUBLIKA')]).toEqual([
    'salary_202503_kapital.csv',
    'salary_202503_respublika.txt',
  ]);
});

test.each([
  ['monthly', '2025-05-09', 18, '2025-04', '2023-11'],
  ['annual', '2025-01-31', 18, '2024-12', '2023-07'],
  ['quarterly', '2025-05-09', 8, '2025-Q1', '2023-Q2'],
  ['quarterly', '2025-01-01', 8, '2024-Q4', '2023-Q1'],
] as const)('who files %s looks on %s at %i periods, from %s back to %s', (often, today, count, first, last) => {
  const periods = declarationPeriods(often, today);
  expect([periods.length, periods[0], periods.at(-1)]).toEqual([count, first, last]);
});

test('payslips that were calculated without an answer are there', async () => {
  await signInAs(company, 'payroll-clerk');
  company.faults.next({ kind: 'drop', match: 'POST /payroll/run' });
  open('/payslips');
  await pressButton('Növbəti ay');
  await press('Ayı hesabla');
  await told('Əməliyyat alınmadı');
  expect(phone.alerts.at(-1)?.message).toMatch(/hələ davam edə bilər/);
  expect(await screen.findByText(/qaralama vərəqə təsdiq gözləyir/)).toBeTruthy();
});

test('a calculation without an answer may still be running; what it has brought shows', async () => {
  await signInAs(company, 'hr-head');
  const run = runIn('REOPENED', 'FINAL_SETTLEMENT');
  company.faults.next({ kind: 'drop', match: `POST /hr/payroll/runs/${run.id}/calculate` });
  open(`/payroll/${run.id}`);
  await press('Hesabla');
  await told('Əməliyyat alınmadı');
  expect(phone.alerts.at(-1)?.message).toMatch(/hələ davam edə bilər/);
  expect(await screen.findByText('Təsdiqə göndər')).toBeTruthy();
});

test('who approves agrees to what is shown: a run that was calculated anew meanwhile is looked at again', async () => {
  const run = runIn('UNDER_REVIEW', 'FINAL_SETTLEMENT');
  open(`/payroll/${run.id}`);
  await press('Təsdiqlə');
  run.results[0].net_pay += 100;
  await act(async () => pressAlert('Təsdiqlə'));
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/dəyişib/));
  expect(run.status).toBe('UNDER_REVIEW');
});

test('a run is paid once: who comes second sees its state', async () => {
  const run = runIn('APPROVED');
  open(`/payroll/mark-paid?run=${run.id}`);
  await screen.findByText('Kassa');
  run.status = 'PAID';
  await press('Ödənilib kimi qeyd et');
  expect(await screen.findByText(/Cari status: Ödənilib/)).toBeTruthy();
  expect(isOff('Ödənilib kimi qeyd et')).toBe(true);
});

test('who of a run is paid already is named', async () => {
  const run = runIn('APPROVED');
  const { employee_id, employee_name } = run.results.find((row: Row) => row.net_pay > 0);
  const period = `${run.period_year}-${String(run.period_month).padStart(2, '0')}`;
  company.tables.salaryPayments.push({ id: 'single', employee_id, period, amount: '1.00', note: 'ƏH-999' });
  open(`/payroll/mark-paid?run=${run.id}`);
  await press('Ödənilib kimi qeyd et');
  expect(await screen.findByText(new RegExp(`artıq ödənilib ${employee_name}`))).toBeTruthy();
  expect(run.status).toBe('APPROVED');
});

test('the last pay of somebody who leaves needs a name; the month itself does not take it along', async () => {
  await signInAs(company, 'payroll-clerk');
  const before = company.tables.payrollRuns.length;
  open('/payroll/new');
  await press('Son haqq-hesab');
  await press('Yarat');
  expect(await screen.findByText('İşçini seçin')).toBeTruthy();
  await press(/^—$/);
  await press(/^Elçin Quliyev/);
  await press('Adi');
  await press('Yarat');
  await waitFor(() => expect(company.tables.payrollRuns).toHaveLength(before + 1));
  expect(company.tables.payrollRuns[0]).toMatchObject({ run_type: 'REGULAR', employee_id: null });
  expect(await screen.findByText(new RegExp(`^Adi · ${undivided(day().slice(0, 7))}`))).toBeTruthy();
});

test('"approve all" that breaks off goes on where it has stopped', async () => {
  await signInAs(company, 'payroll-clerk');
  const month = day().slice(0, 7);
  const slips = company.tables.payslips.filter((one) => one.period === month);
  const drafts = slips.filter((one) => one.status === 'draft');
  open('/payslips');
  await screen.findByText('Qaralamaların hamısını təsdiqlə');
  company.faults.next({ kind: 'status', status: 409, match: `PUT /payslips/${drafts[2].id}/approve` });
  await press('Qaralamaların hamısını təsdiqlə');
  await told('Əməliyyat alınmadı');
  expect(await screen.findByText(`${drafts.length - 2} qaralama vərəqə təsdiq gözləyir`)).toBeTruthy();
  await press('Qaralamaların hamısını təsdiqlə');
  await waitFor(() => expect(slips.map((one) => one.status)).not.toContain('draft'));
  await waitFor(() => expect(screen.queryByText('Qaralamaların hamısını təsdiqlə')).toBeNull());
});

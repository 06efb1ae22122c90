import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import PayrollInputsScreen from '@/app/(app)/manage/hr/payroll/inputs';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { START, withFound, withWhose } from './retro';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('hr-head');
});
const open = appOf({ 'manage/hr/payroll/inputs': PayrollInputsScreen }, '/manage/hr/payroll/inputs');
const employee = () => company.tables.employees[3];
const choose = async (one: Row) => {
  await press('Seçin');
  await press(new RegExp(`^${one.name}`));
};

const found = (gross: string | null, ok = true) => ({ ok, gross_difference: gross, net_difference: gross });

test('a difference that a check has filled in goes with its employee; a typed one stays', () => {
  const checked = withFound({ ...START, employee: 'a' }, found('120.00'));
  expect(checked.difference).toBe('120');
  expect(withFound(checked, found('35.50')).difference).toBe('35.5');
  expect(withWhose(checked, { employee: 'b' })).toMatchObject({ employee: 'b', difference: '', found: null });

  const typed = withFound({ ...START, employee: 'a', difference: '50' }, found('120.00'));
  expect(typed).toMatchObject({ difference: '50', found: found('120.00') });
  expect(withWhose(typed, { month: '2026-01' })).toMatchObject({ difference: '50', found: null });
  expect(withFound(START, found(null, false)).difference).toBe('');
});

test('an amount is entered once after a lost answer, and the next one needs only its amount', async () => {
  company.tables.payrollInputs = [];
  open('');
  await choose(employee());
  await type('Məbləğ', '1 250,5');
  await type('Ad', 'Mükafat');
  company.faults.next({ kind: 'drop', match: 'POST /hr/payroll/inputs' });
  await pressButton('Əlavə et');
  expect(await screen.findByText('1 250,50 ₼')).toBeTruthy();
  expect(company.tables.payrollInputs).toMatchObject([
    { employee_id: employee().id, amount: '1250.50', label: 'Mükafat', month: day().slice(0, 7), component: 'EXTRA' },
  ]);
  expect((await screen.findByLabelText('Məbləğ')).props.value).toBe('');
  await type('Məbləğ', '1.2.3');
  await pressButton('Əlavə et');
  expect(company.tables.payrollInputs).toHaveLength(1);
  await type('Məbləğ', '20');
  await pressButton('Əlavə et');
  await waitFor(() => expect(company.tables.payrollInputs).toHaveLength(2));
});

test('only what was entered by hand is deleted by hand', async () => {
  const [imported, typed] = company.tables.payrollInputs.filter((one) => one.component === 'EXTRA').reverse();
  company.tables.payrollInputs = [imported, typed].map((one) => ({ ...one, month: day().slice(0, 7) }));
  open('');
  expect(await screen.findAllByText('Sil')).toHaveLength(1);
  await press('Sil');
  await act(async () => pressAlert('Sil'));
  await waitFor(() => expect(company.tables.payrollInputs).toMatchObject([{ source: 'IMPORT' }]));
});

test('who approves the payroll enters nothing, writes loans off and carries differences into a later month', async () => {
  await signInAs(company, 'payroll-head');
  open('');
  await press('Borclar');
  expect(screen.queryByText('Əlavə et')).toBeNull();
  const [loan] = company.tables.payrollLoans;
  await press('Sil', 0);
  await type('Səbəb', 'İşdən çıxıb');
  loan.installments.at(-1).paid_amount = loan.installments.at(-1).amount; // less is left than he sees
  await press('Sil', 1); // in the sheet
  await told('Əməliyyat alınmadı');
  expect(loan.status).toBe('ACTIVE');

  await press('Retro düzəlişlər');
  expect(screen.queryByText('Əlavə et')).toBeNull();
  await press('Hansı aya keçirilsin', 0);
  await press('Keçir');
  await waitFor(() => expect(company.tables.retroAdjustments[0].settled_into).toBe(day().slice(0, 7)));
});

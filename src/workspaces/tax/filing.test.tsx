import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import Filing from '@/app/(app)/manage/finance/tax/[tax]/[period]';
import Calendar from '@/app/(app)/manage/finance/tax/index';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { shiftMonth } from '@/ui/days';

beforeAll(() => initI18n());
let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});
const open = appOf(
  { 'manage/finance/tax/index': Calendar, 'manage/finance/tax/[tax]/[period]': Filing },
  '/manage/finance/tax',
);
const last = shiftMonth(day().slice(0, 7), -1);
const stored = (tax: string) => company.tables.taxFilings.find((row) => row.id === `${tax} ${last}`);

test('what was typed survives a lock, and a return goes out with its receipt and the day that is marked', async () => {
  open(`/vat/${last}`);
  await press('Təqdim edilib');
  await press('Yadda saxla');
  expect(await screen.findByText('Portalın verdiyi qəbz nömrəsini yazın.')).toBeTruthy();
  expect(stored('vat')).toBeUndefined();

  await type('Portalın qəbz nömrəsi', 'V-77');
  expect(screen.queryByText('Portalın verdiyi qəbz nömrəsini yazın.')).toBeNull();
  await pressButton('Dövrü kilidlə');
  await act(async () => pressAlert('Dövrü kilidlə'));
  expect(await screen.findByText('Kilidi yalnız baş mühasib aça bilər.')).toBeTruthy();
  expect(screen.getByDisplayValue('V-77')).toBeTruthy();

  await press('Yadda saxla');
  const filed = { status: 'filed', receipt_no: 'V-77', filed_at: day(), paid_at: null };
  await waitFor(() => expect(stored('vat')).toMatchObject(filed));
});

test('a tax that is only paid has no return, and is not saved without the amount that was typed', async () => {
  open(`/payroll_social_pay/${last}`);
  await press('Ödənilib');
  expect(screen.queryByText('Təqdim edilib')).toBeNull();
  expect(screen.getByText('Ödənilməyib')).toBeTruthy();
  await type('Portalın qəbz nömrəsi', 'V-78');
  await type('Ödənilən məbləğ', '12.000'); // twelve thousand to some, twelve to others
  await press('Yadda saxla');
  await waitFor(() => expect(screen.getAllByText('Rəqəmi düzgün yazın')).toHaveLength(2)); // at the field and at the button
  await type('Ödənilən məbləğ', '12000');
  await press('Yadda saxla');
  const paid = { status: 'paid', paid_at: day(), amount: '12000' };
  await waitFor(() => expect(stored('payroll_social_pay')).toMatchObject(paid));
});

test('a note on what was done earlier dates nothing today', async () => {
  const old = { tax_code: 'vat', period: last, status: 'filed', receipt_no: 'V-79', filed_at: null, paid_at: null };
  const { taxFilings } = company.tables;
  taxFilings.push({ ...old, id: `vat ${last}`, due: day(), amount: null, note: null, locked: false });
  open(`/vat/${last}`);
  await type('Qeyd', 'kağızda');
  await press('Yadda saxla');
  await waitFor(() => expect(stored('vat')).toMatchObject({ note: 'kağızda', filed_at: null, paid_at: null }));
  screen.unmount();

  open(`/vat/${last}`);
  await press('Ödənilib');
  await press('Yadda saxla');
  await waitFor(() => expect(stored('vat')).toMatchObject({ status: 'paid', filed_at: null, paid_at: day() }));
  screen.unmount();

  Object.assign(stored('vat')!, { paid_at: null });
  open(`/vat/${last}`);
  await type('Qeyd', 'bankda');
  await press('Yadda saxla');
  await waitFor(() => expect(stored('vat')).toMatchObject({ note: 'bankda', paid_at: null }));
});

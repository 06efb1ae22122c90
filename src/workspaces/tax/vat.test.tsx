import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import VatReport from '@/app/(app)/manage/finance/tax/vat';
import VatDeposit from '@/app/(app)/manage/finance/tax/vat-deposit';
import VatUntyped from '@/app/(app)/manage/finance/tax/vat-untyped';
import VatRegisters from '@/app/(app)/manage/finance/vat';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { shiftMonth } from '@/ui/days';

beforeAll(() => initI18n());
let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});
const open = appOf({ deposit: VatDeposit, untyped: VatUntyped, registers: VatRegisters, report: VatReport });
const last = shiftMonth(day().slice(0, 7), -1);

test('a movement of the deposit account is written by hand and taken out again', async () => {
  open('/deposit');
  await press('Büdcəyə ödənilib');
  await type('Məbləğ', '12,3,4');
  expect(screen.getByRole('button', { name: 'Əlavə et' })).toBeDisabled();
  await type('Məbləğ', '1250,5');
  await press('Əlavə et');
  expect(await screen.findByText('1 250,50 ₼')).toBeTruthy();
  const added = company.tables.vatDeposit.at(-1);
  expect(added).toMatchObject({ period: last, kind: 'paid_budget', amount: '1250.50', note: null });
  await waitFor(() => expect(screen.getByLabelText('Məbləğ').props.value).toBe(''));
  expect(screen.getByRole('radio', { name: 'Büdcəyə ödənilib' })).toBeChecked();

  await pressButton('Sil');
  expect(phone.alerts.at(-1)?.message).toBe('Büdcəyə ödənilib · 1 250,50 ₼');
  await act(async () => pressAlert('Sil'));
  await waitFor(() => expect(screen.queryByText('1 250,50 ₼')).toBeNull());
  expect(company.tables.vatDeposit).not.toContain(added);
});

test('an entry whose answer was lost is not written twice', async () => {
  open('/deposit');
  await type('Məbləğ', '77');
  losesAnswer(company, '/tax/vat/deposit-entries', 'GET /tax/vat/deposit-entries');
  await press('Əlavə et');
  await told('Alınmadı');
  company.faults.clear();
  await waitFor(() => expect(screen.getByRole('button', { name: 'Əlavə et' })).toBeEnabled());
  await press('Əlavə et');
  expect(await screen.findByText('77,00 ₼')).toBeTruthy();
  await waitFor(() => expect(screen.getByLabelText('Məbləğ').props.value).toBe(''));
  expect(company.tables.vatDeposit.filter(({ amount }) => amount === '77.00')).toHaveLength(1);
});

test('a line leaves the list with its VAT type; one that a colleague has typed keeps his', async () => {
  open('/untyped');
  expect(await screen.findAllByText('Sıfır dərəcə')).toHaveLength(2);
  expect(screen.queryByText('Standart dərəcə')).toBeNull();
  await press('Sıfır dərəcə');
  await waitFor(() => expect(screen.getAllByText('Sıfır dərəcə')).toHaveLength(1));

  const id = company.tables.pastSales.flatMap((sale) => sale.lines).find((line) => line.untyped).id;
  company.tables.vatTypes.push({ id, vat_type: 'exempt' });
  await press('Sıfır dərəcə');
  expect(await screen.findByText('Bütün sətirlərin ƏDV növü var')).toBeTruthy();
  expect(company.tables.vatTypes.filter((one) => one.id === id)).toEqual([{ id, vat_type: 'exempt' }]);
});

test('without the list of VAT types the lines are not there, and the error is', async () => {
  company.faults.next({ kind: 'status', match: 'GET /tax/lov', message: 'Siyahı oxunmadı' });
  open('/untyped');
  expect(await screen.findByText('Siyahı oxunmadı')).toBeTruthy();
  expect(screen.queryByText('Sıfır dərəcə')).toBeNull();
});

test('a register is completed from the ledger until it agrees with it, and then locked at one press', async () => {
  open(`/registers?period=${last}`);
  expect(await screen.findByText('Fərq var')).toBeTruthy();
  await press('Reyestri yazılışlardan tamamla');
  await told('1 sətir əlavə edildi');
  expect(await screen.findByText('Uyğundur')).toBeTruthy();
  expect(screen.queryByText('Reyestri yazılışlardan tamamla')).toBeNull();

  await press('Dövrü kilidlə');
  expect(await screen.findByText(/^ƏDV dövrü kilidlənib/)).toBeTruthy();
  expect(phone.alerts).toHaveLength(1);
});

const isLocked = () => company.tables.taxLocks.some((one) => one.id === `vat ${last}` && one.locked);
const lock = async () => {
  phone.alerts = [];
  await press('Dövrü kilidlə');
  await act(async () => pressAlert('Dövrü kilidlə'));
};

test('figures that a colleague has changed are seen before they are locked', async () => {
  open(`/report?period=${last}`);
  await screen.findByText('Dövrü kilidlə');
  const id = company.tables.pastSales.flatMap((sale) => sale.lines).find((line) => line.untyped).id;
  company.tables.vatTypes.push({ id, vat_type: 'exempt' });
  await lock();
  await told('Alınmadı');
  expect(phone.alerts.at(-1)?.message).toMatch(/^Bu arada dəyişib/);
  expect(isLocked()).toBe(false);
  await waitFor(() => expect(screen.getByRole('button', { name: 'Dövrü kilidlə' })).toBeEnabled());
  await lock();
  await waitFor(() => expect(isLocked()).toBe(true));
});

test('a report that takes long is locked all the same', async () => {
  open(`/report?period=${last}`);
  await screen.findByText('Dövrü kilidlə');
  company.faults.next({ kind: 'hang', match: 'GET /tax/vat' });
  await lock();
  await act(() => jest.advanceTimersByTimeAsync(12_000));
  expect(isLocked()).toBe(true);
});

test('the month stays while its lock is on its way', async () => {
  company.faults.next({ kind: 'hang', match: 'POST /tax/filings/vat' });
  open(`/registers?period=${last}`);
  await press('Dövrü kilidlə');
  expect(screen.getByRole('button', { name: 'Növbəti ay' })).toBeDisabled();
});

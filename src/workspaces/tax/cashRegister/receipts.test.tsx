import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { receiptsFile } from 'demo/tax/cashRegisters';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import CashRegisters from '@/app/(app)/manage/finance/tax/nka/index';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { shiftMonth } from '@/ui/days';
import { periodLabel } from '../periods';

beforeAll(() => initI18n());
let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});
const open = appOf({ nka: CashRegisters });
const last = shiftMonth(day().slice(0, 7), -1);
const totals = () => Object.fromEntries(company.tables.nkaReceipts.map(({ id, amount }) => [id, amount]));
const idOf = (n: number, month = last) => `${company.tables.nkaRegisters[n].id} ${month}`;
const leave = async (nth: number) => {
  const fields = await screen.findAllByLabelText('Çeklərin cəmi');
  await act(async () => void fireEvent(fields[nth], 'blur'));
};

test('a typed total is stored when its field is left: empty as 0, unreadable or untouched not at all', async () => {
  open('/nka');
  await type('Çeklərin cəmi', '12,5', 0);
  await leave(0);
  await waitFor(() => expect(totals()[idOf(0)]).toBe('12.50'));
  await waitFor(() => expect(screen.getAllByLabelText('Çeklərin cəmi')[0].props.value).toBe('12.5'));

  await type('Çeklərin cəmi', '', 0);
  await leave(0);
  await waitFor(() => expect(totals()[idOf(0)]).toBe('0.00'));

  const before = totals();
  await leave(1);
  await type('Çeklərin cəmi', '1,2,3', 2);
  await leave(2);
  expect(screen.getByText('Rəqəmi düzgün yazın')).toBeTruthy();
  expect(totals()).toEqual(before);
});

test('the next month sends what was typed for its own, and tells what has failed', async () => {
  open('/nka');
  await type('Çeklərin cəmi', '77', 0);
  await pressButton('Əvvəlki ay');
  await waitFor(() => expect(totals()[idOf(0)]).toBe('77.00'));
  expect(totals()[idOf(0, shiftMonth(last, -1))]).toBeUndefined();

  const { name } = company.tables.nkaRegisters[1];
  await type('Çeklərin cəmi', '88', 1);
  company.faults.next({ kind: 'status', match: 'PUT /tax/nka/receipts', status: 409, code: 'tax_period_locked' });
  await pressButton('Növbəti ay');
  await told(name);
  expect(phone.alerts.at(-1)).toMatchObject({
    title: `${name} · ${periodLabel(shiftMonth(last, -1))}`,
    message: 'ƏDV dövrü kilidlidir.',
  });
  expect(screen.queryByDisplayValue('88')).toBeNull();
});

test('a file of receipts names the registers that nobody knows', async () => {
  const [known] = company.tables.nkaRegisters;
  const rows = [
    [known.nka_serial, '10'],
    [known.nka_serial, '5'],
    ['KA-404', '1'],
  ] as const;
  phone.files['file:///receipts.xlsx'] = new Uint8Array(receiptsFile(rows));
  phone.picked = { uri: 'file:///receipts.xlsx', name: 'receipts.xlsx', mimeType: 'application/vnd.ms-excel' };
  open('/nka');
  await press('Çeklərin faylını yüklə');
  await told('3 sətir yükləndi');
  expect(screen.getByText('Belə kassa aparatı yoxdur: KA-404')).toBeTruthy();
  expect(screen.getByDisplayValue('15')).toBeTruthy();
});

import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { MANAGER_PIN, RETURN_PASSCODE } from 'demo/pos/till';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { pressButton } from 'demo/user';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import SaleReturnScreen from '@/app/(app)/pos/return/[id]';
import { post } from '@/core/api';
import { enqueueJob } from '@/core/outbox';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { loadPosSettings } from '../settings';

let company: Company;
beforeAll(() => initI18n());

/** A sale of three pieces of one thing, opened from outside the till. */
async function open(person: string, unit_price: string, more: Row[] = [], tenders = [{ type: 'cash', amount: 1 }]) {
  company = startCompany();
  await signInAs(company, person);
  await loadPosSettings();
  phone.alerts = [];
  const [sale] = company.tables.sales;
  const line = { ...sale.lines[0], qty: '3', unit_price, line_discount: '0.00', line_total: unit_price };
  Object.assign(sale, { lines: [line, ...more], tenders });
  renderRouter(
    {
      _layout: () => <Stack />,
      'pos/index': () => <Text>Till</Text>,
      'pos/other': () => <Text>Other</Text>,
      'pos/return/[id]': SaleReturnScreen,
    },
    { initialUrl: `/pos/return/${sale.id}` },
  );
  await pressButton(`+ ${line.product_name}`);
  return sale;
}
const returns = (sale: Row) => company.tables.saleReturns.filter((row) => row.sale_id === sale.id);
const atTill = () => screen.findByText('Till');

test('a return whose answer is lost is made once', async () => {
  const sale = await open('manager', '4.50');
  company.faults.next({ kind: 'drop', match: `POST /sales/${sale.id}/return` });
  await pressButton('Qaytar · 4,50 ₼');
  await atTill();
  expect(returns(sale)).toMatchObject([{ refund_amount: '4.50', admin_passcode: null }]);
  expect(phone.alerts).toMatchObject([{ message: expect.stringContaining(returns(sale)[0].doc_no) }]);
});

test('of a sale that a bank has financed the form promises no sum, and the message names what the customer had paid himself', async () => {
  const tenders = [
    { type: 'cash', amount: 5.5 },
    { type: 'partner_credit', amount: 8 },
  ];
  const sale = await open('manager', '4.50', [], tenders);
  await screen.findByText('Nağd 5,50 ₼, Bank krediti 8,00 ₼');
  await pressButton('Hamısını qaytar');
  expect(screen.queryByText(/13,50/)).toBeNull();
  await pressButton('Qaytar');
  await atTill();
  expect(returns(sale).map((one) => one.refund_amount)).toEqual(['5.50']);
  expect(phone.alerts.at(-1)?.message).toMatch('5,50 ₼');
});

test('what is added after a lost answer comes back by itself, whatever has been booked before', async () => {
  const sale = await open('manager', '0.10');
  const path = `/sales/${sale.id}/return`;
  company.faults.next({ kind: 'drop', match: `POST ${path}` });
  company.faults.next({ kind: 'delay', ms: 1, match: `GET ${path}s` });
  company.faults.next({ kind: 'dead', match: `GET ${path}s` });
  await pressButton('Qaytar · 0,10 ₼');
  await screen.findByText(/yazılıb-yazılmadığı hələ bilinmir/);
  await pressButton(`+ ${sale.lines[0].product_name}`);
  await pressButton('Qaytar · 0,20 ₼');
  await screen.findByText(/Əvvəl göndərdiyiniz yazılıb/);
  await screen.findByText(/qaytarılıb: 1/);
  company.faults.next({ kind: 'delay', ms: 100, match: `POST ${path}` });
  await pressButton('Qaytar · 0,10 ₼');
  await pressButton(`+ ${sale.lines[0].product_name}`); // nothing can be added while it is on its way
  await atTill();
  expect(returns(sale).map((one) => one.refund_amount)).toEqual(['0.10', '0.10']);
});

test('a return that was booked without an answer is told of, also when nothing is left to return', async () => {
  const sale = await open('manager', '4.50');
  await pressButton('Hamısını qaytar');
  losesAnswer(company, `/sales/${sale.id}/return`, `GET /sales/${sale.id}/returns`);
  await pressButton('Qaytar · 13,50 ₼');
  await screen.findByText(/yazılıb-yazılmadığı hələ bilinmir/);
  company.faults.clear();
  fireEvent.changeText(screen.getByLabelText('Qaytarmanın səbəbi'), 'Ölçü');
  await pressButton('Qaytar · 13,50 ₼');
  await screen.findByText(/qaytarmaq olmaz/);
  expect(phone.alerts.at(-1)?.message).toMatch(`${returns(sale)[0].doc_no}\nPulun qaytarılması: Nağd`);
});

test('what a colleague has taken back shows after the refusal, and what was entered stays', async () => {
  const sale = await open('manager', '4.50');
  await pressButton('Hamısını qaytar');
  const path = `/sales/${sale.id}/return`;
  const { sale_line_id, ...line } = { ...sale.lines[0], sale_line_id: sale.lines[0].id };
  await post(path, { lines: [{ ...line, sale_line_id, qty: '1', line_total: '1.50' }], refund_method: 'cash' });
  await pressButton('Qaytar · 13,50 ₼');
  await screen.findAllByText('Qalandan çox qaytarmaq olmaz.');
  await screen.findByText(/qaytarılıb: 1/);
  expect(screen.getByDisplayValue('3')).toBeTruthy();
});

test("a manager's consent that comes after the sheet was closed pays nothing", async () => {
  const sale = await open('cashier', '60.00');
  await pressButton('Kodla təsdiqlə');
  for (const key of RETURN_PASSCODE) await pressButton(key);
  await pressButton('Kodla təsdiqlə');
  await screen.findByText('Qaytarmanı menecer təsdiqləməlidir.');
  const phoneNo = company.people.find(({ key }) => key === 'manager')?.phone;
  fireEvent.changeText(screen.getByLabelText('Menecerin telefonu'), phoneNo);
  fireEvent.changeText(screen.getByLabelText('PIN kod'), MANAGER_PIN);
  company.faults.next({ kind: 'delay', ms: 100, match: 'POST /auth/manager-approval' });
  await pressButton('Təsdiqlə');
  await pressButton('Bağla');
  await act(() => jest.advanceTimersByTimeAsync(250));
  expect(returns(sale)).toEqual([]);
});

test('a return made while its form lies under another screen can not be made again', async () => {
  const sale = await open('manager', '4.50');
  company.faults.next({ kind: 'delay', ms: 50, match: `POST /sales/${sale.id}/return` });
  await pressButton('Qaytar · 4,50 ₼');
  await act(async () => router.push('/pos/other' as never));
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  await act(async () => router.back());
  await atTill();
});

test('a cashier needs the passcode, and for a larger sum a manager', async () => {
  const sale = await open('cashier', '60.00');
  await pressButton('Kodla təsdiqlə');
  for (const key of '1111') await pressButton(key);
  await pressButton('Kodla təsdiqlə');
  await screen.findByText('Kod yanlışdır. Yenidən yazın.');
  for (const key of RETURN_PASSCODE) await pressButton(key);
  await pressButton('Kodla təsdiqlə');

  const field = (name: string) => screen.getByLabelText(name);
  await screen.findByText('Qaytarmanı menecer təsdiqləməlidir.');
  fireEvent.changeText(field('Menecerin telefonu'), ` ${company.people.find(({ key }) => key === 'manager')?.phone} `);
  fireEvent.changeText(field('PIN kod'), '1');
  await pressButton('Təsdiqlə');
  await screen.findByText('PIN kod yanlışdır. Yenidən cəhd edin.');
  expect(returns(sale)).toEqual([]);
  fireEvent.changeText(field('PIN kod'), MANAGER_PIN);
  await pressButton('Təsdiqlə');
  await atTill();
  expect(returns(sale)).toMatchObject([{ refund_amount: '60.00', admin_passcode: RETURN_PASSCODE }]);
});

test('no money goes back before the server knows in which shift', async () => {
  const sale = await open('manager', '4.50');
  company.faults.next({ kind: 'dead', match: '/sync/upload' });
  await enqueueJob('opening', 'shift_open', { ops: [] });
  await pressButton('Qaytar · 4,50 ₼');
  await screen.findByText('Serverə qoşulmaq olmadı. İnterneti yoxlayın.');
  expect(returns(sale)).toEqual([]);
  await pressButton('Qaytar · 4,50 ₼');
  await atTill();
  expect(returns(sale)).toHaveLength(1);
});

test('a gift goes back with the goods', async () => {
  const gift = {
    id: 'gift',
    product_id: 'g',
    product_name: 'Çanta',
    qty: 1,
    unit_price: 0,
    line_total: 0,
    is_gift: true,
  };
  const sale = await open('manager', '4.50', [{ ...gift, line_discount: 0 }]);
  await pressButton('Qaytar · 4,50 ₼');
  await screen.findByText('Bu satışda hədiyyə olub');
  fireEvent.press(screen.getByText('Hədiyyəni geri al'));
  await pressButton('Qaytar · 4,50 ₼');
  await atTill();
  expect(returns(sale)[0].lines.map(({ sale_line_id, qty }: Row) => [sale_line_id, qty])).toEqual([
    [sale.lines[0].id, '1'],
    ['gift', '1'],
  ]);
});

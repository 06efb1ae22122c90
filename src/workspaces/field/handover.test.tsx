import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { appOf, press, type } from 'demo/user';
import { router } from 'expo-router';
import KassaScreen from '@/app/(app)/field/kassa';
import KassaSendScreen from '@/app/(app)/field/kassa-send';
import StockTransferScreen from '@/app/(app)/field/stock-transfers/[id]';
import NewStockTransferScreen from '@/app/(app)/field/stock-transfers/new';
import VanSaleRoute from '@/app/(app)/field/van-sale';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { decideCash } from './kassa';

beforeAll(() => initI18n());

let company: Company;
let agent: { id: string };
beforeEach(async () => {
  company = startCompany();
  agent = await signInAs(company, 'agent');
  await settleScope();
});

const open = appOf({
  'field/index': () => null,
  'field/kassa': KassaScreen,
  'field/kassa-send': KassaSendScreen,
  'field/stock-transfers/[id]': StockTransferScreen,
  'field/stock-transfers/new': NewStockTransferScreen,
  'field/van-sale': VanSaleRoute,
});

test('money is sent once though the answer is lost, and what was taken is not called cancelled', async () => {
  const { cashTransfers } = company.tables;
  const before = cashTransfers.length;
  open('/field/kassa-send');
  await press('Nərimanov seyfi');
  await type('Məbləğ', '1.250,00');
  await press('Göndər');
  expect(cashTransfers).toHaveLength(before);
  await type('Məbləğ', '10,5');
  company.faults.next({ kind: 'drop', match: 'POST /cash/transfers' });
  await press('Göndər');
  await screen.findByText('10,50 ₼ göndərildi');
  expect(cashTransfers).toHaveLength(before + 1);

  const [{ from, to, amount }] = cashTransfers;
  company.books.money.move({ from: from.id, to: to.id, amount: Number(amount), kind: 'transfer', title: to.name });
  cashTransfers[0].status = 'accepted';
  await press('Köçürməni ləğv et');
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  screen.getByText('10,50 ₼ göndərildi');
});

test('money that was accepted before midnight is not called cancelled after it', async () => {
  const [{ id, from, to, amount }] = company.tables.cashTransfers;
  company.tables.cashTransfers[0].status = 'accepted'; // and no move of today tells of it
  const yesterday = { id, from, to, amount, created_at: new Date(Date.now() - 86_400_000).toISOString() };
  await expect(decideCash({ transfer: yesterday, action: 'cancel' })).rejects.toMatchObject({ status: 409 });
});

test('money that the sender has taken back is not called accepted, though the same sum has come once more', async () => {
  const { cashTransfers } = company.tables;
  const mine = company.books.money.kassaOf(agent)?.id;
  const { from, to, amount } = cashTransfers.find((one) => one.status === 'pending' && one.to.id === mine)!;
  open('/field/kassa');
  await screen.findByText('Qəbul et');
  for (const one of cashTransfers) if (one.to.id === mine) one.status = 'cancelled';
  company.books.money.move({ from: from.id, to: to.id, amount: Number(amount), kind: 'transfer', title: from.name });
  phone.alerts = [];
  await press('Qəbul et');
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  await waitFor(() => expect(screen.queryByText('Qəbul et')).toBeNull());
});

test('after a lost answer, money that shows in the kassa does not stand for the next sending', async () => {
  const { cashTransfers } = company.tables;
  const before = cashTransfers.length;
  const fill = async () => {
    await press('Pul göndər');
    await type('Məbləğ', '30');
  };
  open('/field/kassa');
  await fill();
  company.faults.next({ kind: 'drop', match: 'POST /cash/transfers' });
  company.faults.next({ kind: 'status', match: 'GET /field/kassa' });
  await press('Göndər');
  await screen.findByText(/^Cavab gəlmədi/);
  act(() => router.back());
  await screen.findByText(/^30,00 ₼ → /);
  await fill();
  await press('Göndər');
  await screen.findByText('30,00 ₼ göndərildi');
  expect(cashTransfers).toHaveLength(before + 2);
});

test('who chooses another receiver after a lost answer reads who is getting the money', async () => {
  open('/field/kassa-send');
  await press('Nərimanov seyfi');
  await type('Məbləğ', '50');
  company.faults.next({ kind: 'drop', match: 'POST /cash/transfers' });
  company.faults.next({ kind: 'status', match: 'GET /field/kassa' });
  await press('Göndər');
  await screen.findByText(/^Cavab gəlmədi/);
  await press('Elşən Vəliyev (kassa)');
  await press('Göndər');
  await screen.findByText(/^Əvvəl göndərdiyiniz yazılıb: Nərimanov seyfi · 50,00 ₼/);
});

test('the same amount that was sent before, and is accepted meanwhile, does not stand for what never arrived', async () => {
  const { cashTransfers } = company.tables;
  const before = cashTransfers.length;
  const earlier = cashTransfers.find(({ to }) => to.name === 'Nərimanov seyfi')!;
  open('/field/kassa-send');
  await press('Nərimanov seyfi');
  await type('Məbləğ', earlier.amount);
  company.faults.next({ kind: 'dead', match: 'POST /cash/transfers' });
  company.faults.next({ kind: 'status', match: 'GET /field/kassa' });
  await press('Göndər');
  await screen.findByText(/^Cavab gəlmədi/);
  earlier.status = 'accepted';
  const { from, to, amount } = earlier;
  company.books.money.move({ from: from.id, to: to.id, amount: Number(amount), kind: 'transfer', title: to.name });
  await press('Göndər');
  await screen.findByText('120,00 ₼ göndərildi');
  expect(cashTransfers).toHaveLength(before + 1);
});

test('goods go to another agent, no more of them than there are', async () => {
  const { fieldStockTransfers } = company.tables;
  const before = fieldStockTransfers.length;
  open('/field/stock-transfers/new');
  const [more] = await screen.findAllByLabelText(/: artır$/);
  const name = String(more.props.accessibilityLabel).replace(/: artır$/, '');
  await type(name, '9999');
  await press(/^Göndər \(/);
  await screen.findByText(/: qalıq cəmi /);
  await type(name, '0,5');
  await press('Göndər (mövqe: 1, miqdar: 0.5)');
  await screen.findByText('Köçürməni ləğv et');
  expect(fieldStockTransfers).toHaveLength(before + 1);
  expect(fieldStockTransfers[0].lines).toMatchObject([{ name, qty: '0.5' }]);
});

test('a sale from the car is booked once though its answer is lost', async () => {
  const { customers, salesOrders } = company.tables;
  const customer = customers.find((one) => one.expeditor_id === agent.id && one.status !== 'blocked');
  const before = salesOrders.length;
  open(`/field/van-sale?customer=${customer?.id}&name=Dükan`);
  const [add] = await screen.findAllByText('Əlavə et');
  await act(async () => void fireEvent.press(add));
  await press('Nağd');
  company.faults.next({ kind: 'drop', match: 'POST /sales-orders' });
  await press('Satışı tamamla');
  await screen.findByText('Satış tamamlandı', undefined, { timeout: 4000 });
  expect(salesOrders).toHaveLength(before + 1);
  expect(salesOrders[0]).toMatchObject({ expeditor_type: 'van_sale', payment_terms: 'cash', status: 'completed' });
  screen.getByText(salesOrders[0].doc_no);
});

test('what was sold with a lost answer leaves the basket, and the agent learns that it was on credit', async () => {
  const { customers, salesOrders } = company.tables;
  const customer = customers.find((one) => one.expeditor_id === agent.id && one.status !== 'blocked');
  open(`/field/van-sale?customer=${customer?.id}`);
  await press('Əlavə et', 0);
  await press('Nisyə');
  losesAnswer(company, '/sales-orders', 'GET /sales-orders');
  await press('Satışı tamamla');
  await screen.findByText(/^Cavab gəlmədi/, undefined, { timeout: 4000 });
  company.faults.clear();
  const [{ doc_no, lines }] = salesOrders;
  await type(lines[0].product_name, '3');
  await press('Nağd');
  await press('Satışı tamamla');
  await screen.findByText(new RegExp(`${doc_no} · .* ₼ · Nisyə`), undefined, { timeout: 4000 });
  await press('Satışı tamamla');
  await screen.findByText('Satış tamamlandı', undefined, { timeout: 4000 });
  const sold = salesOrders.slice(0, 2).map((order) => [order.payment_terms, order.lines[0].qty]);
  expect(sold).toEqual([
    ['cash', '2'],
    ['credit', '1'],
  ]);
});

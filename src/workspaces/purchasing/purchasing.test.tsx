import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, type Row, uuid } from 'demo/kit';
import { colleagueBooks, losesAnswer } from 'demo/testing';
import { appOf, press, startAs, told, type } from 'demo/user';
import PurchaseOrderScreen from '@/app/(app)/manage/purchasing/orders/[id]/index';
import PayOrderScreen from '@/app/(app)/manage/purchasing/orders/[id]/pay';
import ReceiveScreen from '@/app/(app)/manage/purchasing/orders/[id]/receive';
import OrdersScreen from '@/app/(app)/manage/purchasing/orders/index';
import PayableScreen from '@/app/(app)/manage/purchasing/payables/[id]';
import PurchaseReturnScreen from '@/app/(app)/manage/purchasing/returns/[id]';
import NewReturnScreen from '@/app/(app)/manage/purchasing/returns/new';
import NewPaymentScreen from '@/app/(app)/manage/purchasing/supplier-payments/new';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { money } from '@/ui/format';
import { applySupplierAdvance } from './payables';
import { createSupplierPayment, editSupplierPayment } from './payments';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('owner');
});

const open = appOf(
  {
    'manage/purchasing/orders/index': OrdersScreen,
    'manage/purchasing/orders/[id]/index': PurchaseOrderScreen,
    'manage/purchasing/orders/[id]/pay': PayOrderScreen,
    'manage/purchasing/orders/[id]/receive': ReceiveScreen,
    'manage/purchasing/payables/[id]': PayableScreen,
    'manage/purchasing/returns/index': () => null,
    'manage/purchasing/returns/[id]': PurchaseReturnScreen,
    'manage/purchasing/returns/new': NewReturnScreen,
    'manage/purchasing/supplier-payments/index': () => null,
    'manage/purchasing/supplier-payments/new': NewPaymentScreen,
  },
  '/manage/purchasing/',
);
const orderOf = (fits: (order: Company['tables']['x'][number]) => boolean) => company.tables.purchaseOrders.find(fits)!;

test('an order is paid once though the answer is lost and its fate is unknown for a while', async () => {
  const debts = company.tables.payables;
  const order = orderOf((one) => debts.some((debt) => debt.ref_id === one.id && Number(debt.paid_amount) === 0));
  const debt = debts.find((one) => one.ref_id === order.id)!;
  open(`orders/${order.id}/pay`);
  await press(/^Kassa və ya hesab seçin/);
  await press(/^Əsas bank hesabı/);
  await type('Məbləğ', '10');
  company.faults.next({ kind: 'dead', match: `POST /purchase-orders/${order.id}/pay` });
  await press(/: 10,00 ₼ ödə$/);
  await screen.findByText('Yadda saxlanmadı');
  losesAnswer(company, `/purchase-orders/${order.id}/pay`, `GET /purchase-orders/${order.id}/landed`);
  await press(/: 10,00 ₼ ödə$/);
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  jest.setSystemTime(Date.now() + 5000);
  await press(/: 10,00 ₼ ödə$/);
  await waitFor(() => expect(screen.queryByText(/: 10,00 ₼ ödə$/)).toBeNull());
  expect(debt.paid_amount).toBe('10.00');
});

test('another amount after a lost answer is paid beside the first, and what is owed by then shows before', async () => {
  const debts = company.tables.payables;
  const order = orderOf((one) => debts.some((debt) => debt.ref_id === one.id && Number(debt.paid_amount) === 0));
  const debt = debts.find((one) => one.ref_id === order.id)!;
  open(`orders/${order.id}/pay`);
  await press(/^Kassa və ya hesab seçin/);
  await press(/^Əsas bank hesabı/);
  await type('Məbləğ', '10');
  losesAnswer(company, `/purchase-orders/${order.id}/pay`, `GET /purchase-orders/${order.id}/landed`);
  await press(/: 10,00 ₼ ödə$/);
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await type('Məbləğ', '20');
  await press(/: 20,00 ₼ ödə$/);
  await screen.findByText(/^Əvvəl göndərdiyiniz yazılıb: .*10,00/);
  await screen.findAllByText(new RegExp(money(Number(debt.amount) - 10)));
  await press(/: 20,00 ₼ ödə$/);
  await waitFor(() => expect(debt.paid_amount).toBe('30.00'));
});

test.each([
  ['an answer is lost', false],
  ['the network stays away for a while after a lost answer', true],
])('two lines of an order go back in the same quantity, each once, though %s', async (_, isAway) => {
  const { purchaseReturns } = company.tables;
  const order = orderOf((one) => one.status === 'received' && one.doc_no && one.lines.length > 1 && !one.settled)!;
  const before = purchaseReturns.length;
  for (const line of order.lines) {
    company.books.stock.move({ product_id: line.product_id, location_id: order.location_id, delta: 9, reason: 'x' });
  }
  open(`returns/new?po_no=${order.doc_no}`);
  const names = order.lines.slice(0, 2).map((line: { product_name: string }) => line.product_name);
  for (const name of names) {
    const fields = await screen.findAllByLabelText(name);
    await act(async () => void fireEvent.changeText(fields[fields.length - 1], '2'));
  }
  if (isAway) {
    losesAnswer(company, '/purchase-returns', 'GET /purchase-returns');
    await press(/^2 mövqeni qaytar/);
    await screen.findByText(/Cavab gəlmədi/);
    company.faults.clear();
  } else company.faults.next({ kind: 'drop', match: 'POST /purchase-returns' });
  await press(/^2 mövqeni qaytar/);
  await waitFor(() => expect(screen.queryByText(/mövqeni qaytar/)).toBeNull());
  const made = purchaseReturns.slice(0, purchaseReturns.length - before);
  expect(made.map((one) => `${one.product_name} ${one.status}`).sort()).toEqual(
    names.map((name: string) => `${name} confirmed`).sort(),
  );
});

test('who gives goods back learns of the draft that a refusal has left', async () => {
  const order = orderOf((one) => one.status === 'received' && one.doc_no && one.lines.length > 1);
  const [{ product_id, product_name }] = order.lines;
  company.books.stock.move({ product_id, location_id: order.location_id, delta: 9, reason: 'x' });
  open(`returns/new?po_no=${order.doc_no}`);
  await type(product_name, '2');
  company.faults.next({ kind: 'status', status: 409, match: 'POST /purchase-returns/' });
  await press(/^1 mövqeni qaytar/);
  await screen.findByText(/qaralama qalıb: \S+$/);
});

test('what the order shows as paid after a lost answer does not stop the next payment', async () => {
  const debts = company.tables.payables;
  const order = orderOf((one) => debts.some((debt) => debt.ref_id === one.id && Number(debt.paid_amount) === 0));
  const debt = debts.find((one) => one.ref_id === order.id)!;
  const pay = async (amount: string) => {
    open(`orders/${order.id}/pay`);
    await press(/^Kassa və ya hesab seçin/);
    await press(/^Əsas bank hesabı/);
    await type('Məbləğ', amount);
    await press(new RegExp(`: ${amount},00 ₼ ödə$`));
  };
  losesAnswer(company, `/purchase-orders/${order.id}/pay`, `GET /purchase-orders/${order.id}/landed`);
  await pay('10');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  screen.unmount();
  open(`orders/${order.id}`);
  await screen.findAllByText(order.supplier_name);
  screen.unmount();
  await pay('20');
  await waitFor(() => expect(debt.paid_amount).toBe('30.00'));
});

test("a colleague's transfer for a debt is not taken for one's own payment in cash", async () => {
  const { payables } = company.tables;
  const debt = payables.find((one) => !one.cancelled && !one.held && Number(one.amount) - Number(one.paid_amount) > 9)!;
  const body = { payable_id: debt.id as string, supplier_id: debt.supplier_id, is_advance: false, doc_date: day() };
  colleagueBooks(company, { method: 'transfer', account: 'transfer' });
  const sent = createSupplierPayment({ ...body, amount: 5, method: 'cash', account: 'cash', note: null });
  await told('Bu sizinkidir?');
  pressAlert('Xeyr');
  await expect(sent).rejects.toThrow();
});

test('an advance is put on a debt also when a colleague has paid as much of it meanwhile', async () => {
  const { payables, supplierPayments } = company.tables;
  const debtOf = (supplier: string) =>
    payables.find(
      (one) => one.supplier_id === supplier && !one.held && Number(one.amount) - Number(one.paid_amount) > 9,
    );
  const advance = supplierPayments.find((one) => Number(one.available_balance) > 5 && debtOf(one.supplier_id))!;
  const debt = debtOf(advance.supplier_id)!;
  const before = Number(advance.available_balance);
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method !== 'POST') return fetch(request);
    company.fetch = fetch;
    debt.paid_amount = String(Number(debt.paid_amount) + 5);
    throw new Error('no answer');
  };
  await expect(applySupplierAdvance(advance.id, debt.id, 5)).rejects.toThrow();
  await applySupplierAdvance(advance.id, debt.id, 5);
  expect(Number(advance.available_balance)).toBe(before - 5);
});

test("a colleague's correction of a payment is not taken for one's own", async () => {
  const paid = company.tables.supplierPayments.find((one) => one.status !== 'cancelled' && Number(one.amount) > 50)!;
  const body = { reason: 'Səhv', cash_location_id: null, reference: null, note: null, doc_date: null };
  company.faults.next({ kind: 'drop', match: `POST /supplier-payments/${paid.id}/edit` });
  await editSupplierPayment(paid.id, { ...body, amount: '40.00' });
  await expect(editSupplierPayment(paid.id, { ...body, amount: '30.00' })).rejects.toThrow(/artıq ləğv/);
});

test('goods go back once though nobody knows for a while whether their return is confirmed', async () => {
  const order = orderOf((one) => one.status === 'received' && one.doc_no && one.lines.length > 1);
  const { product_id, product_name, id } = order.lines[0];
  company.books.stock.move({ product_id, location_id: order.location_id, delta: 9, reason: 'x' });
  open(`returns/new?po_no=${order.doc_no}`);
  const giveBack = async () => {
    const fields = await screen.findAllByLabelText(product_name);
    await act(async () => void fireEvent.changeText(fields[fields.length - 1], '2'));
    await press(/^1 mövqeni qaytar/);
  };
  losesAnswer(company, '/confirm', 'GET /purchase-returns/', 'POST /purchase-returns/');
  await giveBack();
  await screen.findByText(/Cavab gəlmədi/);
  company.faults.clear();
  await giveBack();
  await waitFor(() => expect(screen.queryByText(/mövqeni qaytar/)).toBeNull());
  const made = company.tables.purchaseReturns.filter((one) => one.po_line_id === id);
  expect(made.map((one) => one.status)).toEqual(['confirmed']);
});

test('a refund is booked once, however often it is pressed while nobody knows whether it is', async () => {
  const refunded = company.tables.purchaseReturns.find((one) => Number(one.credit_outstanding) > 1)!;
  const rest = Number(refunded.credit_outstanding);
  open(`returns/${refunded.id}`);
  await type('Məbləğ', '1');
  losesAnswer(company, '/refund', 'GET /purchase-returns', 'POST /purchase-returns');
  for (const _ of [1, 2]) {
    phone.alerts = [];
    await press('Pulun qaytarıldığını yaz');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^Cavab gəlmədi/));
    await waitFor(() => expect(screen.getByRole('button', { name: 'Pulun qaytarıldığını yaz' })).toBeEnabled());
  }
  company.faults.clear();
  await press('Pulun qaytarıldığını yaz');
  await screen.findAllByText(money(rest - 1));
  expect(Number(refunded.credit_outstanding)).toBeCloseTo(rest - 1);
});

test('a typed refund stays as it is when a colleague has booked another one', async () => {
  const refunded = company.tables.purchaseReturns.find((one) => Number(one.credit_outstanding) > 1)!;
  const rest = Number(refunded.credit_outstanding);
  open(`returns/${refunded.id}`);
  await type('Məbləğ', '0.5');
  refunded.credit_outstanding = String(rest - 0.2);
  await press('Pulun qaytarıldığını yaz');
  await screen.findAllByText(money(rest - 0.2));
  expect(screen.getByLabelText('Məbləğ').props.value).toBe('0.5');
});

test('a typed part of an advance stays as it is, and no other advance takes the place of one that is used up', async () => {
  const { payables, supplierPayments } = company.tables;
  const left = (debt: (typeof payables)[number]) => Number(debt.amount) - Number(debt.paid_amount);
  const given = supplierPayments.find((one) => Number(one.available_balance) > 5)!;
  const debt = payables.find((one) => one.supplier_id === given.supplier_id && !one.held && left(one) > 9)!;
  supplierPayments.push({ ...given, id: uuid('another advance') });
  open(`payables/${debt.id}`);
  await type('Məbləğ', '2');
  debt.paid_amount = String(Number(debt.paid_amount) + 1);
  given.available_balance = '0.00';
  await press('Avansdan ödə');
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^Bu arada dəyişib/));
  expect(screen.getByLabelText('Məbləğ').props.value).toBe('2');
  expect(screen.getByRole('button', { name: 'Avansdan ödə' })).toBeDisabled();
});

test.each([
  ['made', ['/purchase-returns', 'GET /purchase-returns'], ['3 confirmed', '2 cancelled']],
  [
    'confirmed',
    ['/confirm', 'GET /purchase-returns/', 'POST /purchase-returns/', 'dead'],
    ['3 confirmed', '2 cancelled'],
  ],
  [
    'confirmed, which it is,',
    ['/confirm', 'GET /purchase-returns/', 'POST /purchase-returns/', 'drop'],
    ['2 confirmed'],
  ],
] as const)(
  'a quantity that is corrected while nobody knows whether the return is %s leaves no draft',
  async (_, lost, left) => {
    const order = orderOf((one) => one.status === 'received' && one.doc_no && one.lines.length > 1);
    const { product_id, product_name, id } = order.lines[0];
    company.books.stock.move({ product_id, location_id: order.location_id, delta: 9, reason: 'x' });
    open(`returns/new?po_no=${order.doc_no}`);
    await type(product_name, '2');
    const [path, look, match, kind] = lost;
    losesAnswer(company, path, look, match, kind);
    await press(/^1 mövqeni qaytar/);
    await screen.findByText(/Cavab gəlmədi/);
    company.faults.clear();
    await waitFor(() => expect(screen.getAllByLabelText(product_name).at(-1)?.props.value).toBe('2'));
    await type(product_name, '3');
    await press(/^1 mövqeni qaytar/);
    await waitFor(() => expect(screen.queryByText(/mövqeni qaytar/)).toBeNull());
    const made = company.tables.purchaseReturns.filter((one) => one.po_line_id === id);
    expect(made.map((one) => `${Number(one.qty)} ${one.status}`)).toEqual(left);
  },
);

test('a note that is corrected while nobody knows whether the goods went back is on their return', async () => {
  const order = orderOf((one) => one.status === 'received' && one.doc_no && one.lines.length > 1);
  const { product_id, product_name, id } = order.lines[0];
  company.books.stock.move({ product_id, location_id: order.location_id, delta: 9, reason: 'x' });
  open(`returns/new?po_no=${order.doc_no}`);
  await type(product_name, '2');
  losesAnswer(company, '/confirm', 'GET /purchase-returns/', 'POST /purchase-returns/', 'dead');
  await press(/^1 mövqeni qaytar/);
  await screen.findByText(/Cavab gəlmədi/);
  company.faults.clear();
  await type('Qeyd', 'Cırıq');
  await press(/^1 mövqeni qaytar/);
  await waitFor(() => expect(screen.queryByText(/mövqeni qaytar/)).toBeNull());
  const made = company.tables.purchaseReturns.filter((one) => one.po_line_id === id);
  expect(made.map((one) => [one.status, one.note])).toEqual([
    ['confirmed', 'Cırıq'],
    ['cancelled', null],
  ]);
});

test('who asks for an advance after all learns that the goods went back for money', async () => {
  const order = orderOf((one) => one.status === 'received' && one.doc_no && one.lines.length > 1);
  for (const debt of company.tables.payables) if (debt.ref_id === order.id) debt.paid_amount = debt.amount;
  const { product_id, product_name, id } = order.lines[0];
  company.books.stock.move({ product_id, location_id: order.location_id, delta: 9, reason: 'x' });
  open(`returns/new?po_no=${order.doc_no}`);
  await type(product_name, '2');
  await act(async () => void fireEvent(screen.getByLabelText('Ödənilmiş malı qaytarıram'), 'valueChange', true));
  await press('Pul qaytarılır');
  losesAnswer(company, '/confirm', 'GET /purchase-returns/', 'POST /purchase-returns/');
  await press(/^1 mövqeni qaytar/);
  await screen.findByText(/Cavab gəlmədi/);
  company.faults.clear();
  await press('Avans kimi');
  await press(/^1 mövqeni qaytar/);
  await screen.findByText(/yazılıb: 2 ədəd qaytarılıb · Pul qaytarılır$/);
  const made = company.tables.purchaseReturns.filter((one) => one.po_line_id === id);
  expect(made.map((one) => [one.status, one.refunded_amount])).toEqual([['confirmed', made[0].return_value]]);
});

test('the due date that a colleague has set shows before it is overwritten', async () => {
  const debt = company.tables.payables.find(({ status }) => status === 'open')!;
  open(`payables/${debt.id}`);
  await type('Ödəniş tarixi', '05.02.2027');
  debt.due_date = '2027-03-06';
  await press('Yadda saxla');
  await screen.findByDisplayValue('06.03.2027');
  await press('Mənim yazdığımı göstər');
  expect(screen.getByDisplayValue('05.02.2027')).toBeTruthy();
  await press('Yadda saxla');
  await waitFor(() => expect(debt.due_date).toBe('2027-02-05'));
});

test('an order beyond the first hundred is found by its number', async () => {
  const { purchaseOrders } = company.tables;
  const oldest = purchaseOrders.at(-1)!;
  const more = Array.from({ length: 250 }, (_, i) => ({ ...oldest, id: `more ${i}`, doc_no: `ÇOX-${i}` }));
  purchaseOrders.splice(1, 0, ...more);
  open('orders');
  await screen.findByText('ÇOX-0');
  await act(async () => void fireEvent.changeText(screen.getByPlaceholderText('Axtar'), oldest.doc_no));
  await screen.findByText(oldest.doc_no);
});

test('once a colleague has paid the chosen debt, no other one takes its place', async () => {
  const { payables } = company.tables;
  const left = (debt: (typeof payables)[number]) => Number(debt.amount) - Number(debt.paid_amount);
  const owed = payables.filter((one) => !one.cancelled && !one.held && left(one) > 5);
  const [chosen, other, ...rest] = owed.filter((one) => one.supplier_id === owed[0].supplier_id);
  for (const one of rest) one.cancelled = true;
  open(`supplier-payments/new?supplier_id=${chosen.supplier_id}&payable=${chosen.id}`);
  await type('Məbləğ', '3');
  chosen.paid_amount = chosen.amount;
  const before = other.paid_amount;
  await press('3,00 ₼ ödə');
  await screen.findByText(/^Bu arada dəyişib/);
  await screen.findByText('Borcu seçin');
  await press('3,00 ₼ ödə'); // off
  expect(other.paid_amount).toBe(before);
});

test('who turns from a debt to an advance after a lost answer learns first that the debt is paid', async () => {
  const { payables, supplierPayments } = company.tables;
  const owed = payables.find((one) => !one.cancelled && !one.held && Number(one.amount) - Number(one.paid_amount) > 9)!;
  const [paid, count] = [Number(owed.paid_amount), supplierPayments.length];
  open(`supplier-payments/new?supplier_id=${owed.supplier_id}&payable=${owed.id}`);
  await type('Məbləğ', '7');
  losesAnswer(company, '/supplier-payments', `GET /payables/${owed.id}`);
  await press('7,00 ₼ ödə');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await press('Avans');
  await press('7,00 ₼ ödə');
  await screen.findByText(/^Əvvəl göndərdiyiniz yazılıb: .*7,00/);
  expect([Number(owed.paid_amount), supplierPayments.length]).toEqual([paid + 7, count + 1]);
});

test('what a colleague has received meanwhile leaves the form when its costs are asked for again', async () => {
  const order = orderOf((one) => one.status === 'confirmed' && one.kind !== 'service' && one.lines.length > 1)!;
  const [line, next] = order.lines;
  open(`orders/${order.id}/receive`);
  await screen.findByText('Malların dəyəri');
  Object.assign(line, { received_qty: line.qty, remaining_qty: '0.000' });
  await type(`${next.product_name}: İndi gələn`, '1');
  await press('Yenidən cəhd et');
  await waitFor(() => expect(screen.queryByText(line.product_name)).toBeNull());
  await screen.findByText('Malların dəyəri');
  expect(screen.getByLabelText(`${next.product_name}: İndi gələn`).props.value).toBe('1');
  expect(screen.getByRole('button', { name: 'Malı qəbul et' })).toBeEnabled();
});

test('how much has come stays as it was typed when the office saves the order anew', async () => {
  const order = orderOf((one) => one.status === 'confirmed' && one.lines.every((line: Row) => Number(line.qty) > 2));
  const field = `${order.lines[0].product_name}: İndi gələn`;
  open(`orders/${order.id}/receive`);
  await type(field, '2');
  await act(() => jest.advanceTimersByTimeAsync(600));
  await waitFor(() => expect(screen.getByRole('button', { name: 'Malı qəbul et' })).toBeEnabled());
  order.lines = order.lines.map((line: Row, i: number) => ({ ...line, id: uuid(`saved anew ${i}`) }));
  await press('Malı qəbul et');
  await screen.findByText(/^Bu arada dəyişib/);
  expect(screen.getByLabelText(field).props.value).toBe('2');
});

test('who corrects a cost after the answer to a receipt was lost learns that the goods and the first cost are in', async () => {
  const order = orderOf((one) => one.status === 'confirmed' && one.kind !== 'service')!;
  const cost = async (amount: string) => {
    await type('Məbləğ, ƏDV-siz', amount);
    await act(() => jest.advanceTimersByTimeAsync(1000));
  };
  open(`orders/${order.id}/receive`);
  await press('Xərc əlavə et');
  await cost('15');
  losesAnswer(company, `/purchase-orders/${order.id}/receive`, `GET /purchase-orders/${order.id}`);
  await press('Malı qəbul et');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await cost('20');
  await press('Yenidən cəhd et');
  await told('Artıq yazılıb');
  expect(phone.alerts.at(-1)?.message).toMatch(/: 15,00 ₼$/);
  await waitFor(() => expect(screen.queryByText('Malı qəbul et')).toBeNull());
});

test('an order that was confirmed in a dead spot is not told to have been changed by somebody', async () => {
  phone.alerts = [];
  const order = orderOf((one) => one.status === 'draft');
  const confirm = async () => {
    await press('Təsdiqlə');
    await act(async () => pressAlert('Təsdiqlə'));
  };
  open(`orders/${order.id}`);
  await screen.findByText('Təsdiqlə');
  losesAnswer(company, `/purchase-orders/${order.id}/confirm`, `GET /purchase-orders/${order.id}`);
  await confirm();
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^Cavab gəlmədi/));
  company.faults.clear();
  await confirm();
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('İlk dəfə göndərdiyiniz kimi yazılıb.'));
  await screen.findByText('Malı qəbul et');
});

test('an order is not confirmed for another vendor than the one that shows', async () => {
  phone.alerts = [];
  const order = orderOf((one) => one.status === 'draft');
  open(`orders/${order.id}`);
  await press('Təsdiqlə');
  order.supplier_id = company.tables.suppliers.find((one) => one.id !== order.supplier_id)!.id;
  await act(async () => pressAlert('Təsdiqlə'));
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^Bu arada dəyişib/));
  expect(order.status).toBe('draft');
});

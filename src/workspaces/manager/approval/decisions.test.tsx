import { act, fireEvent, screen } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { losesAnswer } from 'demo/testing';
import { appOf, press, startAs, told, type } from 'demo/user';
import ApprovalDecision from '@/app/(app)/manager/approval/[type]/[id]';
import Approvals from '@/app/(app)/manager/approvals';
import { ApiError, NoAnswerError, post } from '@/core/api';
import { initI18n, setLanguage } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { approveSettlement } from '@/workspaces/distribution/approvals';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('owner');
});

const open = appOf({ 'manager/approvals': Approvals, 'manager/approval/[type]/[id]': ApprovalDecision }, '/manager/');
const REASON = 'Ekspeditor səbəbi görəcək';
const waiting = (table: string, status = 'pending') => company.tables[table].find((row) => row.status === status)!;

describe('an order', () => {
  const stocked = (short = 0) => {
    const order = company.tables.salesOrders.find((one) => one.status === 'submitted' && one.lines.length > 2)!;
    for (const [i, { product_id, qty }] of order.lines.entries()) {
      const delta = Number(qty) - company.books.stock.qty(product_id, order.location_id) - (i === 0 ? short : 0);
      company.books.stock.move({ product_id, location_id: order.location_id, delta, reason: 'count' });
    }
    return order;
  };

  test('is approved with what the manager has left of it, once, though the answer is lost', async () => {
    const order = stocked();
    const [first, second, ...others] = order.lines.map((line: { product_name: string; qty: string }) => ({ ...line }));
    open(`approval/portal_order/${order.id}`);
    await type(first.product_name, '1,5,2x');
    expect((await screen.findByLabelText(first.product_name)).props.value).toBe('1,52');
    await type(first.product_name, '1,5');
    await type(second.product_name, '');
    company.faults.next({ kind: 'drop', match: `POST /sales-orders/${order.id}/approve` });
    await press(/^Təsdiqlə · /);
    await told('Təsdiqləndi');
    await screen.findByText('Hamısı · 20'); // the inbox, without it
    expect(order.status).toBe('confirmed');
    const left = [{ ...first, qty: '1.5' }, ...others].map(({ product_name, qty }) => [product_name, qty]);
    expect(order.lines.map((line: typeof first) => [line.product_name, line.qty])).toEqual(left);
  });

  test('lowered to an English 1,000 is not approved with a single piece', async () => {
    await setLanguage('en');
    const order = stocked();
    open(`approval/portal_order/${order.id}`);
    await type(order.lines[0].product_name, '1,000');
    await press(/^Approve · /);
    await screen.findByText('Enter a valid number');
    expect(order.status).toBe('submitted');
    await setLanguage('az');
  });

  test('can only be lowered, and the lines that lack stock are named', async () => {
    const order = stocked(1);
    const [{ product_name: name, qty }] = order.lines;
    open(`approval/portal_order/${order.id}`);
    await type(name, `${Number(qty) + 1}`);
    await press(/^Təsdiqlə · /);
    await screen.findByText('Miqdarı yalnız azaltmaq olar.');
    company.books.stock.move({ ...order.lines[0], location_id: order.location_id, delta: -1, reason: 'count' });
    await type(name, qty);
    await press(/^Təsdiqlə · /);
    await screen.findByText(/^Anbarda mal çatmır/);
    await screen.findByText(`Anbarda ${Number(qty) - 2} · çatmır 2`);
    expect(order.status).toBe('submitted');
  });

  test('stays as it was first approved, though no answer came and something else is sent now', async () => {
    const order = stocked();
    const [{ product_name: name }] = order.lines;
    open(`approval/portal_order/${order.id}`);
    await type(name, '1,5');
    const send = globalThis.fetch;
    globalThis.fetch = (input, init) => {
      if (init?.method === 'POST') company.faults.next({ kind: 'dead', match: 'GET', times: 2 });
      return send(input, init);
    };
    company.faults.next({ kind: 'drop', match: `POST /sales-orders/${order.id}/approve` });
    await press(/^Təsdiqlə · /);
    await screen.findByText(/^Cavab gəlmədi/);
    await type(name, '1');
    await press(/^Təsdiqlə · /);
    await screen.findByText('İlk dəfə göndərdiyiniz kimi yazılıb.');
    expect(order.lines[0].qty).toBe('1.5');
  });

  test('that a colleague has decided meanwhile is not told to be approved as it stands here', async () => {
    const order = stocked();
    open(`approval/portal_order/${order.id}`);
    await screen.findByText(/^Təsdiqlə · /);
    order.status = 'preparing';
    await press(/^Təsdiqlə · /);
    await screen.findByText('Buna artıq qərar verilib.');
  });
});

test('a new customer gets what the office has corrected, and a known phone is refused', async () => {
  const request = waiting('customerRequests');
  const { phone: number, name } = request;
  open(`approval/customer_request/${request.id}`);
  await type('Telefon', company.tables.customers[3].phone);
  await press('Müştərini təsdiqlə');
  await screen.findByText(/^Bu telefonla müştəri artıq var/);
  await type('Telefon', number);
  await type('Biznesin adı', ` ${name} 2 `);
  await press('7 gün');
  await press('Müştərini təsdiqlə');
  await told('Təsdiqləndi');
  const made = company.tables.customers.find((one) => one.id === request.customer_id);
  expect(made).toMatchObject({ name: `${name} 2`, phone: number, payment_terms: '7_days' });
});

test('what an agent has corrected in his request shows before it is overwritten', async () => {
  const request = waiting('customerRequests');
  open(`approval/customer_request/${request.id}`);
  await type('Biznesin adı', 'Mənim');
  request.name = 'Onun';
  await press('Müştərini təsdiqlə');
  await screen.findByDisplayValue('Onun');
  expect(request.status).toBe('pending');
  await press('Mənim yazdığımı göstər');
  await press('Müştərini təsdiqlə');
  await told('Təsdiqləndi');
  expect(company.tables.customers.find(({ id }) => id === request.customer_id)?.name).toBe('Mənim');
});

test('a rejection needs its reason', async () => {
  const request = waiting('depositReturns');
  open(`approval/deposit_return/${request.id}`);
  await press('Rədd et');
  const reason = await screen.findByPlaceholderText(REASON);
  await act(async () => void fireEvent.changeText(reason, '  '));
  await act(async () => void fireEvent.press(screen.getAllByText('Rədd et').at(-1)!));
  expect(request.status).toBe('pending');
  await act(async () => void fireEvent.changeText(reason, ' Satılacaq '));
  await act(async () => void fireEvent.press(screen.getAllByText('Rədd et').at(-1)!));
  await told('Rədd edildi');
  expect(request).toMatchObject({ status: 'rejected', reject_reason: 'Satılacaq' });
});

test('a rejection whose answer was lost keeps its reason, and pressed again it is told and left', async () => {
  const request = waiting('depositReturns');
  open(`approval/deposit_return/${request.id}`);
  await press('Rədd et');
  await act(async () => void fireEvent.changeText(screen.getByPlaceholderText(REASON), 'Satılacaq'));
  losesAnswer(company, '/reject', 'GET /consignment', 'POST /consignment');
  await press('Rədd et');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  phone.alerts = [];
  await press('Rədd et');
  expect(screen.getByPlaceholderText(REASON).props.value).toBe('Satılacaq');
  await press('Rədd et');
  await told('Rədd edildi');
  await screen.findByText(/^Hamısı · /);
});

describe('a settlement', () => {
  test('is approved as decided, printed after a lost answer, and cancelled', async () => {
    const settlement = waiting('settlements', 'pending_approval');
    const harmed = settlement.lines.find((line: { damaged_qty: string }) => Number(line.damaged_qty) > 0);
    open(`approval/settlement/${settlement.id}`);
    const before = (await screen.findByText(/^Təsdiqlə · /)).props.children;
    await act(async () => void fireEvent.press(screen.getAllByText('müştəriyə yazılır')[0]));
    expect(screen.getByText(/^Təsdiqlə · /).props.children).not.toBe(before);
    company.faults.next({ kind: 'drop', match: `POST /consignment/settlements/${settlement.id}/approve` });
    await press('Təsdiqlə və çap et');
    await screen.findByText('Çap et / Paylaş');
    expect(harmed.damaged_action).toBe('bill');
    const sold = company.tables.salesOrders.filter((one) => one.id === settlement.sales_order_id);
    expect(sold).toHaveLength(1);

    await act(async () => void fireEvent.press(screen.getAllByText('Hesablaşmanı ləğv et').at(-1)!));
    await act(async () => void fireEvent.press(screen.getAllByText('Hesablaşmanı ləğv et').at(-1)!));
    expect(settlement.status).toBe('posted');
    await type('Ləğvin səbəbini yazın', 'Səhv mağaza');
    await act(async () => void fireEvent.press(screen.getAllByText('Hesablaşmanı ləğv et').at(-1)!));
    await screen.findByText('Ləğv edilib: Səhv mağaza');
    expect(sold[0].status).toBe('cancelled');
  });

  test('whose damage a colleague writes off is not charged to the customer, though the first try got no answer', async () => {
    const { id, lines } = waiting('settlements', 'pending_approval');
    const charge = () => approveSettlement(id, [{ id: lines[0].id, damaged_action: 'bill' }]);
    company.faults.next({ kind: 'dead', match: `POST /consignment/settlements/${id}/approve` });
    await expect(charge()).rejects.toBeInstanceOf(NoAnswerError);
    await post(`/consignment/settlements/${id}/approve`, {
      lines: [{ id: lines[0].id, damaged_action: 'write_off' }],
    });
    await expect(charge()).rejects.toBeInstanceOf(ApiError);
  });

  test('tells what goes back to a customer who has paid for more than he is charged', async () => {
    const settlement = waiting('settlements', 'pending_approval');
    settlement.paid_now = '900.00';
    open(`approval/settlement/${settlement.id}`);
    await screen.findByText(/^900,00 ₼ alınıb/);
    await press('Təsdiqlə və çap et');
    await screen.findByText('Çap et / Paylaş');
    const back = (900 - Number(settlement.billed_total)).toFixed(2).replace('.', ',');
    screen.getByText(`900,00 ₼ alınıb, ${back} ₼ müştəriyə qaytarılır.`);
  });

  test('that a colleague has approved otherwise shows as he has', async () => {
    const settlement = waiting('settlements', 'pending_approval');
    open(`approval/settlement/${settlement.id}`);
    await screen.findByText(/^Təsdiqlə · /);
    await post(`/consignment/settlements/${settlement.id}/approve`, { lines: [] });
    await press(/^Təsdiqlə · /);
    await screen.findByText('Buna artıq qərar verilib.');
    await screen.findByText('Çap et / Paylaş');
    await expect(approveSettlement(settlement.id)).rejects.toBeInstanceOf(ApiError);
  });
});

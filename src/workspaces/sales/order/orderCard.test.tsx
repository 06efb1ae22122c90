import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { ordersOf } from 'demo/sales/orderBook';
import { colleagueBooks, losesAnswer } from 'demo/testing';
import { press, startAs } from 'demo/user';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import OfficeOrderDetail from '@/app/(app)/manage/sales/orders/[id]';
import { enqueueJob, markJobDone } from '@/core/outbox';
import { refreshSyncCounts } from '@/core/syncStore';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { money } from '@/ui/format';
import { canGoToCourier } from './courierCard';

beforeAll(() => initI18n());

test.each([
  ['ready', null, true],
  ['submitted', null, false],
  ['ready', { status: 'on_the_way' }, false],
  ['ready', { status: 'returned', restocked: false }, false],
  ['ready', { status: 'returned', restocked: true }, true],
  ['confirmed', { status: 'cancelled' }, true],
])('an order that is %s with a delivery %j goes to a courier: %s', (status, delivery, goes) => {
  expect(canGoToCourier(status, delivery)).toBe(goes);
});

describe('the card', () => {
  let company: Company;
  const open = async (fits: (order: Record<string, any>) => boolean) => {
    const order = company.tables.salesOrders.find(fits) as Record<string, any>;
    renderRouter({ 'manage/sales/orders/[id]': OfficeOrderDetail }, { initialUrl: `/manage/sales/orders/${order.id}` });
    await screen.findAllByText(order.customer_name);
    return order;
  };
  beforeEach(async () => {
    phone.alerts = [];
    company = await startAs('manager');
  });

  test('an old copy of the order never comes back over what has been done', async () => {
    await open((one) => one.gift_approval === 'pending');
    const send = globalThis.fetch;
    globalThis.fetch = (input, init) => {
      if (init?.method === 'POST') company.faults.next({ kind: 'dead', match: 'GET /sales-orders', times: 9 });
      return send(input, init);
    };
    await press('Hədiyyələri təsdiqlə');
    await screen.findByText(/^Hədiyyələri təsdiqləyib/);
    await act(() => jest.advanceTimersByTimeAsync(500));
    screen.getByText(/^Hədiyyələri təsdiqləyib/);
  });

  test('a change that still waits on the phone shows until it is sent', async () => {
    const { id } = company.tables.salesOrders.find((one) => one.status === 'submitted') as Row;
    await enqueueJob('change', 'order_edit', { order_id: id });
    await open((order) => order.id === id);
    await screen.findByText(/^Dəyişiklik telefonda/);
    await act(async () => {
      await markJobDone('change');
      await refreshSyncCounts();
    });
    await waitFor(() => expect(screen.queryByText(/^Dəyişiklik telefonda/)).toBeNull());
  });

  test('nothing is done with an order whose change still waits on the phone', async () => {
    const order = company.tables.salesOrders.find(
      (one) => one.status === 'submitted' && one.source !== 'portal',
    ) as Row;
    await enqueueJob('edit', 'order_edit', { order_id: order.id });
    company.faults.next({ kind: 'dead', match: 'PUT /sales-orders', times: 9 });
    await open(({ id }) => id === order.id);
    await press(/✓ Təsdiqlə/);
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^Dəyişiklik telefonda/));
    expect(order.status).toBe('submitted');
    await markJobDone('edit');
  });

  const awaitsOffice = (one: Record<string, any>) => one.status === 'submitted' && one.source !== 'portal';
  /** Runs when the card sends the next write, before the server has it. */
  const atNextWrite = (work: () => unknown) => {
    const send = globalThis.fetch;
    globalThis.fetch = async (input, init) => {
      if (init?.method !== 'POST') return send(input, init);
      globalThis.fetch = send;
      await work();
      return send(input, init);
    };
  };

  test('an order that a colleague has doubled is not approved before its new sum has shown', async () => {
    const order = await open(awaitsOffice);
    const total = (Number(order.total) * 2).toFixed(2);
    for (const line of order.lines) line.qty = String(Number(line.qty) * 2);
    order.total = total;
    await press(/✓ Təsdiqlə/);
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe(i18n.t('mobile.common.changed')));
    await screen.findAllByText(money(total));
    expect(order.status).toBe('submitted');
    await press(/✓ Təsdiqlə/);
    await waitFor(() => expect(order.status).toBe('confirmed'));
  });

  test('of two who approve an order in the same second, the slower one is told', async () => {
    const order = await open(awaitsOffice);
    atNextWrite(() => {
      order.status = 'confirmed';
    });
    await press(/✓ Təsdiqlə/);
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe('Bu sifariş artıq təsdiqlənib.'));
    await waitFor(() => expect(screen.queryByText(/✓ Təsdiqlə/)).toBeNull());
  });

  test('"back" waits for the answer to a write, and for nothing else', async () => {
    const order = company.tables.salesOrders.find(awaitsOffice) as Row;
    const app = renderRouter(
      { _layout: () => <Stack />, index: () => null, 'manage/sales/orders/[id]': OfficeOrderDetail },
      { initialUrl: '/' },
    );
    await act(async () => router.push(`/manage/sales/orders/${order.id}` as never));
    await screen.findByText(/✓ Təsdiqlə/);
    const back = async () => {
      await act(async () => router.back());
      return app.getPathname();
    };
    let answer: (() => void) | undefined;
    atNextWrite(
      () =>
        new Promise<void>((resolve) => {
          answer = resolve;
        }),
    );
    await press(/✓ Təsdiqlə/);
    await waitFor(() => expect(answer).toBeDefined());
    expect(await back()).toBe(`/manage/sales/orders/${order.id}`);
    company.faults.next({ kind: 'hang', match: 'GET /sales-orders', times: 9 });
    await act(async () => answer?.());
    await waitFor(() => expect(order.status).toBe('confirmed'));
    await act(async () => {});
    expect(await back()).toBe('/');
  });

  test('an order of the portal counts as seen once it is opened', async () => {
    const order = await open((one) => one.source === 'portal' && one.status === 'submitted' && !one.seen_at);
    screen.getByText('Yeni, baxılmayıb');
    await waitFor(() => expect(order.seen_at).toBeTruthy());
  });

  test('the form of a change closes once the customer has it, though no answer came', async () => {
    const order = await open((one) => one.source === 'portal' && one.status === 'submitted');
    screen.getByText('✓ Qəbul et');
    await press('Müştəriyə dəyişiklik təklif et');
    expect(screen.queryByText('✓ Qəbul et')).toBeNull(); // as it was ordered, that is
    fireEvent.changeText(screen.getAllByLabelText(/Yeni miqdar/)[0], '0');
    losesAnswer(company, '/propose-change', 'GET /sales-orders', 'POST /sales-orders');
    await press('Müştəriyə göndər');
    await waitFor(() => expect(phone.alerts).toHaveLength(1));
    expect(order.status).toBe('awaiting_customer');
    company.faults.clear();
    await press('Müştəriyə göndər');
    await waitFor(() => expect(screen.queryByText('Müştəriyə göndər')).toBeNull());
  });

  test('a returned delivery is sent again, to another address', async () => {
    const order = await open((one) => {
      const delivery = company.tables.deliveries.find((row) => row.id === one.delivery_id);
      return delivery?.status === 'returned' && Boolean(delivery.restocked_at);
    });
    const first = order.delivery_id;
    const customer = company.tables.customers.find(({ id }) => id === order.customer_id) as Record<string, any>;
    const { phone: number } = customer;
    customer.phone = null;
    const address = await screen.findByLabelText('Çatdırılma ünvanı');
    fireEvent.changeText(address, '  ');
    await press('Yenidən çatdırılmaya göndər');
    expect(phone.alerts).toEqual([]);
    fireEvent.changeText(address, ' Nizami 5 ');
    await press('Yenidən çatdırılmaya göndər');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe('Müştərinin telefonu lazımdır.'));
    customer.phone = number;
    await press('Yenidən çatdırılmaya göndər');
    await waitFor(() => expect(order.delivery_id).not.toBe(first));
    expect(company.tables.deliveries[0]).toMatchObject({ address: 'Nizami 5', courier_id: null, time_window: null });
    await waitFor(() => expect(screen.queryByLabelText('Çatdırılma ünvanı')).toBeNull());
  });

  test('no courier is sent to an address that a colleague has corrected meanwhile', async () => {
    const order = company.tables.salesOrders.find((one) => one.status === 'ready' && one.source === 'office') as Row;
    Object.assign(order, { delivery_method: 'courier', delivery_address: 'Nizami 5' });
    await open(({ id }) => id === order.id);
    await screen.findByDisplayValue('Nizami 5');
    order.delivery_address = 'Neftçilər 100';
    await press('Çatdırılmaya göndər');
    await screen.findByDisplayValue('Neftçilər 100');
    expect(order.delivery_id).toBeFalsy();
    await press('Çatdırılmaya göndər');
    await waitFor(() => expect(company.tables.deliveries[0].address).toBe('Neftçilər 100'));
  });

  test('an order that a colleague has given to another courier is not told to be with the one chosen here', async () => {
    const [mine, other] = company.tables.couriers.filter(({ active }) => active);
    const order = company.tables.salesOrders.find((one) => one.status === 'ready' && one.source === 'office') as Row;
    order.delivery_method = 'courier';
    await open(({ id }) => id === order.id);
    await press('Dispetçer təyin etsin');
    await press(mine.name);
    colleagueBooks(company, { courier_id: other.id });
    await press('Çatdırılmaya göndər');
    await waitFor(() => expect(phone.alerts).toHaveLength(1));
    expect(company.tables.deliveries.find(({ id }) => id === order.delivery_id)?.courier_id).toBe(other.id);
    await screen.findByText(`Kuryer: ${other.name}`);
  });

  test('goods go to no agent who has left, and a reason that did not arrive is still there', async () => {
    const order = await open((one) => one.source === 'expeditor' && one.created_by_name === 'Tofiq Əhmədov');
    await press('Malı ekspeditora ver');
    expect(order.status).toBe('confirmed');
    await press('Ekspeditoru seçin');
    await press(/^Rəşad Həsənov/);
    await press('Malı ekspeditora ver');
    await waitFor(() => expect(order.status).toBe('handed_to_expeditor'));

    await press('Ekspeditora verilməni ləğv et');
    fireEvent.changeText(await screen.findByPlaceholderText('Səbəb'), ' Maşın xarabdır ');
    company.faults.next({ kind: 'status', status: 503, match: 'POST /sales-orders', times: 1 });
    await press('Geri al');
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe('demo_fault'));
    expect(order.status).toBe('handed_to_expeditor');
    await press('Geri al');
    await waitFor(() => expect(order).toMatchObject({ status: 'confirmed', handover_reset_reason: 'Maşın xarabdır' }));
  });

  test('the cash desk of the warehouse takes the money unless another is chosen', async () => {
    const order = await open(
      (one) => one.status === 'ready' && one.payment_terms === 'cash' && one.source === 'office',
    );
    const { default_id } = ordersOf(company).payDesks(order as Row);
    await screen.findByText('Sifarişin anbarına bağlı kassa əvvəlcədən seçilir.');
    await press('Müştəriyə verilib, ödənişi al');
    await act(async () => pressAlert('Tamamla'));
    await waitFor(() => expect(order.status).toBe('completed'));
    expect(company.books.money.movesOf(String(default_id))[0]).toMatchObject({ to: default_id, amount: order.total });
  });

  test('who takes the money after goods were given on credit learns how they are booked', async () => {
    const order = await open(
      (one) => one.status === 'ready' && one.payment_terms === 'cash' && one.source === 'office',
    );
    losesAnswer(company, '/complete', 'GET /sales-orders', 'POST /sales-orders');
    await press('Nisyə ver');
    await act(async () => pressAlert('Tamamla'));
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^Cavab gəlmədi/), { timeout: 4000 });
    company.faults.clear();
    await press('Müştəriyə verilib, ödənişi al');
    await act(async () => pressAlert('Tamamla'));
    const booked = `İlk dəfə göndərdiyiniz kimi yazılıb: nisyə, ${money(order.total)}.`;
    await waitFor(() => expect(phone.alerts.at(-1)?.title).toContain(booked));
  });

  test('while the cash desks can’t be read, goods are given on credit at once and for money soon', async () => {
    const sold = (one: Record<string, any>) =>
      one.status === 'ready' && one.payment_terms === 'cash' && one.source === 'office';
    company.faults.next({
      kind: 'hang',
      match: `GET /sales-orders/${company.tables.salesOrders.find(sold)?.id}/pay-desks`,
    });
    const order = await open(sold);
    await press('Müştəriyə verilib, ödənişi al');
    expect(phone.alerts).toEqual([]);
    await press('Nisyə ver');
    await act(async () => pressAlert('Ləğv et'));
    phone.alerts = [];
    await act(() => jest.advanceTimersByTimeAsync(5_100));
    const pay = async () => {
      await press('Müştəriyə verilib, ödənişi al');
      await act(async () => pressAlert('Tamamla'));
    };
    await pay();
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/kassa/i));
    await screen.findByText('Sifarişin anbarına bağlı kassa əvvəlcədən seçilir.');
    await pay();
    await waitFor(() => expect(order.status).toBe('completed'));
  });
});

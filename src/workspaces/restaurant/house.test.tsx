import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { router } from 'expo-router';
import RestaurantLayout from '@/app/(app)/restaurant/_layout';
import DeliveryBoard from '@/app/(app)/restaurant/delivery';
import FloorScreen from '@/app/(app)/restaurant/floor/[id]';
import KitchenDisplay from '@/app/(app)/restaurant/kds';
import Reservations from '@/app/(app)/restaurant/reservations/index';
import NewReservation from '@/app/(app)/restaurant/reservations/new';
import RestaurantScreen from '@/app/(app)/restaurant/restaurants/[id]';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { today } from '@/ui/days';
import { byArea, changedSeats, newSeats } from './floor/rules';
import { NEW_RESTAURANT, restaurantBody, settingsFault, settingsOf, withMode } from './settings';
import type { DiningArea, RestaurantTable } from './tables';
import { useRestaurantStore } from './useRestaurant';

beforeAll(() => initI18n());
beforeEach(() => useRestaurantStore.setState({ list: null, failure: null, rid: null }));

const open = appOf(
  {
    'restaurant/_layout': RestaurantLayout,
    'restaurant/delivery': DeliveryBoard,
    'restaurant/floor/[id]': FloorScreen,
    'restaurant/kds': KitchenDisplay,
    'restaurant/reservations/index': Reservations,
    'restaurant/reservations/new': NewReservation,
    'restaurant/restaurants/[id]': RestaurantScreen,
  },
  '/restaurant',
);

test.each([
  ['0', 4, null],
  ['iki', 4, null],
  ['250', 100, null],
  ['-3', 1, null],
  ['4.6', 5, 5],
  ['100', 100, 100],
])('"%s" seats: a new table gets %d, an old one %s', (text, added, changed) =>
  expect([newSeats(text), changedSeats(text)]).toEqual([added, changed]),
);

test('a table whose area is gone is still listed', () => {
  const areas = [{ id: 'hall' }, { id: 'bar' }] as DiningArea[];
  const tables = [
    { code: 'T1', area_id: 'terrace' },
    { code: 'T2', area_id: 'hall' },
    { code: 'T3', area_id: null },
  ] as RestaurantTable[];
  const codes = byArea(areas, tables).map((group) => [group.area?.id, ...group.tables.map(({ code }) => code)]);
  expect(codes).toEqual([
    ['hall', 'T2'],
    [undefined, 'T1', 'T3'],
  ]);
});

describe('the settings of a restaurant', () => {
  const filled = { ...settingsOf(NEW_RESTAURANT), code: ' R1 ', name: 'Xəzər ' };

  test.each([
    [{}, null],
    [{ name: ' ' }, 'mobile.rest2.adm.err_code_name'],
    [{ cutoff: '24:00' }, 'mobile.rest2.adm.err_cutoff'],
    [{ service: '' }, null],
    [{ service: '100' }, null],
    [{ service: '100,01' }, 'mobile.rest2.adm.err_service'],
    [{ service: '-1' }, 'mobile.rest2.adm.err_service'],
    [{ service: '1,,5' }, 'mobile.rest2.adm.err_service'],
  ])('with %j: %s', (change, fault) => expect(settingsFault({ ...filled, ...change })).toBe(fault));

  test('are sent trimmed, with a point and a full time', () =>
    expect(restaurantBody(null, { ...filled, service: '12,5', cutoff: '5:30', currency_code: ' ' })).toEqual({
      ...NEW_RESTAURANT,
      ...{ code: 'R1', name: 'Xəzər', service_charge_pct: '12.5', business_day_cutoff: '05:30:00' },
    }));

  test('keep the order of the kinds of orders', () => {
    expect(withMode('dine_in, takeaway', 'delivery', true)).toBe('dine_in,takeaway,delivery');
    expect(withMode('dine_in', 'dine_in', false)).toBe('');
  });

  test('leave what a colleague has changed elsewhere meanwhile', async () => {
    const { tables } = await startAs('restaurant-manager');
    const [restaurant] = tables.restaurants;
    open(`/restaurants/${restaurant.id}`);
    await type('Ad', 'Xəzər 2');
    restaurant.active = false;
    await pressButton('Yadda saxla');
    await waitFor(() => expect(restaurant.name).toBe('Xəzər 2'));
    expect(restaurant).toMatchObject({ active: false, service_charge_pct: '10.00', code: 'KHAZAR' });
  });

  test('can only be read without the right to change them', async () => {
    const { tables } = await startAs('waiter');
    open(`/restaurants/${tables.restaurants[0].id}`);
    expect(await screen.findByLabelText('Ad')).toBeDisabled();
    expect(screen.queryByText('Yadda saxla')).toBeNull();
  });
});

describe('the kitchen display', () => {
  const kebab = '2 × Quzu tikə kabab';

  test('moves a dish on once, though the answer is lost', async () => {
    const { faults, tables } = await startAs('cook');
    const line = tables.restOrders[0].lines[0];
    open('/kds');
    await screen.findByText(kebab);
    await press('Manqal');
    await screen.findByText(kebab);
    expect(screen.queryByText(/Pizza/)).toBeNull();
    faults.next({ kind: 'drop', match: 'POST /restaurant/pos/lines' });
    await pressButton('Hazırdır');
    await pressButton('Verildi');
    expect(await screen.findByText('Aktiv sifariş yoxdur')).toBeTruthy();
    expect(line.status).toBe('served');
  });

  test('no longer asks for another press once a dish shows its new step', async () => {
    const company = await startAs('cook');
    open('/kds');
    await press('Manqal');
    await screen.findByText(kebab);
    const { id } = company.tables.restOrders[0].lines[0];
    losesAnswer(company, `/${id}/status`, 'GET /restaurant/pos/kds', 'POST /restaurant/pos/lines');
    await pressButton('Hazırdır');
    await screen.findByText(/^Cavab gəlmədi/);
    company.faults.clear();
    await act(async () => void (await jest.advanceTimersByTimeAsync(6_000)));
    await screen.findByText('Verildi');
    expect(screen.queryByText(/^Cavab gəlmədi/)).toBeNull();
  });

  test('tells that a dish was cancelled before it was begun', async () => {
    const { tables } = await startAs('cook');
    const line = tables.restOrders[0].lines[0];
    line.status = 'sent';
    open('/kds');
    await press('Manqal');
    await screen.findByText(kebab);
    line.status = 'voided';
    await pressButton('Başla');
    expect(await screen.findByText('Sifarişin indiki vəziyyətində bu addım mümkün deyil.')).toBeTruthy();
    expect(await screen.findByText('Aktiv sifariş yoxdur')).toBeTruthy();
    expect(line.status).toBe('voided');
  });

  test('tells that nothing new arrives while the server is silent, also beside an older refusal', async () => {
    const { faults, tables } = await startAs('cook');
    const line = tables.restOrders[0].lines[0];
    line.status = 'sent';
    open('/kds');
    await press('Manqal');
    await screen.findByText(kebab);
    line.status = 'preparing';
    faults.next({ kind: 'status', match: 'POST /restaurant/pos/lines', status: 422, message: 'Olmaz' });
    await pressButton('Başla');
    await screen.findByText('Olmaz');
    faults.next({ kind: 'hang', match: 'GET /restaurant/pos/kds', times: 9 });
    for (const ms of [6_000, 13_000]) {
      await act(async () => void (await jest.advanceTimersByTimeAsync(ms))); // the next load, and the end of its time
    }
    expect(await screen.findByText(/^Məlumat yüklənmədi/)).toBeTruthy();
    expect(screen.getByText('Olmaz')).toBeTruthy();
    expect(screen.getByText(kebab)).toBeTruthy();
  });

  test('finds its way by itself after a failed start', async () => {
    const { faults } = await startAs('cook');
    faults.next({ kind: 'status', match: 'GET /restaurant/restaurants' });
    open('/kds');
    await screen.findByText('Yenidən cəhd et');
    expect(screen.queryByText('Aktiv sifariş yoxdur')).toBeNull();
    await act(async () => void (await jest.advanceTimersByTimeAsync(6_000)));
    expect(await screen.findByText(kebab)).toBeTruthy();
  });
});

test('a delivery goes to its next stage; what guests fetch has none', async () => {
  const { tables } = await startAs('waiter');
  const order = tables.restOrders.find(({ delivery_status }) => delivery_status === 'ready')!;
  open('/delivery');
  await pressButton('Yola salındı');
  expect(await screen.findAllByRole('button', { name: 'Çatdırıldı' })).toHaveLength(2);
  expect(order.delivery_status).toBe('dispatched');
  await press('Özü ilə (1)');
  expect(await screen.findByText(/^Aysel/)).toBeTruthy();
  expect(screen.queryByRole('button', { name: 'Hazırlanır' })).toBeNull();
});

describe('the floor', () => {
  const field = 'T01: Yer sayı';

  test('other seats leave the rest of a table as it is by now', async () => {
    const { tables } = await startAs('restaurant-manager');
    const [table] = tables.restTables;
    open(`/floor/${tables.restaurants[0].id}`);
    await type(field, '101');
    await act(async () => void fireEvent(screen.getByLabelText(field), 'blur'));
    expect(screen.getByLabelText(field).props.value).toBe('101');
    expect(table.capacity).toBe(4);
    table.notes = 'Pəncərə yanı';
    await type(field, '7');
    await act(async () => void fireEvent(screen.getByLabelText(field), 'blur'));
    await waitFor(() => expect(table.capacity).toBe(7));
    expect(table.notes).toBe('Pəncərə yanı');
  });

  test('seats count when somebody goes back with the cursor still in their field', async () => {
    const { tables } = await startAs('restaurant-manager');
    open(`/restaurants/${tables.restaurants[0].id}`);
    await press('Zal və masalar');
    await type(field, '7');
    await act(async () => router.back());
    await waitFor(() => expect(tables.restTables[0].capacity).toBe(7));
  });

  test('a table is added once though the answer is lost, and a taken code is refused', async () => {
    const { faults, tables } = await startAs('restaurant-manager');
    const before = tables.restTables.length;
    open(`/floor/${tables.restaurants[0].id}`);
    await type('Masa kodu', 'T01');
    await pressButton('Masa əlavə et');
    expect(await screen.findByText('Bu kod artıq istifadə olunur.')).toBeTruthy();
    await type('Masa kodu', 'Y1');
    faults.next({ kind: 'drop', match: 'POST /restaurant/restaurants' });
    await pressButton('Masa əlavə et');
    await waitFor(() => expect(screen.getByLabelText('Masa kodu').props.value).toBe(''));
    expect(tables.restTables).toHaveLength(before + 1);
    expect(tables.restTables.at(-1)).toMatchObject({ code: 'Y1', capacity: 4, area_id: null, active: true });
  });

  test('a new code closes the one that was seen, also while seats are saved', async () => {
    const { tables } = await startAs('restaurant-manager');
    const [table] = tables.restTables;
    const old = table.qr_token;
    open(`/floor/${tables.restaurants[0].id}`);
    const renew = async () => {
      await pressButton('T01: Yeni QR kod');
      await act(async () => pressAlert('Yeni QR kod'));
    };
    await type(field, '7');
    await act(async () => {
      fireEvent(screen.getByLabelText(field), 'blur');
      fireEvent.press(screen.getByRole('button', { name: 'T01: Yeni QR kod' }));
    });
    await act(async () => pressAlert('Yeni QR kod'));
    await waitFor(() => expect(table.qr_token).not.toBe(old));
    expect(table.capacity).toBe(7);
    table.qr_token = 'printed by a colleague';
    await renew();
    expect(await screen.findByText(/^Bu arada dəyişib/)).toBeTruthy();
    expect(table.qr_token).toBe('printed by a colleague');
  });

  test('is only shown to a waiter', async () => {
    const { tables } = await startAs('waiter');
    open(`/floor/${tables.restaurants[0].id}`);
    expect(await screen.findByText('T01')).toBeTruthy();
    expect(screen.queryByLabelText(field)).toBeNull();
    expect(screen.queryByText('Masa əlavə et')).toBeNull();
  });
});

describe('the front desk', () => {
  test('does not reopen what a colleague has just cancelled', async () => {
    const { tables } = await startAs('waiter');
    const [one] = tables.reservations;
    tables.reservations.splice(0, tables.reservations.length, one);
    Object.assign(one, { res_date: today(), status: 'requested' });
    open('/reservations');
    await screen.findByRole('button', { name: 'Təsdiq' });
    one.status = 'cancelled';
    await pressButton('Təsdiq');
    expect(await screen.findByText(/^Bu arada dəyişib/)).toBeTruthy();
    expect(one.status).toBe('cancelled');
  });

  test('books a table though the restaurants could not be read when the form opened', async () => {
    const { faults, tables } = await startAs('waiter');
    const before = tables.reservations.length;
    faults.next({ kind: 'status', match: 'GET /restaurant/restaurants' });
    open('/reservations/new');
    await type('Ad', 'Nigar');
    await pressButton('Yadda saxla');
    expect(tables.reservations).toHaveLength(before);
    await pressButton('Yadda saxla');
    await waitFor(() => expect(tables.reservations).toHaveLength(before + 1));
  });

  test('books a table, and puts guests on the waitlist whatever the date says', async () => {
    const { tables } = await startAs('waiter');
    const page = open('/reservations/new');
    await pressButton('Yadda saxla');
    expect(await screen.findByText('Adı yazın.')).toBeTruthy();
    await type('Ad', ' Nigar ');
    await type('Tarix', '31.02.2027');
    await pressButton('Yadda saxla');
    expect(await screen.findByText(/^Tarixi gün.ay.il/)).toBeTruthy();
    await type('Tarix', '1/3/2027');
    await type('Saat', '9:5');
    await pressButton('Yadda saxla');
    expect(await screen.findByText('Saatı 19:00 şəklində yazın.')).toBeTruthy();
    await type('Saat', '9:05');
    await type('Qonaq', '0');
    await pressButton('Yadda saxla');
    await waitFor(() => expect(tables.reservations.at(-1)?.customer_name).toBe('Nigar'));
    expect(tables.reservations.at(-1)).toMatchObject({
      res_date: '2027-03-01',
      res_time: '09:05:00',
      guests: 2,
      phone: null,
    });
    page.unmount();

    open('/reservations/new');
    await type('Ad', 'Elvin');
    await type('Tarix', 'sabah');
    await press('Gözləmə növbəsi');
    await type('Təxmini (dəq)', '');
    await pressButton('Yadda saxla');
    await waitFor(() => expect(tables.waitlist.at(-1)).toMatchObject({ customer_name: 'Elvin', est_wait_min: 15 }));
  });
});

import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import RestaurantLayout from '@/app/(app)/restaurant/_layout';
import CountScreen from '@/app/(app)/restaurant/counts/[id]';
import DayClose from '@/app/(app)/restaurant/day-close';
import Requisitions from '@/app/(app)/restaurant/requisitions/index';
import FailedPostings from '@/app/(app)/restaurant/sync';
import RestaurantWaste from '@/app/(app)/restaurant/waste';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { typedCount } from './count/typed';
import { goodsFault, goodsOf } from './goods/lines';
import { useRestaurantStore } from './useRestaurant';

beforeAll(() => initI18n());
beforeEach(() => useRestaurantStore.getState().setRid(null));

const open = appOf(
  {
    'restaurant/_layout': RestaurantLayout,
    'restaurant/counts/[id]': CountScreen,
    'restaurant/day-close': DayClose,
    'restaurant/requisitions/index': Requisitions,
    'restaurant/sync': FailedPostings,
    'restaurant/waste': RestaurantWaste,
  },
  '/restaurant',
);
const agree = (button: string) => act(async () => pressAlert(button));

describe('the end of a day', () => {
  const force = async () => {
    const toggle = await screen.findByLabelText('Məcburi bağla');
    await act(async () => void fireEvent(toggle, 'valueChange', true));
  };
  const close = async () => {
    await pressButton('Günü bağla');
    await agree('Günü bağla');
  };

  test('the day that was seen is closed by force, once though the answer is lost', async () => {
    const { faults, tables } = await startAs('restaurant-manager');
    const before = tables.restDays.length;
    open('/day-close');
    await force();
    faults.next({ kind: 'drop', match: 'POST /restaurant/dayclose' });
    await close();
    expect(await screen.findByText('Bağlanıb')).toBeTruthy();
    expect(tables.restDays).toHaveLength(before + 1);
    expect(screen.queryByText('Günü bağla')).toBeNull();
  });

  test('a day that has begun meanwhile stays open', async () => {
    const { tables } = await startAs('restaurant-manager');
    const before = tables.restDays.length;
    open('/day-close');
    await force();
    tables.restaurants[0].business_day_cutoff = '-24:00:00'; // it is tomorrow there
    await close();
    expect(await screen.findByText('Bağlamağa hazır')).toBeTruthy();
    expect(tables.restDays).toHaveLength(before);
  });

  test('force counts for the restaurant alone for which it was switched on', async () => {
    await startAs('restaurant-manager');
    open('/day-close');
    await force();
    await press('Xəzər restoranı');
    await press('Sahil kafesi');
    await screen.findByText('Sahil kafesi');
    expect(await screen.findByRole('button', { name: 'Günü bağla' })).toBeDisabled();
  });
});

test('a posting that fails again tells why, and one that works leaves the list', async () => {
  const { tables } = await startAs('restaurant-manager');
  const failed = tables.restOrders.filter((one) => one.posting_error !== undefined);
  const stays = failed.findIndex((one) => one.posting_stays);
  open('/sync');
  await pressButton('Yenidən yaz', stays);
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe(failed[stays].posting_error));
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Yenidən yaz' })[0]).toBeEnabled());
  await pressButton('Yenidən yaz', stays === 0 ? 1 : 0);
  await told('Sifariş maliyyəyə yazıldı');
  await waitFor(() => expect(screen.getAllByText('Yenidən yaz')).toHaveLength(failed.length - 1));
});

describe('a count', () => {
  const started = async (person = 'restaurant-manager') => {
    const company = await startAs(person);
    const [count] = company.tables.restCounts;
    const field = (i: number) => `${count.lines[i].product_name}: Sayılan`;
    return { company, count, field, show: () => open(`/counts/${count.id}`) };
  };

  test('what was typed stays on the phone until it is saved, and only that is sent', async () => {
    const { company, count, field, show } = await started('waiter');
    const page = show();
    await type(field(3), '1,,5');
    await pressButton('Yadda saxla');
    expect(await screen.findByText('Rəqəmi düzgün yazın')).toBeTruthy();
    await type(field(3), '1,5');
    company.faults.next({ kind: 'status', match: 'PUT /restaurant/counts' });
    await pressButton('Yadda saxla');
    page.unmount();

    show();
    expect(await screen.findByDisplayValue('1,5')).toBeTruthy();
    expect(screen.queryByText(/Sistemdə/)).toBeNull();
    await type(field(1), '');
    count.lines[0].counted_qty = '9.000'; // a colleague's
    await pressButton('Yadda saxla');
    expect(await screen.findByText('Sayım yadda saxlanıldı.')).toBeTruthy();
    expect(count.lines.slice(0, 4).map((line: { counted_qty: string }) => line.counted_qty)).toEqual([
      ...['9.000', '24.500', '24.500', '1.500'],
    ]);
    expect(await screen.findByDisplayValue('9')).toBeTruthy();
    expect(screen.getByLabelText(field(1)).props.value).toBe('24.5');
    expect(screen.queryByText('Təsdiqlə')).toBeNull();
  });

  test('keeps what is typed while it is saved', async () => {
    await startAs('waiter');
    const mine = typedCount('c');
    mine.type('a', '1');
    mine.type('b', '2');
    const sent = mine.store.getState();
    mine.type('a', '12');
    mine.saved(sent);
    expect(mine.store.getState()).toEqual({ a: '12' });
  });

  test('is posted with what was typed last, and then shows the differences', async () => {
    const { count, field, show } = await started();
    for (const line of count.lines) line.counted_qty = line.system_qty;
    show();
    await type(field(0), '26,5');
    await pressButton('Təsdiqlə');
    await agree('Təsdiqlə');
    expect(await screen.findByText('Fərq: +2')).toBeTruthy();
    expect(count.status).toBe('posted');
  });

  test('is not posted over a colleague’s correction that nobody has seen here', async () => {
    const { count, field, show } = await started();
    for (const line of count.lines) line.counted_qty = line.system_qty;
    show();
    await screen.findByLabelText(field(0));
    count.lines[0].counted_qty = '3.000';
    await pressButton('Təsdiqlə');
    await agree('Təsdiqlə');
    expect(await screen.findByDisplayValue('3')).toBeTruthy();
    expect(count.status).toBe('draft');
  });
});

describe('a requisition', () => {
  const buy = async ({ tables }: Company, meanwhile = () => {}) => {
    const before = tables.purchaseOrders.length;
    open('/requisitions');
    await pressButton('Satınalma sifarişi yarat', 0);
    expect(await screen.findByText('Təchizatçını seçin.')).toBeTruthy();
    await pressButton('Təchizatçı', 0);
    await press(tables.suppliers[0].name);
    meanwhile();
    await pressButton('Satınalma sifarişi yarat', 0);
    return () => tables.purchaseOrders.length - before;
  };

  test('becomes a purchase order', async () => {
    const bought = await buy(await startAs('restaurant-manager'));
    expect(await screen.findByText(/^Satınalma sifarişi yaradıldı: ./)).toBeTruthy();
    expect(bought()).toBe(1);
  });

  test('that somebody else has ordered meanwhile is not ordered again', async () => {
    const company = await startAs('restaurant-manager');
    const asked = company.tables.requisitions.find(({ status }) => status === 'submitted')!;
    const bought = await buy(company, () => Object.assign(asked, { status: 'ordered' }));
    await waitFor(() => expect(screen.getAllByText('Satınalma sifarişi yarat')).toHaveLength(1));
    expect(bought()).toBe(0);
  });
});

test('waste is recorded once, in the unit of its product, and counts for today', async () => {
  const { faults, tables } = await startAs('restaurant-manager');
  const before = tables.restWaste.length;
  const product = tables.products.find(({ unit }) => unit === 'kg')!;
  open('/waste');
  await pressButton('Qeyd et');
  expect(await screen.findByText('Məhsulu seçin.')).toBeTruthy();
  await pressButton('Məhsul');
  await type('Axtar', product.name_az);
  await press(new RegExp(`^${product.name_az}`));
  await type('Miqdar', '0');
  await pressButton('Qeyd et');
  expect(await screen.findByText('Miqdarı daxil edin.')).toBeTruthy();
  await type('Miqdar', '0,25');
  faults.next({ kind: 'drop', match: 'POST /restaurant/waste' });
  await pressButton('Qeyd et');
  expect(await screen.findByText('Tullantı qeyd edildi.')).toBeTruthy();
  expect(tables.restWaste).toHaveLength(before + 1);
  expect(tables.restWaste[0]).toMatchObject({ qty: '0.250', uom: 'kg', reason: 'spoilage', notes: null });
});

test.each([
  [
    [
      ['a', '2,5'],
      [null, '1'],
    ],
    null,
    [{ product_id: 'a', qty: '2.5' }],
  ],
  [
    [
      ['a', '0'],
      ['b', '1'],
    ],
    null,
    [{ product_id: 'b', qty: '1' }],
  ],
  [[['a', '']], 'mobile.rest2.bo.err_lines', []],
  [
    [
      ['a', '1'],
      ['b', '1,,5'],
    ],
    'mobile.crm2.bad_number',
    [{ product_id: 'a', qty: '1' }],
  ],
] as const)('of the goods %j, "%s" or what is sent', (rows, fault, sent) => {
  const lines = rows.map(([product_id, qty], i) => ({ key: String(i), product_id, qty }));
  expect([goodsFault(lines), goodsOf(lines)]).toEqual([fault, sent]);
});

import { act, screen } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { appOf, press, startAs, told, type } from 'demo/user';
import CashLocationScreen from '@/app/(app)/manage/finance/cash-locations/[id]';
import CashOrder from '@/app/(app)/manage/finance/cash-order';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { createCashOrder } from '../cash';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('owner');
});

const open = appOf(
  { 'manage/finance/cash-order': CashOrder, 'manage/finance/cash-locations/[id]': CashLocationScreen },
  '/manage/finance/',
);
const nodeOf = (name: string) => company.tables.moneyNodes.find((node) => node.name === name)!;
const balanceOf = (id: string) => company.books.money.balance(id);

describe('a cash order', () => {
  test('is booked once though nobody knows for a while whether it is, and the next one like it is another', async () => {
    const { id } = nodeOf('Təsisçinin götürdükləri'); // of no shop
    const before = balanceOf(id);
    const fill = async () => {
      const form = open(`cash-order?node=${id}`);
      await press('Mədaxil');
      await press('Digər mədaxil');
      await type('Məbləğ, ₼', '1250,5');
      return form;
    };
    const form = await fill();
    company.faults.next({ kind: 'drop', match: 'POST /cash/adjustments' });
    const { fetch } = company;
    company.fetch = (request) => {
      if (request.method === 'POST') company.faults.next({ kind: 'status', match: 'GET /cash/locations', times: 9 });
      return fetch(request);
    };
    await press('Orderi yaz');
    await screen.findByText(/^Cavab gəlmədi/);
    company.fetch = fetch;
    company.faults.clear();
    form.unmount();
    expect(balanceOf(id)).toBeCloseTo(before + 1250.5);

    await fill();
    await press('Orderi yaz');
    await told('Bu sizinkidir?'); // a colleague's may be like it
    expect(phone.alerts.at(-1)?.message).toContain('1250,50');
    await act(async () => pressAlert('Bəli'));
    await screen.findByText(/^Əvvəl göndərdiyiniz yazılıb/);
    expect(company.tables.cashOrders).toHaveLength(1);
    await press('Orderi yaz');
    await told('Order yazıldı');
    expect(company.tables.cashOrders).toHaveLength(2);
    expect(balanceOf(id)).toBeCloseTo(before + 2501);
  });

  test('dated back is found behind what a busy desk has taken since', async () => {
    const { id, shop_location_id } = nodeOf('Ofisin xırda xərcləri');
    const { money } = company.books;
    for (let n = 0; n < 201; n++) {
      money.move({ from: null, to: id, amount: 1, kind: 'adjustment', created_at: `${day(-2)}T08:00:00.000Z` });
    }
    company.faults.next({ kind: 'drop', match: 'POST /cash/adjustments' });
    const sent = createCashOrder({
      direction: 'out',
      reason: 'other_out',
      amount: 40,
      reason_note: null,
      expense_category_id: null,
      location_id: shop_location_id,
      entry_date: day(-4),
      node: id,
    });
    await told('Bu sizinkidir?');
    pressAlert('Bəli');
    await sent;
    expect(company.tables.cashOrders).toHaveLength(1);
  });
});

describe('a money place that was used', () => {
  const remove = async (name: string) => {
    open(`cash-locations/${nodeOf(name).id}`);
    await press('Sil');
    await told('Pul yeri silinsin?');
    await act(async () => pressAlert('Sil'));
    await told('Silmək olmur');
    expect(phone.alerts.at(-1)?.message).toMatch(new RegExp(`^«${name}» üzrə hərəkətlər var`));
  };

  test('is switched off instead, once it is empty', async () => {
    const place = nodeOf('Yasamalın xırda xərcləri');
    const { money } = company.books;
    const move = { amount: 5, kind: 'adjustment', created_at: `${day()}T00:00:00.000Z` };
    money.move({ ...move, from: null, to: place.id });
    await remove(place.name as string);
    await act(async () => pressAlert('Söndür'));
    await told('Silmək olmur');
    expect(phone.alerts.at(-1)?.message).toMatch(/^Qalıq 5,00/);
    expect(place.active).toBe(true);

    money.move({ ...move, from: place.id, to: null });
    await press('Sil');
    await act(async () => pressAlert('Sil'));
    await told('Silmək olmur');
    await act(async () => pressAlert('Söndür'));
    await told('Söndürüldü');
    expect(place.active).toBe(false);
  });

  test('that is off already is only told of', async () => {
    const place = nodeOf('Yasamal, köhnə kassa');
    company.books.money.move({
      from: null,
      to: place.id,
      amount: 5,
      kind: 'adjustment',
      created_at: `${day(-9)}T08:00:00.000Z`,
    });
    await remove(place.name as string);
    expect(phone.alerts.at(-1)?.buttons).toHaveLength(1);
  });
});
